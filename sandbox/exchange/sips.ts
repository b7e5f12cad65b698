/*
 * Buys shares by instalments on a calendar. orderSip only stores the plan; runSips goes through
 * the plans each morning, asks isDue about today and lets instalment place a market order. Nothing
 * notes that today's instalment was already made, so runSips must run once a day.
 */
import type { Client } from '../accounts/client'
import { clock, DAY, dayText, indianTime, momentOfDay } from '../clock'
import type { Instrument } from '../market/instrument'
import { prices } from '../market/prices'
import { place } from './book'
import { nextNumber } from './numbers'
import type { Side } from './order'

export const weekdays = ['SUNDAY', 'MONDAY', 'TUESDAY', 'WEDNESDAY', 'THURSDAY', 'FRIDAY', 'SATURDAY']

interface Instalment {
  at: number
  ordered: number
  traded: number
  price: number
  remarks: string
}

/** Buys a share again and again, for a number of shares or for an amount. */
export interface Sip {
  id: string
  instrument: Instrument
  side: Side
  by: 'QUANTITY' | 'VALUE'
  size: number
  /** 0: at any price. */
  capPrice: number
  status: 'PENDING' | 'RUNNING' | 'STOPPED' | 'DEACTIVATED' | 'COMPLETED'
  frequency: 'DAILY' | 'WEEKLY' | 'FORTHNIGHTLY' | 'MONTHLY'
  weekday: string
  /** "05-03-2024": day, month, year, as it was ordered. */
  start: string
  /** Day of the month. */
  date: number
  instalments: number
  done: Instalment[]
  createdAt: number
}

export type SipDraft = Omit<Sip, 'id' | 'status' | 'done' | 'createdAt'>

export function orderSip(client: Client, draft: SipDraft): Sip {
  const sip: Sip = { ...draft, id: nextNumber('sip'), status: 'PENDING', done: [], createdAt: clock.now() }
  client.ledger.sips.push(sip)
  return sip
}

function isDue({ frequency, weekday, date, start }: Sip, at = clock.now()): boolean {
  const { day, weekday: dayOfWeek } = indianTime(at)
  const first = momentOfDay(start) ?? 0
  // The start day is due whatever the frequency says, and no day before it is.
  if (dayText(at) <= dayText(first)) return dayText(at) === dayText(first)
  if (frequency === 'DAILY') return true
  if (frequency === 'WEEKLY') return weekdays[dayOfWeek] === weekday
  // The second fortnightly day lies 14 days on in a cycle of 28: date 5 also buys on the 19th, and
  // date 20 on the 6th.
  return day === date || (frequency === 'FORTHNIGHTLY' && day === ((date + 13) % 28) + 1)
}

/** The day on which it buys next; nothing when it has ended or is paused. */
export function nextInstalment(sip: Sip): number | undefined {
  if (!['PENDING', 'RUNNING'].includes(sip.status)) return undefined
  const tomorrow = clock.now() + DAY
  const from = Math.max(tomorrow, momentOfDay(sip.start) ?? 0)
  // The search begins tomorrow at the earliest, even if today is due. For dates up to 28, 32 days
  // in a row hold at least one match.
  return Array.from({ length: 32 }, (_, i) => from + i * DAY).find((day) => isDue(sip, day))
}

/** Every morning. */
export function runSips(client: Client): void {
  for (const sip of client.ledger.sips) {
    if (!['PENDING', 'RUNNING'].includes(sip.status) || !isDue(sip)) continue
    sip.status = 'RUNNING'
    // A missed instalment counts too: of three, two purchases and one miss complete the plan.
    sip.done.push(instalment(client, sip))
    if (sip.done.length >= sip.instalments) sip.status = 'COMPLETED'
  }
}

function instalment(client: Client, { instrument, side, by, size, capPrice }: Sip): Instalment {
  const price = prices.last(instrument)
  // An amount buys whole shares only: 1000 at a price of 300 gives 3, and the remaining 100 is not
  // carried to the next instalment.
  const quantity = by === 'QUANTITY' ? size : Math.floor(size / price)
  const missed = (remarks: string) => ({ at: clock.now(), ordered: quantity, traded: 0, price, remarks })
  if (capPrice && price > capPrice) return missed('The price is above the cap')
  if (quantity < 1) return missed('The amount is less than one share costs')
  // The order carries no limit, so the cap is checked only against the last price read above,
  // which is also the price recorded.
  const order = place(client, { instrument, side, quantity, price: 0, type: 'RL-MKT', product: 'DELIVERY' })
  return order.reason
    ? missed(order.reason)
    : { at: clock.now(), ordered: quantity, traded: order.traded, price, remarks: '' }
}
