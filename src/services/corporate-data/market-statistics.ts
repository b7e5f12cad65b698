import { rows, type Kind } from '@/core/kinds'
import type { InstitutionalActivity } from '../records'
import * as kinds from '../records/market-statistics'
import { get, oops, post, read } from './calls'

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

export const getTopDividend = read('getTopDividend', '/*/GetTopDividendYield')
export const getFIIHoldingTrend = read('getFIIHoldingTrend', '/*/GetFIIHoldingUpwardTrend')
export const getTurnaroundYrOnYr = read('getTurnaroundYrOnYr', '/*/GetTurnaroundCompaniesYrOnYr')
export const getTurnaroundQtrOnQtr = read('getTurnaroundQtrOnQtr', '/*/GetTurnaroundCompaniesQtrOnQtr')
export const getCAGRNetProfit = read('getCAGRNetProfit', '/*/GetCAGRofAdjustedNetProfit')
export const getCAGRNetSales = read('getCAGRNetSales', '/*/GetCAGRofAdjustedNetSales')
export const getNearestToBookValue = read('getNearestToBookValue', '/*/GetNearestToBookValue')

export const getWorldIndices = () =>
  get('getWorldIndices', '/GetWorldIndicesData', { result: rows(kinds.worldIndex) })
/** "/exchange/index name in small letters/100" */
export const getIndexConstituents = read('getIndexConstituents', '*/GetIndexConstituentsData', {
  result: rows(kinds.indexConstituent),
})

export const getMergerAcquisitions = post('getMergerAcquisitions', 'GetMergerDemergerData', {
  plainBlanks: true,
})
export const getMergerAcquisitionResult = post('getMergerAcquisitionResult', 'GetMergerDemergerData')
export const getBulkBlockDetails = post('getBulkBlockDetails', 'GetBulkBlockDealData', { failure: oops })
export const getFIIDIIMFDetails = post('getFIIDIIMFDetails', 'GetFIIDIIMFData', { failure: oops })
export const getDelistedShares = post('getDelistedShares', 'GetDelistedSharesData')
export const getPutCallRatio = post('getPutCallRatio', 'GetPutCallRatio')
