import { indianNow } from '@/platform/indian-time'
import type { DayRange } from '@/ui/components'
import { currentMonth, customText, daysAgo, lastMonth, monthsAgo } from '@/ui/components/calendar/periods'

/** The named periods, worked out when the filter is applied. */
export const periods = {
  currmonth: { text: 'Current Month', days: currentMonth },
  lastmonth: { text: 'Last Month', days: lastMonth },
  quarterly: { text: 'Last 3 Months', days: (now: Date) => ({ from: monthsAgo(now, 3), to: now }) },
  halfyearly: { text: 'Last 6 Month', days: (now: Date) => ({ from: monthsAgo(now, 6), to: now }) },
  yearly: { text: 'FY 20-21', days: (now: Date) => ({ from: daysAgo(now, 360), to: now }) },
} satisfies Record<string, { text: string; days: (now: Date) => DayRange }>

export const exchanges = { nse: 'NSE', bse: 'BSE' }

/** One period or one exchange at a time; the other keeps what was applied before. */
export type DealFilter =
  | { sortdate: keyof typeof periods }
  | { sortdate: 'customdate'; range: DayRange }
  | { sortexchange: keyof typeof exchanges }

export function textOf(filter: DealFilter) {
  if ('sortexchange' in filter) return exchanges[filter.sortexchange]
  return 'range' in filter ? customText(filter.range) : periods[filter.sortdate].text
}

export const daysOf = (filter: Exclude<DealFilter, { sortexchange: string }>, now = indianNow()) =>
  'range' in filter ? filter.range : periods[filter.sortdate].days(now)
