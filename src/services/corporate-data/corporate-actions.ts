import { rows } from '@/core/kinds'
import { path } from '../gateway'
import type { CDSRequestPair, MarketEventRow } from '../records'
import * as kinds from '../records/companies/corporate-actions'
import { anyRows, get, oops, post, read } from './calls'

// In addresses the segment goes by the gateway's name, "NSE_EQ", and a date is written "27-Jun-2025".

/** "/AGM" or "/EGM", "/from/to/segment/token/1/10" */
export const getAGMEGM = read('getAGMEGM', '*/GetAGMEGMData', {
  result: rows(kinds.generalMeeting),
  failure: oops,
})
/** "/segment/token/from/to/1/100" */
export const getBoardMeetings = read('getBoardMeetings', '*/GetBoardMeetingsData', {
  result: rows(kinds.boardMeeting),
  failure: oops,
})

// "/segment/token/from/to/100"
export const getSplits = read('getSplits', '*/GetSpiltstData', { result: rows(kinds.split) })
export const getDivident = read('getDivident', '*/GetDividentData', { result: rows(kinds.dividend) })
export const getBonusData = read('getBonusData', '*/GetBonusData', { result: rows(kinds.bonusIssue) })

// "/segment/token"
export const GetBookClosure = read('GetBookClosure', '*/GetBookClosure', { result: rows(kinds.bookClosure) })
export const getRightsData = read('getRightsData', '*/GetRightsData', { result: rows(kinds.rightsIssue) })
export const getBuyBackData = read('getBuyBackData', '*/GetBuyBack', { result: rows(kinds.buyBack) })

export const GetBookClosureData = read('GetBookClosureData', '*/GetBookClosureData', { result: anyRows })
export const getForthComingResult = read('getForthComingResult', '*/GetForthcomingResultsData', {
  result: anyRows,
})
export const getBookCloserDetails = post('getBookCloserDetails', 'GetBookClosureData', {
  result: anyRows,
  failure: oops,
})
export const getCorporateAction = post('getCorporateAction', 'GetCorporateActionCalenderData', {
  result: anyRows,
  plainBlanks: true,
})

/** What happens to listed companies between two days. */
export async function getEventData(
  from: string,
  to: string,
): Promise<CDSRequestPair<string, MarketEventRow[]>> {
  const req = path`/${from}/${to}/NSE_EQ/25/1/10`
  return {
    req,
    resp: await get('getEventData', `${req}/GetMarketEventData`, { result: rows(kinds.marketEvent) }),
  }
}
