/*
 * Hands out running numbers, one count per kind, held in memory until restartNumbers clears them
 * and the same numbers come again.
 */
import { clock, indianTime } from '../clock'

const starts = {
  order: 100_000,
  exchange: 1_100_000_000_000_000,
  trade: 50_000_000,
  gtd: 700,
  sip: 300,
  movement: 90_000,
  fund: 4_500_000,
  folio: 910_000,
  bid: 700_000,
  cart: 40,
  alert: 600,
  payment: 10_000,
  authorisation: 30_000,
  notice: 10,
  recommendation: 0,
}
type Kind = keyof typeof starts

const counts = new Map<Kind, number>()

/** Order numbers begin with the day, as a gateway's do; all of them are texts. */
export function nextNumber(kind: Kind): string {
  // The first number is one above the start, so the first order ends in 100001. A new day changes
  // the prefix, not the count.
  const count = (counts.get(kind) ?? starts[kind]) + 1
  counts.set(kind, count)
  const { year, month, day } = indianTime(clock.now())
  const date = `${year % 100}${String(month).padStart(2, '0')}${String(day).padStart(2, '0')}`
  return kind === 'order' || kind === 'gtd' ? `${date}${count}` : String(count)
}

export const restartNumbers = (): void => counts.clear()
