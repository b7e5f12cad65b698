import type { Client } from '../accounts/client'
import { clock } from '../clock'
import { tickOf, type Instrument } from '../market/instrument'
import { prices } from '../market/prices'
import { fill, newOrder, type Draft } from './book'
import { objection, offTick } from './checks'
import { reportOrder } from './events'
import { nextNumber } from './numbers'
import { openQuantity, signOf, type Order, type Status } from './order'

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
  const id = nextNumber('order')
  const order: MultilegOrder = {
    ...draft,
    id,
    // The trades of all legs are found by the one number.
    legs: legs.map((leg) => newOrder(leg, id)),
    status: 'PENDING',
    reason: '',
    placedAt: clock.now(),
  }
  client.ledger.multileg.push(order)
  const refused = objectionTo(client, order, order.legs)
  if (!refused) for (const leg of order.legs) leg.exchangeNo = nextNumber('exchange')
  change(client, order, refused?.status ?? 'PENDING', refused?.reason)
  tryMultileg(client, order)
  // Only spreads have a book of their own in which they can wait.
  if (order.kind !== 'SPREAD' || order.validity === 'IOC') cancelMultileg(client, order)
  return order
}

function objectionTo(client: Client, { kind, spread }: MultilegOrder, legs: readonly Order[]) {
  const refused = (reason: string) => ({ status: 'OMSREJECT' as const, reason })
  if (kind === 'SPREAD' && !spread) return refused('These contracts are not listed as a spread')
  if (kind === 'SPREAD' && legs[0]?.side === legs[1]?.side)
    return refused('The legs of a spread must have opposite sides')
  const odd = legs.find(({ instrument, price }) => offTick(instrument, price))
  if (odd) return refused(`Price is not a multiple of the tick size ${tickOf(odd.instrument)}`)
  return legs.map((leg) => objection({ order: { ...leg, price: 0, type: 'RL-MKT' }, client })).find(Boolean)
}

function change(client: Client, order: MultilegOrder, status: Status, reason = ''): void {
  Object.assign(order, { status, reason })
  for (const leg of order.legs) reportOrder(client, Object.assign(leg, { status, reason }))
}

export function cancelMultileg(client: Client, order: MultilegOrder): void {
  if (order.status === 'PENDING') change(client, order, 'CANCELLED')
}

export const refuseMultileg = (client: Client, order: MultilegOrder, reason: string): void =>
  change(client, order, 'REJECTED', reason)

/** Returns why the order stays as it was, or nothing. The wanted quantities are what shall stay open. */
export function modifyMultileg(client: Client, order: MultilegOrder, wanted: readonly Draft[]) {
  const legs = order.legs.map((leg, i) => {
    const { quantity, price } = wanted[i] ?? leg
    return { ...leg, quantity: leg.traded + quantity, price }
  })
  const refused = objectionTo(client, order, legs)
  if (refused) return refused.reason
  order.legs = legs
  change(client, order, 'PENDING')
  tryMultileg(client, order)
  return undefined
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
  const halted = order.legs.some(({ instrument }) => prices.isHalted(instrument.nSegmentId))
  if (order.status !== 'PENDING' || halted || !fits(order)) return
  fillMultileg(client, order)
}

/** Fills each leg at its last price; with `most`, only that much of each. */
export function fillMultileg(client: Client, order: MultilegOrder, most = Infinity): void {
  for (const leg of order.legs)
    fill(client, leg, Math.min(most, openQuantity(leg)), prices.last(leg.instrument))
  if (!order.legs.some(openQuantity)) order.status = 'EXECUTED'
}
