import type { Client } from '../accounts/client'
import { cancel, place, type Draft } from './book'
import { reportOrder } from './events'
import { nextNumber } from './numbers'
import { isOpen, opposite, signOf, type Family, type Order } from './order'

export interface Exits {
  stopTrigger: number
  /** 0: out at the market. */
  stopPrice: number
  profitPrice?: number
  /** When the price has moved by `everyMove` to our side, the stop follows by `step`. */
  step?: number
  everyMove?: number
}

/** A cover order brings its stop-loss, a bracket order its target as well. */
export function placeWithExits(client: Client, draft: Draft, exits: Exits): Order {
  const { stopTrigger, stopPrice, profitPrice = 0, step = 0, everyMove = 0 } = exits
  const family: Family = {
    id: nextNumber('order'),
    orders: [],
    stopTrigger,
    stopPrice,
    profitPrice,
    trail: { step, everyMove, from: 0 },
  }
  return place(client, { ...draft, family })
}

/** What the main leg has traded and no exit has closed yet. */
export const exposed = ({ orders: [main, ...exits], converted }: Family): number =>
  converted ? 0 : (main?.traded ?? 0) - exits.reduce((sum, exit) => sum + exit.traded, 0)

export const isAlive = (family: Family): boolean =>
  exposed(family) > 0 || family.orders.slice(0, 1).some(isOpen)

const exitOf = ({ instrument, product, side, family }: Order) => ({
  instrument,
  product,
  side: opposite(side),
  family,
})

/** After every trade of a leg: the exits always close exactly what is exposed. */
export function balance(client: Client, family: Family): void {
  const [main, ...exits] = family.orders
  const quantity = exposed(family)
  const open = exits.filter(isOpen)
  for (const exit of open) {
    if (quantity > 0) exit.quantity = exit.traded + quantity
    else cancel(client, exit, 'The other leg is executed')
  }
  if (!main || open.length || quantity <= 0) return
  const exit = exitOf(main)
  place(client, {
    ...exit,
    quantity,
    leg: 'Stop Loss Leg',
    type: family.stopPrice ? 'SL' : 'SL-MKT',
    price: family.stopPrice,
    trigger: family.stopTrigger,
  })
  if (family.profitPrice && exposed(family) > 0)
    place(client, {
      ...exit,
      quantity: exposed(family),
      leg: 'Profit Leg',
      type: 'RL',
      price: family.profitPrice,
    })
}

/** Leaves at the market: what rests is cancelled, what was traded is closed. */
export function exitFamily(client: Client, family: Family): void {
  const [main] = family.orders
  for (const order of family.orders) cancel(client, order, 'Exit')
  if (main && exposed(family) > 0)
    place(client, { ...exitOf(main), type: 'RL-MKT', price: 0, quantity: exposed(family), leg: 'Exit Leg' })
}

/** A trailing stop follows the price as long as the price goes our way. */
export function trailStop(client: Client, stop: Order, last: number): void {
  const trail = stop.family?.trail
  if (!trail?.step || !trail.everyMove) return
  const way = signOf(opposite(stop.side))
  trail.from ||= last
  const moves = Math.floor(((last - trail.from) * way) / trail.everyMove + 1e-9)
  if (moves < 1) return
  trail.from += moves * trail.everyMove * way
  stop.trigger += moves * trail.step * way
  if (stop.price) stop.price += moves * trail.step * way
  // The order's row reports these, and a modification sends them back.
  Object.assign(stop.family!, { stopTrigger: stop.trigger, stopPrice: stop.price })
  reportOrder(client, stop)
}
