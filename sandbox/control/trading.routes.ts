/*
 * Lets a test act as the broker: place and trade orders, play scenarios, publish recommendations
 * and decide what becomes of an open order. Request fields are first turned into a client, an
 * instrument and a draft, which then go to the exchange's own functions. Routes made with
 * `onOrder` look up one open order before they act, and handle spreads apart from regular orders.
 * The `account` route reads the ledger that all of this changes.
 */
import type { Client } from '../accounts/client'
import { contract, share } from '../accounts/practice-clients'
import { bookTrade, scenarios } from '../accounts/scenarios'
import { clock } from '../clock'
import { addRecommendation, recommend } from '../corporate/recommendations'
import { cancel, fill, place, refuse, type Draft } from '../exchange/book'
import { isShare } from '../exchange/contract-value'
import { reportOrder } from '../exchange/events'
import { fundsOf, gainOf } from '../exchange/funds'
import { netQuantity, totalOf } from '../exchange/ledger'
import { cancelMultileg, fillMultileg, refuseMultileg, type MultilegOrder } from '../exchange/multileg'
import { nextNumber } from '../exchange/numbers'
import { isOpen, openQuantity, type Order, type Trade } from '../exchange/order'
import { numberOf, textOf } from '../gateway/gateway'
import { multilegRow, orderRow, scripOf, sipRow, standingRow } from '../gateway/transactional/order-rows'
import { instrumentAt, productOf, quantityOf, sideOf } from '../gateway/transactional/requests'
import { Refusal, type Route } from '../http/router'
import { instruments } from '../market/instruments'
import { prices } from '../market/prices'
import { segmentByApi } from '../market/segments'
import { between, clientOf, get, post, type Fields } from './requests'

/** The open order of that number, or the client's latest open one; it may be a spread. */
function orderOf({ ledger }: Client, fields: Fields): Order | MultilegOrder {
  // Only open orders and pending spreads are candidates, so the number of a finished order is
  // refused like an unknown one. Without a number the highest id wins, compared as text across
  // both kinds.
  const id = textOf(fields.orderId)
  const order = [
    ...ledger.orders.filter(isOpen),
    ...ledger.multileg.filter(({ status }) => status === 'PENDING'),
  ]
    .sort((a, b) => a.id.localeCompare(b.id))
    .findLast((one) => !id || one.id === id)
  if (!order) throw new Refusal(400, 'There is no such open order')
  return order
}

/**
 * Makes a route whose action receives an order that is still open. The actions tell a spread from
 * a regular order by its `legs`.
 */
const onOrder = (path: string, act: (client: Client, order: Order | MultilegOrder, fields: Fields) => void) =>
  post(path, (fields) => {
    const client = clientOf(fields)
    const order = orderOf(client, fields)
    act(client, order, fields)
    return { orderId: order.id }
  })

/** By token, or by symbol: the share, or the nearest future or option. */
function instrumentOf({ exchange, token, symbol, option }: Fields) {
  const segment = segmentByApi.get(textOf(exchange) || 'NSE_EQ')
  // A token wins over a symbol when both are given.
  if (segment && token !== undefined) return instrumentAt(segment.api, textOf(token))
  // An unknown exchange gets here even with a token, and is refused by the next check because it
  // has no segment.
  const listed = instruments.bySymbol(textOf(symbol)).find(({ nSegmentId }) => nSegmentId === segment?.id)
  if (!segment || !listed) throw new Refusal(400, 'exchange and symbol name no scrip')
  return isShare(listed)
    ? share(listed.sSymbol, segment)
    : contract(listed.sSymbol, segment, option === 'CE' || option === 'PE' ? option : '')
}

function draftOf(fields: Fields): Draft {
  const instrument = instrumentOf(fields)
  // The price also decides the type: 0 gives `RL-MKT`, anything above it `RL`.
  const price = between('price', fields.price, 0, 1e9)
  return {
    instrument,
    side: sideOf(fields.side ?? 'BUY'),
    product: productOf(fields.product ?? 'DELIVERY', instrument),
    quantity: quantityOf(fields.quantity),
    type: price ? 'RL' : 'RL-MKT',
    price,
  }
}

function averageOf(order: Order, trades: readonly Trade[]) {
  // Trades belong to an order by identity, not by an equal id, so this needs the ledger's own
  // objects and no copies.
  const own = trades.filter((trade) => trade.order === order)
  // Weighted by quantity: 10 at 100 and 30 at 104 give 4120 / 40 = 103. An order without trades
  // divides 0 by 1 and yields 0 instead of NaN.
  return own.reduce((sum, { quantity, price }) => sum + quantity * price, 0) / (order.traded || 1)
}

/** The broker's own view of an account, to compare a screen with. */
const accountOf = ({ ledger, carts }: Client) => ({
  orders: ledger.orders.map((order) => ({ ...orderRow(order), average: averageOf(order, ledger.trades) })),
  standing: ledger.standing.map(standingRow),
  multileg: ledger.multileg.map(multilegRow),
  sips: ledger.sips.map(sipRow),
  positions: ledger.positions.map((position) => ({
    ...scripOf(position.instrument),
    product: position.product,
    quantity: netQuantity(position),
    average: totalOf(position, netQuantity(position) < 0 ? 'SELL' : 'BUY', position.carriedAt).average,
    ...gainOf(position),
  })),
  holdings: ledger.holdings.map(({ instrument, quantity, averagePrice }) => ({
    ...scripOf(instrument),
    quantity,
    average: averagePrice,
  })),
  funds: { ...fundsOf(ledger), aside: ledger.aside },
  movements: ledger.movements,
  authorisations: ledger.authorisations,
  carts,
})

/**
 * Derived from the function, so a changed field shows up as a type error in the tests that read
 * it.
 */
export type Account = ReturnType<typeof accountOf>

/**
 * A side that is not listed here, such as one in small letters, counts as '1' in `advise`.
 */
const sides: Record<string, string> = { BUY: '1', SELL: '2', NONE: '0' }

/** A new recommendation, of which apps hear when they ask for the list the next time. */
function advise(fields: Fields) {
  const instrument = instrumentOf(fields)
  // Keeps a missing target or stop undefined, which is different from a given 0. Only the main
  // price falls back to 0.
  const price = (name: string) =>
    fields[name] === undefined ? undefined : between(name, fields[name], 0, 1e9)
  // A count, not a list: 3 makes three equal follow-ups, and more than 20 are refused.
  const followUps = between('followUps', fields.followUps, 0, 20)
  const advice = recommend({
    id: `A${nextNumber('recommendation')}`,
    scrip: instrument,
    side: sides[textOf(fields.side) || 'BUY'] ?? '1',
    at: clock.now(),
    price: price('price') ?? 0,
    target: price('target'),
    stop: price('stop'),
    tag: textOf(fields.tag) || undefined,
    days: fields.days === undefined ? undefined : between('days', fields.days, -30, 365),
    url: textOf(fields.url),
    followUps: Array.from({ length: followUps }, () => ({ words: 'Add', at: clock.now() })),
  })
  addRecommendation(advice)
  return { sRecoId: advice.id }
}

export const routes: Route[] = [
  post('recommend', advise),
  get('account', (query) => accountOf(clientOf(query))),
  post('scrip', instrumentOf),
  post('order', (fields) => orderRow(place(clientOf(fields), draftOf(fields)))),
  post('trade', (fields) => bookTrade(clientOf(fields), draftOf(fields))),
  post('scenario', (fields) => {
    const client = clientOf(fields)
    const name = textOf(fields.name)
    // `hasOwn` keeps out names that every object inherits, such as `toString`, which a plain
    // lookup would find.
    if (!Object.hasOwn(scenarios, name)) throw new Refusal(400, 'name names no scenario')
    scenarios[name]?.(client, between('count', fields.count ?? 50, 1, 2000))
  }),

  onOrder('fill', (client, order, fields) => {
    // No quantity, or 0, means no limit. With 30 still open, a quantity of 10 fills 10, while 50
    // or none fills 30.
    const most = between('quantity', fields.quantity, 0, 1e9) || Infinity
    // A spread takes the limit as it is, possibly Infinity, and ignores any price sent.
    if ('legs' in order) return fillMultileg(client, order, most)
    // The first price that is not 0 counts: the one sent, the order's own, then the last market
    // price. Orders of type `RL-MKT` have no price of their own and thus need the last step.
    const price = numberOf(fields.price) || order.price || prices.last(order.instrument)
    fill(client, order, Math.min(most, openQuantity(order)), price)
  }),
  onOrder('refuse', (client, order, fields) => {
    const reason = textOf(fields.reason) || 'Refused by the exchange'
    if ('legs' in order) refuseMultileg(client, order, reason)
    else refuse(client, order, reason)
  }),
  onOrder('cancel', (client, order, fields) => {
    // The reason reaches regular orders only; for a spread it is dropped.
    if ('legs' in order) cancelMultileg(client, order)
    else cancel(client, order, textOf(fields.reason))
  }),
  onOrder('stick', (client, order, fields) => {
    if ('legs' in order) throw new Refusal(400, 'A spread cannot be stuck')
    // An empty status makes the order unstuck again. The report follows the change, so that it is
    // made from the new value.
    order.stuckAs = textOf(fields.status) || undefined
    reportOrder(client, order)
  }),
]
