import { HttpService } from '@/core/http'
import { rows } from '@/core/kinds'
import { g } from '@/core/state'
import { query } from '../gateway'
import type { CDSResponse } from '../records'
import * as kinds from '../records/companies/companies'
import { anyRows, ask, get, oops, read, readResult } from './calls'

// What is known of the company behind a share. All take the share as "/NSE_EQ/2885"; statements and ratios then "/S"
// for the company alone or "/C" with its subsidiaries.

export const getCompanyBackground = read('getCompanyBackground', '*/GetCompanyBackgroundData', {
  result: rows(kinds.companyBackground),
})
export const getCompanySector = read('getCompanySector', '*/GetCompanySectorData', { result: anyRows })
export const getCompanyExchange = read('getCompanyExchange', '*/GetCompanyExchangeData', {
  result: rows(kinds.companyExchange),
})
export const getBoardofDirectors = read('getBoardofDirectors', '*/GetBoardofDirectorData', {
  result: rows(kinds.companyDirector),
})
export const getComapnyHistory = read('getComapnyHistory', '*/GetCompanyHistory', {
  result: rows(kinds.companyHistory),
})
export const getCompanyListingInfo = read('getCompanyListingInfo', '*/GetCompanyListingInformation', {
  result: kinds.companyListing,
})

/** After "/S" or "/C" comes the period. */
export const getCompanyResult = read('getCompanyResult', '*/GetCompanyResultData', {
  result: rows(kinds.resultRow),
})
export const getCompanyBalanceSheet = read('getCompanyBalanceSheet', '*/GetCompanyBalanceSheetData', {
  result: rows(kinds.resultRow),
})
export const getCompanyProfitLoss = read('getCompanyProfitLoss', '*/GetProfitLossData', {
  result: rows(kinds.profitLossRow),
})
export const getCompanyFinancialRatio = read('getCompanyFinancialRatio', '*/GetCompanyFinancialRatioData', {
  result: rows(kinds.financialRatios),
})

export const getCompanyShareHoldingPattern = read(
  'getCompanyShareHoldingPattern',
  '*/GetShareHoldingPatternData',
  { result: rows(kinds.shareHoldingPattern) },
)
/** Ends with "/-/-". */
export const getCompanyMFHolding = read('getCompanyMFHolding', '*/GetCompanyWiseMFHolding', {
  result: rows(kinds.companyFundHolding),
})

/** The averages on one exchange of a share that may be known by its segment on the other. */
export const GetMovingAvg = (tail: string, exchange_src: 'NSE_EQ' | 'BSE_EQ') =>
  get('GetMovingAvg', `${tail}/GetMovingAverage${query({ exchange_src })}`, {
    result: rows(kinds.movingAverages),
  })

export const getHealthTotalScore = read('getHealthTotalScore', '*/GetHealthTotalScore', {
  result: rows(kinds.healthScore),
})
export const getVolumeVsDeliveryData = read('getVolumeVsDeliveryData', '*/GetVolumeVSDelivery', {
  result: rows(kinds.volumeAndDelivery),
})
/** Ends with "/QuarterlyTrend-Revenue", "-EBIT", "-EBITDA" or "-Netprofit". */
export const getQuarterlyTrend = read('getQuarterlyTrend', '*/GetQuarterlyTrend', {
  result: rows(kinds.quarterlyTrend),
})

export const getChangeCompanyName = () =>
  get('getChangeCompanyName', '/GetChangeofNameData', { result: anyRows, failure: oops })
export const getCompanyName = (request: object) =>
  ask('getCompanyName', async () =>
    readResult(
      await HttpService.postJson<CDSResponse>(g.URL_CDSSERVER, 'GetChangeofNameData', request),
      anyRows,
    ),
  )
