import { rows, type Kind } from '@/core/kinds'
import type { InstitutionalActivity } from '../records'
import * as kinds from '../records/companies/market-statistics'
import { anyRows, get, oops, post, read } from './calls'

/** "premium/-/page/size/", or "discount" */
export const getPremiumDiscount = read('getPremiumDiscount', '/*GetPremiumDiscountData', {
  result: rows(kinds.premiumDiscountRow),
  plainBlanks: true,
})
/** "exchange/kind/from/to/page/size" */
export const getBulkBlockData = read('getBulkBlockData', '/*/GetBulkBlockDealData', {
  result: rows(kinds.bulkBlockDeal),
})
/** "from/to" */
export const getMergerDemergerData = read('getMergerDemergerData', '/*/GetMergerDemergerData', {
  result: rows(kinds.mergerRow),
})

const activityOf = <Who extends keyof InstitutionalActivity>(who: Who) =>
  kinds.institutionalActivity[who] as Kind<InstitutionalActivity[Who]>

/** What foreign or domestic institutions, or mutual funds, have bought and sold. */
export const getFIIDIIMFData = <Who extends keyof InstitutionalActivity>(who: Who) =>
  get('getFIIDIIMFData', `/${who}/GetFIIDIIMFData`, { result: rows(activityOf(who)) })

export const getTopDividend = read('getTopDividend', '/*/GetTopDividendYield', { result: anyRows })
export const getFIIHoldingTrend = read('getFIIHoldingTrend', '/*/GetFIIHoldingUpwardTrend', {
  result: anyRows,
})
export const getTurnaroundYrOnYr = read('getTurnaroundYrOnYr', '/*/GetTurnaroundCompaniesYrOnYr', {
  result: anyRows,
})
export const getTurnaroundQtrOnQtr = read('getTurnaroundQtrOnQtr', '/*/GetTurnaroundCompaniesQtrOnQtr', {
  result: anyRows,
})
export const getCAGRNetProfit = read('getCAGRNetProfit', '/*/GetCAGRofAdjustedNetProfit', { result: anyRows })
export const getCAGRNetSales = read('getCAGRNetSales', '/*/GetCAGRofAdjustedNetSales', { result: anyRows })
export const getNearestToBookValue = read('getNearestToBookValue', '/*/GetNearestToBookValue', {
  result: anyRows,
})

export const getWorldIndices = () =>
  get('getWorldIndices', '/GetWorldIndicesData', { result: rows(kinds.worldIndex) })
/** "/exchange/index name in small letters/100" */
export const getIndexConstituents = read('getIndexConstituents', '*/GetIndexConstituentsData', {
  result: rows(kinds.indexConstituent),
})

export const getMergerAcquisitions = post('getMergerAcquisitions', 'GetMergerDemergerData', {
  result: anyRows,
  plainBlanks: true,
})
export const getMergerAcquisitionResult = post('getMergerAcquisitionResult', 'GetMergerDemergerData', {
  result: anyRows,
})
export const getBulkBlockDetails = post('getBulkBlockDetails', 'GetBulkBlockDealData', {
  result: anyRows,
  failure: oops,
})
export const getFIIDIIMFDetails = post('getFIIDIIMFDetails', 'GetFIIDIIMFData', {
  result: anyRows,
  failure: oops,
})
export const getDelistedShares = post('getDelistedShares', 'GetDelistedSharesData', { result: anyRows })
export const getPutCallRatio = post('getPutCallRatio', 'GetPutCallRatio', { result: anyRows })
