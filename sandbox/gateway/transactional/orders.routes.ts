/*
 * Places, changes, cancels and lists orders of every kind the ledger knows here: regular, bulk,
 * cover, bracket and good-till-date. A body is first read into a draft, with exits for a family,
 * then handed to the exchange functions, and their result becomes the reply. What cannot be read
 * or found throws a `Refusal`, while an order that is closed, or a change that meets an objection,
 * returns a refusal. Some facts are kept twice, on an order and on its family or standing order,
 * so a change goes to the orders first and is copied over only when they accept it.
 */
import type { Client } from '../../accounts/client'
import { cancel, modify, place, type Draft } from '../../exchange/book'
import { exitFamily, isAlive, placeWithExits, type Exits } from '../../exchange/families'
import { isOpen, type Order } from '../../exchange/order'
import {
  ageOf,
  endToday,
  keepSending,
  placeStanding,
  stateOf,
  tradedOf,
  withdraw,
} from '../../exchange/standing-orders'
import { Refusal, type Call, type Route } from '../../http/router'
import { fieldsOf, listOf, numberOf, refusal, success, textOf } from '../gateway'
import { isWorking, orderRow, page, standingHistory, standingRow, tradeRow } from './order-rows'
import {
  draftOf,
  instrumentOf,
  priceOf,
  quantityOf,
  sideOf,
  trading,
  withDevice,
  type Fields,
} from './requests'

/** The exchange's own refusals are heard later; those of the broker at once. */
const answerTo = (order: Order) =>
  order.status === 'OMSREJECT' || order.status === 'ADMINREJECT'
    ? refusal(order.reason, { data: placed(order) })
    : success(placed(order), { message: 'Order submitted' })

/**
 * Cuts the same five last characters as `client_order_no` in the rows, so that a client can match
 * this reply with the row.
 */
const placed = ({ id }: Order) => ({ orderId: id, clientOrderNumber: id.slice(-5) })

/**
 * The common way in for single and bulk orders, which decides between an order for today and one
 * that is sent again on later days.
 */
function enter(client: Client, body: unknown): Order {
  const draft = draftOf(body)
  const days = numberOf(fieldsOf(body).validity_days)
  // Holds whatever the validity is. The limit itself is still allowed: with 30 days granted, 30
  // passes and 31 is refused.
  if (days > client.gtdDays) throw new Refusal(400, `validity_days must not be above ${client.gtdDays}`)
  // A GTD draft with 0 days takes the plain way and is placed once.
  return draft.validity === 'GTD' && days > 0 ? placeStanding(client, draft, days) : place(client, draft)
}

/** One that cannot be read does not keep the others from being placed. */
export function placeAll(client: Client, value: unknown) {
  const orders = listOf(value)
  // An empty list refuses the whole request, unlike a bad entry in a list, which is answered in
  // its own place.
  if (!orders.length) throw new Refusal(400, 'There are no orders')
  // Orders are placed one after the other in the order given, and the answers keep the same
  // positions.
  return orders.map((order) => {
    try {
      return answerTo(enter(client, order))
    } catch (error) {
      // Only a `Refusal` becomes an answer in the list. Any other error ends the whole request.
      if (error instanceof Refusal) return refusal(error.message, { data: {} })
      throw error
    }
  })
}

/** A good-till-date order answers with the order that works for it today. */
function findOrder({ ledger }: Client, id: string): Order {
  // An order's own id is tried first, today's orders before those sent by standing ones. Only then
  // is the id taken for a standing order's, which leads to the latest order sent for it.
  const order =
    [...ledger.orders, ...ledger.standing.flatMap(({ sent }) => sent)].find((one) => one.id === id) ??
    ledger.standing.find((one) => one.id === id)?.sent.at(-1)
  // Also reached by the id of a standing order that has sent nothing yet.
  if (!order) throw new Refusal(404, `There is no order ${id}`)
  return order
}

/**
 * The id alone finds the order. The exchange in the path plays no part.
 */
const orderOf = ({ params }: Call, client: Client) => findOrder(client, params.id ?? '')

/**
 * An exit has one price and one trigger, so the first entry of `legs` is read and further ones are
 * ignored.
 */
const firstLeg = (value: unknown) => fieldsOf(listOf(fieldsOf(value).legs)[0])

/** The stop-loss, and for a bracket order the target, of an order ticket. */
function exitsOf(body: Fields): Exits {
  const stop = firstLeg(body.stoploss_leg)
  // A trail inside the stop-loss leg goes before one at the top of the body.
  const trail = fieldsOf(fieldsOf(body.stoploss_leg).trail ?? body.trail)
  const exits = {
    stopTrigger: priceOf(stop.trigger_price),
    stopPrice: priceOf(stop.price),
    profitPrice: priceOf(firstLeg(body.profit_leg).price),
    step: priceOf(trail.stoploss_jump_price),
    everyMove: priceOf(trail.ltp_jump_price),
  }
  // The trigger is the one price that both products need. The target is checked in `placeFamily`,
  // since a cover order has none.
  if (!exits.stopTrigger) throw new Refusal(400, 'The stop-loss leg has no trigger_price')
  // Without a move of its own the trail uses the jump for both: a jump of 2 alone gives `step` 2
  // and `everyMove` 2.
  return { ...exits, everyMove: exits.everyMove || exits.step }
}

function placeFamily(client: Client, value: unknown, product: 'COVER' | 'BRACKET') {
  const body = withDevice(value)
  const main = fieldsOf(body.main_leg)
  // A price of 0 makes this a market order, RL-MKT, and any other a limit order, RL.
  const price = priceOf(main.price)
  const draft: Draft = {
    instrument: instrumentOf(body.scrip_info),
    side: sideOf(body.transaction_type),
    product,
    quantity: quantityOf(main.quantity),
    price,
    type: price ? 'RL' : 'RL-MKT',
    identifier: textOf(body.order_identifier),
  }
  const exits = exitsOf(body)
  // Has to come before the placing, so that a ticket without a target leaves no entry order
  // behind.
  if (product === 'BRACKET' && !exits.profitPrice) throw new Refusal(400, 'The profit leg has no price')
  return answerTo(placeWithExits(client, draft, exits))
}

/**
 * One body may change the entry, the stop and the target at once. Legs that are missing or closed
 * are passed over.
 */
function changeFamily(client: Client, order: Order, value: unknown) {
  const { family } = order
  if (!family) throw new Refusal(400, 'This is no cover or bracket order')
  if (!isAlive(family)) return refusal('The order is not open any more')
  const body = withDevice(value)
  // `exitsOf` insists on a stop trigger, so even a change meant for the entry alone must send the
  // stop-loss again.
  const { stopTrigger, stopPrice, profitPrice = 0, step = 0, everyMove = 0 } = exitsOf(body)
  // The position in the list tells the legs apart: entry, stop, target. A cover order has no
  // target, hence the tests for presence below.
  const [main, stop, profit] = family.orders
  const wanted = fieldsOf(body.main_leg)
  const price = priceOf(wanted.price)
  // All three calls are made before any answer is looked at. Undefined stands for a leg left
  // alone. The client sends the quantity that shall stay open, while `modify` takes the total:
  // with 30 traded, 50 makes an order for 80.
  const objections = [
    // A change that names an exit leg leaves the entry alone.
    main === order && isOpen(main) && wanted.quantity !== undefined
      ? modify(client, main, {
          quantity: main.traded + quantityOf(wanted.quantity),
          price,
          type: price ? 'RL' : 'RL-MKT',
        })
      : undefined,
    stop && isOpen(stop)
      ? modify(client, stop, { trigger: stopTrigger, price: stopPrice, type: stopPrice ? 'SL' : 'SL-MKT' })
      : undefined,
    profit && isOpen(profit) && profitPrice ? modify(client, profit, { price: profitPrice }) : undefined,
  ]
  // The first objection in the order entry, stop, target is the one reported.
  const objection = objections.find(Boolean)
  if (objection) return refusal(objection)
  // A change without a trail in its stop-loss leg keeps the present one together with its `from`.
  // A new trail starts again with `from` at 0.
  const namesTrail = fieldsOf(body.stoploss_leg).trail !== undefined
  const trail = namesTrail ? { step, everyMove, from: 0 } : family.trail
  // The family has its own copy of the exit prices, and `orderRow` shows that copy. Without this
  // line the rows would go on showing the old ones.
  Object.assign(family, { stopTrigger, stopPrice, profitPrice, trail })
  return success({ orderId: order.id })
}

/**
 * Cover and bracket orders share these handlers. They differ in path, in product, and in the name
 * of the price on exit, which is `ltp` for one and `price` for the other.
 */
const familyRoutes = (name: 'cover' | 'bracket', product: 'COVER' | 'BRACKET'): Route[] => [
  trading('POST', `v1/orders/${name}`, ({ body }, client) => placeFamily(client, body, product)),
  trading('PUT', `v1/orders/${name}/:exchange/:id`, (call, client) =>
    changeFamily(client, orderOf(call, client), call.body),
  ),
  trading('DELETE', `v1/orders/${name}/:exchange/:id`, (call, client) => {
    const order = orderOf(call, client)
    if (!order.family) throw new Refusal(400, 'This is no cover or bracket order')
    const price = call.query[name === 'cover' ? 'ltp' : 'price'] ?? ''
    // Checks the form only, as `exitFamily` is not given the price. "101.5" passes, while "101.",
    // "-5" and a missing price do not.
    if (!/^\d+(\.\d+)?$/.test(price)) throw new Refusal(400, 'The price is not valid')
    if (!isAlive(order.family)) return refusal('The order is not open any more')
    exitFamily(client, order.family)
    return success({ orderId: order.id })
  }),
]

/**
 * Cancels either the whole standing order or just the order working for it today. The `validity`
 * in the query decides which.
 */
function cancelRegular(call: Call, client: Client) {
  const id = call.params.id ?? ''
  const standing = client.ledger.standing.find((one) => one.id === id)
  // Both conditions count. The id of a standing order without GTD falls through to `findOrder`,
  // which leads to its latest order, and the standing order is not withdrawn here.
  if (call.query.validity === 'GTD' && standing) {
    if (stateOf(standing) !== 'PENDING') return refusal('The order is not open any more')
    withdraw(client, standing)
  } else {
    const order = findOrder(client, id)
    if (!isOpen(order)) return refusal('The order is not open any more')
    cancel(client, order)
  }
  // Answers with the id that was asked for, which may be the standing order's and not that of the
  // order cancelled.
  return success({ orderId: id })
}

export const routes = [
  trading('POST', 'v1/orders/regular', ({ body }, client) => {
    withDevice(body)
    return answerTo(enter(client, body))
  }),
  trading('POST', 'v1/orders/bulkOrders', ({ body }, client) => success(placeAll(client, body))),
  /** The quantity is what shall be open from now on. */
  trading('PUT', 'v1/orders/regular/:exchange/:id', (call, client) => {
    const order = orderOf(call, client)
    const body = withDevice(call.body)
    // `draftOf` wants a full order, so what a change leaves out is filled in from the order
    // itself. The body is spread last and wins, but instrument, side and product are not taken
    // from the result.
    const { type, price, trigger, disclosed, validity, quantity } = draftOf({
      scrip_info: { exchange: order.instrument.ExchangeSegment, scrip_token: order.instrument.nToken },
      transaction_type: order.side,
      product_type: order.product,
      ...body,
    })
    // The order counts its total, so what has already traded is added to the open quantity sent.
    const change = { type, price, trigger, disclosed, validity, quantity: order.traded + quantity }
    // Undefined for an order that no standing order has sent.
    const standing = client.ledger.standing.find(({ id }) => id === order.standing)
    // Counted before the change, which may fill it at once.
    const whole = (standing ? tradedOf(standing) : 0) + quantity
    // Comes before the standing order is touched, so that a refused change leaves it as it was. If
    // 40 have traded for the standing order so far and 60 shall be open, its new whole is 100.
    const objection = modify(client, order, change)
    if (objection) return refusal(objection)
    // Counted from today, as for a new order. Rows count them from their timestamp.
    const days = validity === 'GTD' ? Math.min(numberOf(body.validity_days), client.gtdDays) : 0
    // Too many days were cut to the limit here, not refused as for a new order. With 5 days from
    // today at an age of 2, the order says 7.
    if (days > 0) order.days = days + ageOf(order)
    // A standing order takes over the new terms. It gets new days if some were sent, and ends
    // today if the validity is no longer GTD. An ordinary order that is given days becomes a
    // standing one.
    if (standing) {
      Object.assign(standing.draft, { type, price, trigger, quantity: whole })
      if (days > 0) standing.daysLeft = days
      else if (validity !== 'GTD') endToday(standing, order)
    } else if (days > 0) keepSending(client, order, days)
    return success({ orderId: order.id })
  }),
  trading('DELETE', 'v1/orders/regular/:exchange/:id', cancelRegular),
  ...familyRoutes('cover', 'COVER'),
  ...familyRoutes('bracket', 'BRACKET'),

  /** `flag` 1 cancels those named, 0 all open ones but the exits that protect a position. */
  trading('POST', 'v1/cancelorders', ({ body }, client) => {
    const { orders, flag } = withDevice(body)
    const named = new Set(listOf(orders).map((one) => textOf(fieldsOf(one).order_id)))
    // The list is complete before the first cancel, so a cancel cannot change which orders are
    // picked.
    const all = client.ledger.orders.filter(
      (order) => isOpen(order) && (numberOf(flag) ? named.has(order.id) : order.leg === 'Main Leg'),
    )
    // Named orders that are closed are skipped without a word as long as one is still open. The
    // reply lists just those cancelled.
    if (!all.length) return refusal('None of the orders is open any more')
    all.forEach((order) => cancel(client, order))
    return success(all.map(({ id }) => ({ orderId: id })))
  }),

  trading('GET', 'v1/orders', ({ query }, { ledger }) => {
    // Narrowed before the paging, so the counts in the metadata cover the order asked for and not
    // the whole ledger.
    const asked = query.order_id ? ledger.orders.filter(({ id }) => id === query.order_id) : ledger.orders
    const { rows, metadata } = page(query, asked, isWorking)
    return success(rows.map(orderRow), { metadata })
  }),
  trading('GET', 'v1/orders/:id', (call, client) => success([orderRow(orderOf(call, client))])),
  trading('GET', 'v1/trades', ({ query }, { ledger }) => {
    // The single id and the comma-separated list are joined. Empty pieces are dropped, so "A,,B"
    // asks for two.
    const ids = [query.order_id, ...(query.order_ids ?? '').split(',')].filter(Boolean)
    // Trades of earlier days are searched only when orders are named. Without ids the list is
    // `ledger.trades` alone.
    const asked = ids.length
      ? [...ledger.earlierTrades, ...ledger.trades].filter(({ order }) => ids.includes(order.id))
      : ledger.trades
    // Trades are neither open nor completed. The test calls every one open, so a status of 2 from
    // the query would empty the list, and it is overwritten with -1.
    return success(page({ ...query, orderStatus: '-1' }, asked, () => true).rows.map(tradeRow))
  }),

  trading('GET', 'v1/gtdOrders', ({ query }, { ledger }) => {
    // Counts standing orders, not the orders sent for them: one is open as long as its state is
    // PENDING.
    const { rows, metadata } = page(query, ledger.standing, (one) => stateOf(one) === 'PENDING')
    return success(rows.map(standingRow), { metadata })
  }),
  trading('GET', 'v1/gtdOrdersHistory', ({ query }, { ledger }) =>
    success(ledger.standing.filter(({ id }) => id === query.gtdOrderId).flatMap(standingHistory)),
  ),
]
