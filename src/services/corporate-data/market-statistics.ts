import type {
  BulkBlockDeal,
  IndexConstituent,
  InstitutionalActivity,
  MergerRow,
  PremiumDiscountRow,
  WorldIndex,
} from '../records'
import { get, oops, post, read } from './calls'

/** "premium/-/page/size/", or "discount" */
export const getPremiumDiscount = read<PremiumDiscountRow[]>(
  'getPremiumDiscount',
  '/*GetPremiumDiscountData',
  { plainBlanks: true },
)
/** "exchange/kind/from/to/page/size" */
export const getBulkBlockData = read<BulkBlockDeal[]>('getBulkBlockData', '/*/GetBulkBlockDealData')
/** "from/to" */
export const getMergerDemergerData = read<MergerRow[]>('getMergerDemergerData', '/*/GetMergerDemergerData')

/** What foreign or domestic institutions, or mutual funds, have bought and sold. */
export const getFIIDIIMFData = <Who extends keyof InstitutionalActivity>(who: Who) =>
  get<InstitutionalActivity[Who][]>('getFIIDIIMFData', `/${who}/GetFIIDIIMFData`)

export const getTopDividend = read('getTopDividend', '/*/GetTopDividendYield')
export const getFIIHoldingTrend = read('getFIIHoldingTrend', '/*/GetFIIHoldingUpwardTrend')
export const getTurnaroundYrOnYr = read('getTurnaroundYrOnYr', '/*/GetTurnaroundCompaniesYrOnYr')
export const getTurnaroundQtrOnQtr = read('getTurnaroundQtrOnQtr', '/*/GetTurnaroundCompaniesQtrOnQtr')
export const getCAGRNetProfit = read('getCAGRNetProfit', '/*/GetCAGRofAdjustedNetProfit')
export const getCAGRNetSales = read('getCAGRNetSales', '/*/GetCAGRofAdjustedNetSales')
export const getNearestToBookValue = read('getNearestToBookValue', '/*/GetNearestToBookValue')

export const getWorldIndices = () => get<WorldIndex[]>('getWorldIndices', '/GetWorldIndicesData')
/** "/exchange/index name in small letters/100" */
export const getIndexConstituents = read<IndexConstituent[]>(
  'getIndexConstituents',
  '*/GetIndexConstituentsData',
)

export const getMergerAcquisitions = post('getMergerAcquisitions', 'GetMergerDemergerData', {
  plainBlanks: true,
})
export const getMergerAcquisitionResult = post('getMergerAcquisitionResult', 'GetMergerDemergerData')
export const getBulkBlockDetails = post('getBulkBlockDetails', 'GetBulkBlockDealData', { failure: oops })
export const getFIIDIIMFDetails = post('getFIIDIIMFDetails', 'GetFIIDIIMFData', { failure: oops })
export const getDelistedShares = post('getDelistedShares', 'GetDelistedSharesData')
export const getPutCallRatio = post('getPutCallRatio', 'GetPutCallRatio')
