import type {
  BoardMeeting,
  BonusIssue,
  BookClosure,
  BuyBack,
  CDSRequestPair,
  Dividend,
  GeneralMeeting,
  MarketEventRow,
  RightsIssue,
  Split,
} from '../records'
import { path } from '../gateway'
import { get, oops, post, read } from './calls'

// In addresses the segment goes by the gateway's name, "NSE_EQ", and a date is written "27-Jun-2025".

/** "/AGM" or "/EGM", "/from/to/segment/token/1/10" */
export const getAGMEGM = read<GeneralMeeting[]>('getAGMEGM', '*/GetAGMEGMData', { failure: oops })
/** "/segment/token/from/to/1/100" */
export const getBoardMeetings = read<BoardMeeting[]>('getBoardMeetings', '*/GetBoardMeetingsData', {
  failure: oops,
})

// "/segment/token/from/to/100"
export const getSplits = read<Split[]>('getSplits', '*/GetSpiltstData')
export const getDivident = read<Dividend[]>('getDivident', '*/GetDividentData')
export const getBonusData = read<BonusIssue[]>('getBonusData', '*/GetBonusData')

// "/segment/token"
export const GetBookClosure = read<BookClosure[]>('GetBookClosure', '*/GetBookClosure')
export const getRightsData = read<RightsIssue[]>('getRightsData', '*/GetRightsData')
export const getBuyBackData = read<BuyBack[]>('getBuyBackData', '*/GetBuyBack')

export const GetBookClosureData = read('GetBookClosureData', '*/GetBookClosureData')
export const getForthComingResult = read('getForthComingResult', '*/GetForthcomingResultsData')
export const getBookCloserDetails = post('getBookCloserDetails', 'GetBookClosureData', { failure: oops })
export const getCorporateAction = post('getCorporateAction', 'GetCorporateActionCalenderData', {
  plainBlanks: true,
})

/** What happens to listed companies between two days. */
export async function getEventData(
  from: string,
  to: string,
): Promise<CDSRequestPair<string, MarketEventRow[]>> {
  const req = path`/${from}/${to}/NSE_EQ/25/1/10`
  return { req, resp: await get<MarketEventRow[]>('getEventData', `${req}/GetMarketEventData`) }
}
