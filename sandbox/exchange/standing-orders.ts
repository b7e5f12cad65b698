import type { Client } from '../accounts/client'
import { clock, DAY, dayText, momentOf } from '../clock'
import { cancel, place, type Draft } from './book'
import { nextNumber } from './numbers'
import { isOpen, type Order } from './order'

/** A good-till-date order: the broker keeps it and sends what is left of it to the exchange every morning. */
export interface StandingOrder {
  id: string
  draft: Draft
  daysLeft: number
  placedAt: number
  withdrawn: boolean
  /** The orders it has sent, the latest last. */
  sent: Order[]
}

/** Whole days since it was placed. */
export const ageOf = ({ placedAt }: Pick<StandingOrder, 'placedAt'>): number =>
  Math.round((momentOf(clock.today()) - momentOf(dayText(placedAt))) / DAY)

export const tradedOf = (standing: StandingOrder): number =>
  standing.sent.reduce((sum, { traded }) => sum + traded, 0)

export function stateOf(standing: StandingOrder): 'PENDING' | 'EXECUTED' | 'CANCELLED' {
  if (tradedOf(standing) >= standing.draft.quantity) return 'EXECUTED'
  return standing.withdrawn || standing.daysLeft < 1 ? 'CANCELLED' : 'PENDING'
}

export function placeStanding(client: Client, draft: Draft, days: number): Order {
  const standing = {
    id: nextNumber('gtd'),
    draft,
    daysLeft: days,
    placedAt: clock.now(),
    withdrawn: false,
    sent: [],
  }
  client.ledger.standing.push(standing)
  const order = send(client, standing)
  // Refused on the first day, it would be refused on all others.
  if (!isOpen(order) && order.status !== 'EXECUTED') standing.withdrawn = true
  return order
}

export function send(client: Client, standing: StandingOrder): Order {
  const { id, draft, daysLeft } = standing
  const quantity = draft.quantity - tradedOf(standing)
  // Only the first waits for the market to open.
  const afterMarket = draft.afterMarket === true && !standing.sent.length
  const order = place(client, {
    ...draft,
    quantity,
    afterMarket,
    validity: 'GTD',
    days: daysLeft,
    standing: id,
  })
  standing.sent.push(order)
  return order
}

/** A day's order shall be sent again on the days that follow. */
export function keepSending(client: Client, order: Order, days: number): void {
  const { instrument, side, product, type, quantity, price, trigger, identifier } = order
  const standing = {
    id: nextNumber('gtd'),
    draft: { instrument, side, product, type, quantity, price, trigger, identifier },
    daysLeft: days,
    placedAt: order.placedAt,
    withdrawn: false,
    sent: [order],
  }
  client.ledger.standing.push(standing)
  order.standing = standing.id
}

/** Today's order stays where it is, but none will follow. */
export function endToday(standing: StandingOrder, order: Order): void {
  standing.withdrawn = true
  order.standing = undefined
  order.days = 0
}

export function withdraw(client: Client, standing: StandingOrder): void {
  standing.withdrawn = true
  standing.sent.slice(-1).forEach((order) => cancel(client, order, 'Withdrawn'))
}
