/*
 * Takes orders into the client's ledger, fills them against the quoted depth and books the result
 * in positions and trades. A new order goes from place through the checks to a refusal, to a wait
 * as an after-market order, or to accept, which tries a first fill. Whatever still rests depends
 * on further calls of tryFill. Status changes run through change, so the client hears of each one.
 */
import type { Client } from '../accounts/client'
import { clock } from '../clock'
import type { Level } from '../market/depth'
import { prices, type Quote } from '../market/prices'
import { objection } from './checks'
import { isCountedInLots, valueOf } from './contract-value'
import { reportOrder, reportTrade } from './events'
import { balance, trailStop } from './families'
import { positionOf } from './ledger'
import { nextNumber } from './numbers'
import { isMarket, isOpen, isStop, openQuantity, signOf, type Order, type Status } from './order'

/** An order as it is handed in; the book adds the rest. */
export type Draft = Pick<Order, 'instrument' | 'side' | 'product' | 'type' | 'quantity' | 'price'> &
  Partial<Order>

/**
 * What stands before the spread is a default that the draft may override; what stands after it
 * wins over the draft. A draft copied from an existing order therefore starts untraded, with a
 * fresh time and its own id.
 */
export const newOrder = (draft: Draft, id = nextNumber('order')): Order => ({
  trigger: 0,
  disclosed: 0,
  validity: 'DAY',
  days: 0,
  afterMarket: false,
  identifier: '',
  leg: 'Main Leg',
  ...draft,
  id,
  exchangeNo: '',
  traded: 0,
  triggered: false,
  status: 'PENDING',
  reason: '',
  placedAt: clock.now(),
  acceptedAt: 0,
})

/** Takes an order; whether it is refused, rests or fills at once shows in its status. */
export function place(client: Client, draft: Draft): Order {
  const order = newOrder(draft)
  const refused = objection({ order, client })
  client.ledger.orders.push(order)
  // A refused order is kept too, in the ledger and in its family, with its reason.
  order.family?.orders.push(order)
  if (refused) refuse(client, order, refused.reason, refused.status)
  else if (order.afterMarket) change(client, order, 'AMOACCEPTED')
  else accept(client, order)
  return order
}

/** The exchange has it now. */
export function accept(client: Client, order: Order): void {
  order.exchangeNo = nextNumber('exchange')
  order.acceptedAt = clock.now()
  // It has to be PENDING before tryFill, which passes over any other status.
  change(client, order, 'PENDING')
  tryFill(client, order)
  // What could not be filled at once lapses: of 100 with 60 traded, 40 are given up. An order that
  // is fully executed is no longer open, so cancel leaves it alone.
  if (order.validity === 'IOC' || order.validity === 'FOK') cancel(client, order)
}

function change(client: Client, order: Order, status: Status): void {
  order.status = status
  // Any change of status also lifts the hold that keeps tryFill away.
  order.stuckAs = undefined
  reportOrder(client, order)
}

export function refuse(client: Client, order: Order, reason: string, status: Status = 'REJECTED'): void {
  order.reason = reason
  change(client, order, status)
}

export function cancel(client: Client, order: Order, reason = ''): void {
  if (!isOpen(order)) return
  order.reason = reason
  change(client, order, 'CANCELLED')
}

export type Amendment = Partial<
  Pick<Order, 'type' | 'price' | 'trigger' | 'quantity' | 'disclosed' | 'validity'>
>

/** Returns why the order stays as it was, or nothing. `quantity` is the whole quantity, traded part included. */
export function modify(client: Client, order: Order, amendment: Amendment): string | undefined {
  if (!isOpen(order)) return 'The order is not open any more'
  // The checks see a copy, so a refused amendment leaves no trace. With 40 traded, 41 is the
  // smallest whole quantity that passes.
  const amended = { ...order, ...amendment }
  if (amended.quantity <= order.traded) return 'The new quantity is already traded'
  const refused = objection({ order: amended, client })
  if (refused) return refused.reason
  // The order is changed in place because the ledger and its family hold this same object.
  Object.assign(order, amendment)
  reportOrder(client, order)
  tryFill(client, order)
  return undefined
}

/** Called again and again for every open order. */
export function tryFill(client: Client, order: Order): void {
  if (order.status !== 'PENDING' || order.stuckAs || prices.isHalted(order.instrument.nSegmentId)) return
  const quote = prices.quote(order.instrument)
  if (isStop(order) && !order.triggered) {
    // The trigger may trail the last price, so that comes before the comparison. A BUY with its
    // trigger at 105 waits at 104 and goes on at 105; once triggered it stays so, even if the
    // price turns back.
    trailStop(client, order, quote.last)
    if (order.side === 'BUY' ? quote.last < order.trigger : quote.last > order.trigger) return
    order.triggered = true
  }
  const offers = offersFor(order, quote)
  const there = offers.reduce((sum, { quantity }) => sum + quantity, 0)
  // All or nothing: no part is filled, and accept then cancels the order.
  if (order.validity === 'FOK' && there < order.quantity) return
  // An order for 100 that meets levels of 60 and 80 takes 60, then 40. It is asked anew before
  // each level whether it is still open, as the fill before may have completed it.
  for (const { quantity, price } of offers)
    if (isOpen(order)) fill(client, order, Math.min(quantity, openQuantity(order)), price)
}

/** What the other side of the market gives for this order now, best first; a big order has to come back for more. */
function offersFor(order: Order, quote: Quote): Pick<Level, 'price' | 'quantity'>[] {
  // The depth is in units while some orders count lots. With a lot of 100, a level of 250 gives 2
  // lots, and one of 80 drops out.
  const units = isCountedInLots(order.instrument) ? order.instrument.nRegularLot : 1
  return (order.side === 'BUY' ? quote.sell : quote.buy)
    .filter(({ price }) => isMarket(order) || signOf(order.side) * (order.price - price) >= 0)
    .map(({ price, quantity }) => ({ price, quantity: Math.floor(quantity / units) }))
    .filter(({ quantity }) => quantity > 0)
}

/**
 * Does not check the quantity itself, so the caller must pass no more than is open. The traded
 * quantity goes up before the status is chosen from what remains, and the family is balanced last,
 * when position, trade and status agree.
 */
export function fill(client: Client, order: Order, quantity: number, price: number): void {
  const { instrument, side, product } = order
  const position = positionOf(client.ledger, instrument, product)
  const value = valueOf(instrument, quantity, price)
  if (side === 'BUY') {
    position.bought += quantity
    position.boughtValue += value
  } else {
    position.sold += quantity
    position.soldValue += value
  }
  order.traded += quantity
  const trade = { no: nextNumber('trade'), order, quantity, price, at: clock.now() }
  client.ledger.trades.push(trade)
  prices.trade(instrument, quantity * (isCountedInLots(instrument) ? instrument.nRegularLot : 1))
  change(client, order, openQuantity(order) ? 'PENDING' : 'EXECUTED')
  reportTrade(client, trade)
  if (order.family) balance(client, order.family)
}
