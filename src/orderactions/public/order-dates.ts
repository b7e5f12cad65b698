import { CommonMethods } from '@/core/common'
import { clsTradingMethod } from '@/market'
import { noFigure } from '@/market/figures/figure-texts'
import { toWhole, type Numeric } from '@/market/figures/numbers'

const shortDate = (date: Date) =>
  `${date.getDate()} ${CommonMethods.getAlphaMonth(date.getMonth())}'${String(date.getFullYear()).slice(-2)}`

/** "2024-01-05 09:15:00" and "2024-JAN-05" → "5 Jan'24". "NA" stays, and what is no date gives "". */
export function FormattedDatePipe(text: string | undefined) {
  if (text === 'NA') return text
  const date = clsTradingMethod.convertToDateTime(text)
  return date ? shortDate(date) : ''
}

/** The last day of a good-till-date order: "4 Feb'24". */
export function GTDDatePipe(order: { order_timestamp?: string; validity_days: Numeric }) {
  const date = clsTradingMethod.convertToDateTime(order.order_timestamp)
  const days = toWhole(order.validity_days)
  if (!date || Number.isNaN(days)) return noFigure
  date.setDate(date.getDate() + days)
  return shortDate(date)
}

/** The time of day in an `orderDateTime`: "10:15:32 AM". */
export const timeOfOrder = ({ orderDateTime }: { orderDateTime: string }) =>
  orderDateTime.slice(0, Math.max(0, orderDateTime.indexOf(',')))
