import type { Instrument } from '../market/instrument'
import { prices } from '../market/prices'
import { isShare, paise, valueOf } from './contract-value'
import { findPosition, netQuantity, totalOf, type Ledger, type Position } from './ledger'
import { isOpen, openQuantity, signOf, type Order, type Side } from './order'

/** The part of a trade's value that must be there, by product: for shares, and for futures and written options. */
const rates: Record<string, [share: number, contract: number]> = {
  DELIVERY: [1, 0.15],
  CARRYFORWARD: [1, 0.15],
  BTST: [1, 0.15],
  MTF: [0.25, 0.15],
  MARGIN: [0.2, 0.08],
  INTRADAY: [0.2, 0.08],
  COVER: [0.1, 0.05],
  BRACKET: [0.1, 0.05],
}

export function marginFor(
  instrument: Instrument,
  product: string,
  side: Side,
  quantity: number,
  price: number,
): number {
  const [share, contract] = rates[product] ?? [1, 0.15]
  if (isShare(instrument)) return paise(valueOf(instrument, quantity, price) * share)
  if (!instrument.sOptionType) return paise(valueOf(instrument, quantity, price) * contract)
  // An option's buyer pays the premium; its writer is liable for the underlying.
  return paise(
    side === 'BUY'
      ? valueOf(instrument, quantity, price)
      : valueOf(instrument, quantity, Number(instrument.nStrikePrice1)) * contract,
  )
}

export const isDelivery = (instrument: Instrument, product: string) =>
  isShare(instrument) && ['DELIVERY', 'BTST', 'MTF'].includes(product)

/** Sold out of the holdings: the shares themselves cover it, and its price no longer matters. */
const isSoldHolding = (position: Position) =>
  isDelivery(position.instrument, position.product) && netQuantity(position) < 0

export function marginOfPosition(position: Position): number {
  const { instrument, product, openedAt } = position
  const net = netQuantity(position)
  if (!net || isSoldHolding(position)) return 0
  const side = net > 0 ? 'BUY' : 'SELL'
  return marginFor(instrument, product, side, Math.abs(net), totalOf(position, side, openedAt).average)
}

/** Of an order only the part counts that does not close an open position. */
export function marginOfOrder(ledger: Ledger, order: Order): number {
  if (order.leg !== 'Main Leg') return 0
  if (order.side === 'SELL' && isDelivery(order.instrument, order.product)) return 0
  const held = findPosition(ledger, order.instrument, order.product)
  const closes = held ? Math.max(0, -signOf(order.side) * netQuantity(held)) : 0
  const opens = Math.max(0, openQuantity(order) - closes)
  const price = order.price || order.trigger || prices.last(order.instrument)
  return marginFor(order.instrument, order.product, order.side, opens, price)
}

/** Profit and loss: since it was settled last for what was brought along, else since the trade. */
export function gainOf(
  position: Position,
  price = prices.last(position.instrument),
): { booked: number; open: number } {
  const { instrument, carriedAt } = position
  const bought = totalOf(position, 'BUY', carriedAt)
  const sold = totalOf(position, 'SELL', carriedAt)
  const closed = Math.min(bought.quantity, sold.quantity)
  const booked = valueOf(instrument, closed, sold.average - bought.average)
  const all = sold.value - bought.value + valueOf(instrument, netQuantity(position), price)
  return { booked: paise(booked), open: paise(all - booked) }
}

/** The part of a position's gain that counts towards the funds. */
export const fundsGainOf = (position: Position) =>
  isSoldHolding(position) ? { booked: 0, open: 0 } : gainOf(position)

export interface Funds {
  opening: number
  added: number
  withdrawn: number
  used: number
  booked: number
  open: number
  /** Four fifths of what was sold out of the holdings today. */
  creditForSale: number
  available: number
  withdrawable: number
}

export function fundsOf(ledger: Ledger): Funds {
  let used = 0
  let booked = 0
  let open = 0
  let creditForSale = 0
  for (const position of ledger.positions) {
    used += marginOfPosition(position)
    if (isSoldHolding(position)) creditForSale += 0.8 * (position.soldValue - position.boughtValue)
    const gain = fundsGainOf(position)
    booked += gain.booked
    open += gain.open
  }
  // The limit of a waiting spread is a difference, not a price.
  const legs = ledger.multileg.flatMap(({ legs }) => legs.map((leg) => ({ ...leg, price: 0 })))
  for (const order of [...ledger.orders, ...legs]) if (isOpen(order)) used += marginOfOrder(ledger, order)
  const own = ledger.cash + ledger.addedToday - ledger.withdrawnToday
  const available = own + booked + Math.min(open, 0) + creditForSale + ledger.collateral - used
  return {
    opening: paise(ledger.cash),
    added: paise(ledger.addedToday),
    withdrawn: paise(ledger.withdrawnToday),
    used: paise(used),
    booked: paise(booked),
    open: paise(open),
    creditForSale: paise(creditForSale),
    available: paise(available),
    withdrawable: paise(Math.max(0, Math.min(own, own + booked + Math.min(open, 0) - used))),
  }
}
