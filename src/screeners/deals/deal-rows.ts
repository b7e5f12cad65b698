import { CommonMethods } from '@/core/common'
import type { Numeric } from '@/market/figures/numbers'
import { indianNow } from '@/platform/indian-time'
import type { BulkBlockDeal } from '@/services/records'
import { daysAgo } from '@/ui/components/calendar/periods'
import { shortDate } from '../shared/dates'

type Day = 'Today' | 'Yesterday' | 'Older'

export interface BulkBlockDealItem {
  key: string
  scripName: string
  /** Missing when the server doesn't tell the side. */
  transactionType?: 'Bought' | 'Sold'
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
  /** Further deals of the day may come with the next page. */
  isOpen?: boolean
}

/** Compares the texts of the days, as the server writes them. */
function getOrderStatus(date: string, now: Date): Day {
  const isOn = (day: Date) => date.toUpperCase() === CommonMethods.getCDSDate(day).toUpperCase()
  if (isOn(now)) return 'Today'
  return isOn(daysAgo(now, 1)) ? 'Yesterday' : 'Older'
}

export type DealLine = DayHeading | BulkBlockDealItem

const fieldsOf = (deal: BulkBlockDeal) =>
  [deal.Date, deal.ScripName, deal.ClientName, deal.BuySell, deal.QuantityShares, deal.AveragePrice].join()

/** A page of deals. Deals have no number, and two of a page may be alike; one that comes again on the next page is the same. */
export const toItems = (deals: readonly BulkBlockDeal[]) =>
  deals.map((deal, place) => {
    const fields = fieldsOf(deal)
    const alike = deals.slice(0, place).filter((other) => fieldsOf(other) === fields)
    return toItem(deal, `${fields},${alike.length}`)
  })

export const toItem = (deal: BulkBlockDeal, key: string, now = indianNow()): BulkBlockDealItem => ({
  key,
  scripName: deal.ScripName,
  transactionType: deal.BuySell ? (deal.BuySell === 'B' ? 'Bought' : 'Sold') : undefined,
  quantity: deal.QuantityShares,
  averagePrice: deal.AveragePrice,
  clientName: deal.ClientName,
  date: shortDate(deal.Date),
  status: getOrderStatus(deal.Date, now),
})

export const isHeading = (line: DealLine): line is DayHeading => 'count' in line

/** The deals below the headings of their days. With `hasMore` the last day may be incomplete. */
export function byDay(lines: readonly DealLine[], hasMore = false) {
  const deals = lines.filter((line): line is BulkBlockDealItem => !isHeading(line))
  const last = deals.at(-1)?.status
  return (['Today', 'Yesterday', 'Older'] as const).flatMap((day): DealLine[] => {
    const ofDay = deals.filter(({ status }) => status === day)
    const isOpen = hasMore && day === last
    return ofDay.length ? [{ key: day, count: ofDay.length, isOpen }, ...ofDay] : []
  })
}
