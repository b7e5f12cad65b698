import type { Client } from '../accounts/client'
import { clock } from '../clock'
import type { Instrument } from '../market/instrument'
import { prices } from '../market/prices'
import { fill, newOrder, type Draft } from './book'
import { objection } from './checks'
import { nextNumber } from './numbers'
import { signOf, type Order, type Status } from './order'

/** Two or three orders that are filled together or not at all. */
export interface MultilegOrder {
  id: string
  kind: 'SPREAD' | '2L' | '3L'
  /** The contract under which the exchange lists a spread. */
  spread?: Instrument
  /** The first leg of a spread carries the limit for the difference of the two prices. */
  legs: Order[]
  validity: string
  status: Status
  reason: string
  placedAt: number
}

export function placeMultileg(
  client: Client,
  { legs, ...draft }: Pick<MultilegOrder, 'kind' | 'spread' | 'validity'> & { legs: Draft[] },
): MultilegOrder {
  const order: MultilegOrder = {
    ...draft,
    id: nextNumber('order'),
    legs: legs.map(newOrder),
    status: 'PENDING',
    reason: '',
    placedAt: clock.now(),
  }
  client.ledger.multileg.push(order)
  for (const leg of order.legs) {
    const refused = objection({ order: { ...leg, price: 0, type: 'RL-MKT' }, client })
    if (refused) return Object.assign(order, refused)
  }
  tryMultileg(client, order)
  // Only spreads have a book of their own in which they can wait.
  if (order.status === 'PENDING' && (order.kind !== 'SPREAD' || order.validity === 'IOC'))
    order.status = 'CANCELLED'
  return order
}

function fits({ kind, legs }: MultilegOrder): boolean {
  const [near, far] = legs
  if (kind === 'SPREAD' && near && far) {
    const cost = prices.last(far.instrument) - prices.last(near.instrument)
    return !near.price || signOf(far.side) * (near.price - cost) >= 0
  }
  return legs.every(
    ({ instrument, side, price }) => !price || signOf(side) * (price - prices.last(instrument)) >= 0,
  )
}

export function tryMultileg(client: Client, order: MultilegOrder): void {
  if (order.status !== 'PENDING' || !fits(order)) return
  for (const leg of order.legs) fill(client, leg, leg.quantity, prices.last(leg.instrument))
  order.status = 'EXECUTED'
}
