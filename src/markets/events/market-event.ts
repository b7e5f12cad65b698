import { CommonMethods } from '@/core/common'
import { readDate } from '@/core/common/read-date'
import { clsScripKey } from '@/core/records'
import { clsTradingMethod } from '@/market'
import type { MarketEventRow } from '@/services/records'

/** What is to happen to a company on a day. */
export interface CompanyEvent {
  title: string
  eventType: string
  /** Its day, at midnight. */
  startTime: Date
  /** "15 Mar '24" */
  eveDate: string
  desc: string
  /** The company's share; missing when it is not listed. */
  scrip?: { key: clsScripKey; symbol: string; exchangeName: string }
}

/** The share on NSE, or else on BSE, where the user may see its price. */
function scripOf({ ScripData_NSE, ScripData_BSE }: MarketEventRow) {
  for (const listing of [ScripData_NSE, ScripData_BSE]) {
    if (!listing?.MarketSegmentId) continue
    const segment = clsTradingMethod.GetMarketSegmentID(listing.MarketSegmentId)
    if (CommonMethods.isMktDataAllowed(segment))
      return {
        key: new clsScripKey(segment, listing.MAVOCode),
        symbol: listing.Symbol.trim(),
        exchangeName: clsTradingMethod.getExchangeName(segment),
      }
  }
  return undefined
}

/** A row without a readable date has no place in a calendar. */
export function companyEvent(row: MarketEventRow): CompanyEvent | undefined {
  const day = readDate(row.EventDate)
  if (!day) return undefined
  const [date, month, year] = [day.getDate(), day.getMonth(), day.getFullYear()]
  const scrip = scripOf(row)
  const [title, eventType, desc] = [row.Title.trim(), row.EventType.trim(), row.Description.trim()]
  return {
    title: title || scrip?.symbol || desc || eventType || '–',
    eventType,
    startTime: new Date(year, month, date),
    eveDate: `${date} ${CommonMethods.getAlphaMonth(month)} '${String(year).slice(-2)}`,
    desc,
    scrip,
  }
}
