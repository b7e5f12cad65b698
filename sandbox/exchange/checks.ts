/*
 * Decides whether an order may be taken, both when it is new and when it is amended. The checks
 * run in the order of their list, and the first that finds a reason ends the search and lends its
 * status to the refusal. They work on a view of the ledger without the order in question, so that
 * it does not compete with itself for shares. Later checks can thus rely on what earlier ones have
 * let through.
 */
import type { Client } from '../accounts/client'
import { tickOf, type Instrument } from '../market/instrument'
import { prices } from '../market/prices'
import { coverOf, needsAuthorisation, uncovered } from './authorisations'
import { isCountedInLots, isShare, priceText } from './contract-value'
import { fundsOf, isDelivery, marginOfOrder } from './funds'
import type { Ledger } from './ledger'
import { hasExits, isMarket, isStop, openQuantity, type Order, type Status } from './order'

interface Case {
  /**
   * For an amendment this is a changed copy with the id of the resting order.
   */
  order: Order
  /** The client's, without the order in question. */
  ledger: Ledger
  client: Client
}

interface Refused {
  status: Extract<Status, 'REJECTED' | 'OMSREJECT' | 'ADMINREJECT'>
  reason: string
}

interface Check {
  by: Refused['status']
  /** Why the order is refused, if it is. */
  finds: (looked: Case) => string | false
}

/**
 * Division leaves tiny errors: 0.3 / 0.1 gives 2.9999999999999996, which still has to count as 3
 * ticks. Hence the tolerance instead of a plain comparison.
 */
export const offTick = (instrument: Instrument, price: number) => {
  const ticks = price / tickOf(instrument)
  return Math.abs(ticks - Math.round(ticks)) > 1e-6
}

/** Other names under which the login lists a product. */
const synonyms: Record<string, string[]> = {
  INTRADAY: ['MARGIN'],
  DELIVERY: ['OFS', 'SIP'],
  CARRYFORWARD: ['DELIVERY', 'OFS'],
}

/**
 * A segment without a list allows every product. The synonyms work one way: INTRADAY passes where
 * MARGIN is listed, but MARGIN does not pass where only INTRADAY is.
 */
function offersProduct({ products }: Client, { instrument, product }: Order): boolean {
  const offered = products[instrument.ExchangeSegment]
  return !offered || [product, ...(synonyms[product] ?? [])].some((name) => offered.includes(name))
}

/** Whoever looks first refuses: the order system, risk management, the exchange. */
const checks: readonly Check[] = [
  {
    by: 'OMSREJECT',
    // An empty status counts as active.
    finds: ({ client: { userStatus } }) =>
      !['ACTIVE', ''].includes(userStatus) && 'Your account is not active for trading',
  },
  {
    by: 'OMSREJECT',
    finds: ({ order: { instrument } }) =>
      (instrument.nIsIndex === 1 || /SPOT$/.test(instrument.ExchangeSegment)) &&
      'This scrip is not for trading',
  },
  {
    by: 'ADMINREJECT',
    // Both are bit masks: a client with 5 may trade in segment 4, as 5 & 4 is 4, but not in
    // segment 2, as 5 & 2 is 0.
    finds: ({ order, client }) =>
      !(client.segments & order.instrument.nMarketSegmentId) &&
      'You are not allowed to trade in this segment',
  },
  {
    by: 'ADMINREJECT',
    finds: ({ order, client }) =>
      !offersProduct(client, order) && `The product ${order.product} is not allowed in this segment`,
  },
  {
    by: 'OMSREJECT',
    finds: ({ order }) =>
      hasExits(order.product) && !order.family && 'A cover or bracket order needs a stop-loss leg',
  },
  {
    by: 'OMSREJECT',
    // Where orders count lots, only fractions fail. Elsewhere, with a lot of 75, 150 passes and
    // 100 leaves a remainder of 25.
    finds: ({ order: { quantity, instrument } }) =>
      quantity % (isCountedInLots(instrument) ? 1 : instrument.nRegularLot) !== 0 &&
      `Quantity is not a multiple of the lot size ${instrument.nRegularLot}`,
  },
  {
    by: 'OMSREJECT',
    // The limit is in units, so lots are multiplied out first: 3 lots of 100 count as 300. A limit
    // of 0 means there is none.
    finds: ({ order: { quantity, instrument } }) =>
      instrument.nMaxSingleTransactionQty > 0 &&
      quantity * (isCountedInLots(instrument) ? instrument.nRegularLot : 1) >
        instrument.nMaxSingleTransactionQty &&
      `Quantity is above the freeze quantity ${instrument.nMaxSingleTransactionQty}`,
  },
  {
    by: 'OMSREJECT',
    // Zero is on every tick, so the price of a market order and a missing trigger pass.
    finds: ({ order }) =>
      [isMarket(order) ? 0 : order.price, order.trigger].some((price) => offTick(order.instrument, price)) &&
      `Price is not a multiple of the tick size ${tickOf(order.instrument)}`,
  },
  {
    by: 'OMSREJECT',
    // A BUY triggered at 105 with a limit of 104 is refused; equal prices are accepted. For a SELL
    // it is the other way round.
    finds: ({ order }) =>
      order.type === 'SL' &&
      (order.side === 'BUY' ? order.trigger > order.price : order.trigger < order.price) &&
      'Trigger price is on the wrong side of the price',
  },
  {
    by: 'OMSREJECT',
    // Without a price the last one stands in for the entry. A BUY at 100 needs its stop below 100;
    // exactly 100 is refused, since it would not be a loss.
    finds: ({ order: { family, side, price, instrument } }) => {
      if (!family) return false
      const entry = price || prices.quote(instrument).last
      const loses = side === 'BUY' ? family.stopTrigger < entry : family.stopTrigger > entry
      return !loses && 'The stop-loss trigger is on the wrong side of the price'
    },
  },
  {
    by: 'ADMINREJECT',
    finds: ({ order }) =>
      isShare(order.instrument) &&
      ['BE', 'BZ', 'T', 'Z'].includes(order.instrument.sSeries) &&
      !isDelivery(order.instrument, order.product) &&
      'Trade-to-trade scrips can only be bought and sold for delivery',
  },
  {
    by: 'ADMINREJECT',
    // Only the untraded part is compared, as the traded part is already in the position. With 100
    // held, an open sale of 60 can be raised to 100 because its own 60 are not counted as on
    // offer; otherwise just 40 would be free.
    finds: ({ order, ledger }) => {
      if (order.side === 'BUY' || !isDelivery(order.instrument, order.product)) return false
      const { free } = coverOf(ledger, order.instrument)
      return openQuantity(order) > free && `Only ${free} can be sold for delivery`
    },
  },
  {
    by: 'ADMINREJECT',
    // Shares bought today need no leave, so they are taken off before anything is found missing.
    finds: ({ order, ledger, client }) => {
      if (order.side === 'BUY' || !needsAuthorisation(client, order.instrument, order.product)) return false
      const missing = uncovered(ledger, order.instrument, openQuantity(order))
      return missing > 0 && `Please authorise the depository to release ${missing} more`
    },
  },
  {
    by: 'ADMINREJECT',
    finds: ({ order, ledger }) => {
      const margin = marginOfOrder(ledger, order)
      const short = margin - fundsOf(ledger).available
      // An order that only closes a position needs none, also when the client owes margin.
      return margin > 0 && short > 0 && `Insufficient funds: short by Rs. ${short.toFixed(2)}`
    },
  },
  {
    by: 'REJECTED',
    // An after-market order may be handed in during a halt, since it does not go to the exchange
    // yet.
    finds: ({ order }) =>
      !order.afterMarket && prices.isHalted(order.instrument.nSegmentId) && 'The market is halted',
  },
  {
    by: 'REJECTED',
    // Here 0 marks a price that does not count, such as that of a market order. The ends of the
    // range are themselves allowed.
    finds: ({ order }) => {
      const { lowest, highest } = prices.quote(order.instrument)
      const outside = [isMarket(order) ? 0 : order.price, isStop(order) ? order.trigger : 0].some(
        (price) => price !== 0 && (price < lowest || price > highest),
      )
      const text = (price: number) => priceText(order.instrument, price)
      return outside && `Price is outside of today's range ${text(lowest)} to ${text(highest)}`
    },
  },
]

/** Why this order, new or changed, is not taken; nothing when it may go on. */
export function objection({ order, client }: { order: Order; client: Client }): Refused | undefined {
  // The legs that close a cover or bracket order were covered when it was taken.
  if (order.leg !== 'Main Leg') return undefined
  // Leaves out by id, not by identity, because an amended copy is another object than the one in
  // the ledger. The filtered lists are new, but the orders in them are the client's own, so a
  // check must not change them.
  const others = <T extends { id: string }>(list: T[]) => list.filter(({ id }) => id !== order.id)
  const ledger = {
    ...client.ledger,
    orders: others(client.ledger.orders),
    multileg: others(client.ledger.multileg),
  }
  for (const { by, finds } of checks) {
    const reason = finds({ order, ledger, client })
    if (reason) return { status: by, reason }
  }
  return undefined
}
