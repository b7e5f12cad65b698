import { HttpService } from '@/core/http'
import { g } from '@/core/state'
import { query } from '../gateway'
import type {
  CDSResponse,
  CompanyBackground,
  CompanyDirector,
  CompanyFundHolding,
  CompanyListing,
  FinancialRatios,
  HealthScore,
  MovingAverages,
  ProfitLossRow,
  QuarterlyTrend,
  ResultRow,
  ShareHoldingPattern,
  VolumeAndDelivery,
} from '../records'
import { ask, get, oops, read } from './calls'

// What is known of the company behind a share. All take the share as "/NSE_EQ/2885"; statements and ratios then "/S"
// for the company alone or "/C" with its subsidiaries.

export const getCompanyBackground = read<CompanyBackground[]>(
  'getCompanyBackground',
  '*/GetCompanyBackgroundData',
)
export const getCompanySector = read('getCompanySector', '*/GetCompanySectorData')
export const getCompanyExchange = read<{ Sector_Names: string }[]>(
  'getCompanyExchange',
  '*/GetCompanyExchangeData',
)
export const getBoardofDirectors = read<CompanyDirector[]>('getBoardofDirectors', '*/GetBoardofDirectorData')
export const getComapnyHistory = read<{ memo: string }[]>('getComapnyHistory', '*/GetCompanyHistory')
export const getCompanyListingInfo = read<CompanyListing>(
  'getCompanyListingInfo',
  '*/GetCompanyListingInformation',
)

/** After "/S" or "/C" comes the period. */
export const getCompanyResult = read<ResultRow[]>('getCompanyResult', '*/GetCompanyResultData')
export const getCompanyBalanceSheet = read<ResultRow[]>(
  'getCompanyBalanceSheet',
  '*/GetCompanyBalanceSheetData',
)
export const getCompanyProfitLoss = read<ProfitLossRow[]>('getCompanyProfitLoss', '*/GetProfitLossData')
export const getCompanyFinancialRatio = read<FinancialRatios[]>(
  'getCompanyFinancialRatio',
  '*/GetCompanyFinancialRatioData',
)

export const getCompanyShareHoldingPattern = read<ShareHoldingPattern[]>(
  'getCompanyShareHoldingPattern',
  '*/GetShareHoldingPatternData',
)
/** Ends with "/-/-". */
export const getCompanyMFHolding = read<CompanyFundHolding[]>(
  'getCompanyMFHolding',
  '*/GetCompanyWiseMFHolding',
)

/** The averages on one exchange of a share that may be known by its segment on the other. */
export const GetMovingAvg = (tail: string, exchange_src: 'NSE_EQ' | 'BSE_EQ') =>
  get<MovingAverages[]>('GetMovingAvg', `${tail}/GetMovingAverage${query({ exchange_src })}`)

export const getHealthTotalScore = read<HealthScore[]>('getHealthTotalScore', '*/GetHealthTotalScore')
export const getVolumeVsDeliveryData = read<VolumeAndDelivery[]>(
  'getVolumeVsDeliveryData',
  '*/GetVolumeVSDelivery',
)
/** Ends with "/QuarterlyTrend-Revenue", "-EBIT", "-EBITDA" or "-Netprofit". */
export const getQuarterlyTrend = read<QuarterlyTrend[]>('getQuarterlyTrend', '*/GetQuarterlyTrend')

export const getChangeCompanyName = () =>
  get('getChangeCompanyName', '/GetChangeofNameData', { failure: oops })
export const getCompanyName = (request: object) =>
  ask('getCompanyName', () =>
    HttpService.postJson<CDSResponse>(g.URL_CDSSERVER, 'GetChangeofNameData', request),
  )
