import { CommonMethods } from '@/core/common'
import type { BulkBlockDeal } from '@/services/records'
import type { Numeric } from '@/market/numbers'
import { daysAgo } from '@/ui/components/calendar/periods'
import { shortDate } from '../shared/dates'

type Day = 'Today' | 'Yesterday' | 'Older'

export interface BulkBlockDealItem {
  key: string
  scripName: string
  transactionType: 'Bought' | 'Sold'
  quantity?: Numeric
  averagePrice?: Numeric
  clientName: string
  date: string
  status: Day
}

/** The heading above the deals of a day. */
export interface DayHeading {
  key: Day
  count: number
}

/** Compares the texts of the days, as the server writes them. */
function getOrderStatus(date: string, now: Date): Day {
  const isOn = (day: Date) => date.toUpperCase() === CommonMethods.getCDSDate(day).toUpperCase()
  if (isOn(now)) return 'Today'
  return isOn(daysAgo(now, 1)) ? 'Yesterday' : 'Older'
}

export const toItem = (deal: BulkBlockDeal, place: number, now = new Date()): BulkBlockDealItem => ({
  key: String(place),
  scripName: deal.ScripName,
  transactionType: deal.BuySell === 'B' ? 'Bought' : 'Sold',
  quantity: deal.QuantityShares,
  averagePrice: deal.AveragePrice,
  clientName: deal.ClientName,
  date: shortDate(deal.Date),
  status: getOrderStatus(deal.Date, now),
})

export const isHeading = (line: DayHeading | BulkBlockDealItem): line is DayHeading => 'count' in line

/** The deals below the headings of their days. */
export function byDay(lines: readonly (DayHeading | BulkBlockDealItem)[]) {
  const deals = lines.filter((line): line is BulkBlockDealItem => !isHeading(line))
  return (['Today', 'Yesterday', 'Older'] as const).flatMap((day) => {
    const ofDay = deals.filter(({ status }) => status === day)
    return ofDay.length ? [{ key: day, count: ofDay.length }, ...ofDay] : []
  })
}
