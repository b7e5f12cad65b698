/*
 * Takes, changes, cancels and lists orders of two or three legs, and helps the app find contracts
 * to pair. legsOf turns the legs of a request into drafts before the exchange's multileg functions
 * place or modify an order. Orders are looked up in the client's ledger, and only those still
 * PENDING may be changed or cancelled. For a spread, the listed contract that joins its two legs
 * is looked up and handed on as well.
 */
import type { Client } from '../../accounts/client'
import { DAY, momentOfDay, secondsSince1980 } from '../../clock'
import type { Draft } from '../../exchange/book'
import { cancelMultileg, modifyMultileg, placeMultileg, type MultilegOrder } from '../../exchange/multileg'
import { Refusal } from '../../http/router'
import type { Instrument } from '../../market/instrument'
import { instruments } from '../../market/instruments'
import { fieldsOf, listOf, numberOf, refusal, success, textOf } from '../gateway'
import { byMask } from '../reference/reference'
import { TENANT } from '../tenant'
import { multilegRow, page } from './order-rows'
import { instrumentOf, quantityOf, sideOf, trading, withDevice, type Fields } from './requests'

const isSpread = ({ kind }: MultilegOrder) => kind === 'SPREAD'
const isWaiting = ({ status }: MultilegOrder) => status === 'PENDING'

/** The contract that is listed for these two months. */
const spreadOf = ([near, far]: readonly Draft[]): Instrument | undefined =>
  near &&
  far &&
  instruments.bySymbol(near.instrument.sSymbol).find((one) => {
    // Legs are compared by identity and in order, so the near leg has to come first; swapped legs
    // find no spread.
    const [first, second] = instruments.legs(one)
    return first === near.instrument && second === far.instrument
  })

/** The same contract of the next month; for the last month that of the one before. */
function secondLeg(body: Fields): Instrument | undefined {
  const { mktSegid, symbol, instrument, strikeprice, optiontype, expiryDate } = body
  const [year = '', month = '', day = ''] = textOf(expiryDate).split('-')
  // expiryDate comes with the year first, while momentOfDay is given the day first.
  const first = secondsSince1980(momentOfDay(`${day}-${month}-${year}`) ?? 0)
  // Expiries count in seconds, and DAY / 1000 is one day in them. Leaving out what expires within
  // a day of the given date drops the asked contract itself, even when its time of day differs.
  const others = instruments
    .bySymbol(textOf(symbol))
    .filter(
      (row) =>
        row.nMarketSegmentId === numberOf(mktSegid) &&
        row.sInstrumentName === instrument &&
        row.sOptionType === textOf(optiontype) &&
        (!row.sOptionType || row.nStrikePrice === numberOf(strikeprice)) &&
        !row.nSpread &&
        Math.abs(row.nExpiryDate - first) > DAY / 1000,
    )
    .sort((a, b) => a.nExpiryDate - b.nExpiryDate)
  // With expiries in months 1, 2 and 3, asking for 1 gives 2, and asking for 3 also gives 2, the
  // last one left after the filter. A contract without another month gives undefined.
  return others.find(({ nExpiryDate }) => nExpiryDate > first) ?? others.at(-1)
}

/** The limit of a spread is the difference of its prices; it stands in the order or in its first leg. */
function legsOf(body: Fields): Draft[] {
  // A leg's own price wins, and only the first leg falls back on the price of the order. With 5 in
  // the order and none in the legs, the first becomes RL at 5 and the second RL-MKT at 0.
  const legs = listOf(body.leg_details).map((value, i): Draft => {
    const leg = fieldsOf(value)
    const price = numberOf(leg.price ?? (i === 0 ? body.price : 0))
    return {
      instrument: instrumentOf(leg.scrip_info),
      side: sideOf(leg.transaction_type),
      quantity: quantityOf(leg.quantity),
      price,
      type: price ? 'RL' : 'RL-MKT',
      product: 'CARRYFORWARD',
    }
  })
  if (legs.length < 2 || legs.length > 3) throw new Refusal(400, 'leg_details needs two or three legs')
  return legs
}

function enter(client: Client, value: unknown) {
  const body = withDevice(value)
  const legs = legsOf(body)
  const kind = textOf(body.type).toUpperCase()
  // Unless it is SPREAD, the type has to name the number of legs, 2L or 3L.
  if (kind !== 'SPREAD' && kind !== `${legs.length}L`) throw new Refusal(400, 'type does not fit the legs')
  const order = placeMultileg(client, {
    kind: kind as MultilegOrder['kind'],
    legs,
    spread: kind === 'SPREAD' ? spreadOf(legs) : undefined,
    validity: textOf(body.validity) || 'IOC',
  })
  const data = { orderId: order.id, clientOrderNumber: order.id.slice(-5) }
  // An order that comes back with a reason still has an id, so the refusal carries it along.
  return order.reason ? refusal(order.reason, { data }) : success(data)
}

function change(client: Client, order: MultilegOrder, value: unknown) {
  const body = withDevice(value)
  if (!isWaiting(order)) return refusal('The order is not open any more')
  if (body.status === 'CANCEL') cancelMultileg(client, order)
  // The status is asked again because the cancel above may have closed the order. In that case
  // neither legsOf nor modifyMultileg runs, so a cancel needs no leg_details.
  const objection = isWaiting(order) && modifyMultileg(client, order, legsOf(body))
  return objection ? refusal(objection) : success({ orderId: order.id })
}

export const routes = [
  trading('GET', 'v1/multilegOrders', ({ query }, { ledger }) => {
    // Any orderType but 'spread', even a missing one, lists the orders that are not spreads.
    const asked = ledger.multileg.filter((order) => isSpread(order) === (query.orderType === 'spread'))
    const { rows, metadata } = page(query, asked, isWaiting)
    return success(rows.map(multilegRow), { metadata })
  }),
  trading('POST', `${TENANT}/v1/getScripForSecondLeg`, ({ body }) => ({
    status: 'SUCCESS',
    data: secondLeg(fieldsOf(body)),
  })),
  /** The two futures of a calendar spread, the near one first. */
  trading('POST', `${TENANT}/v1/getScripFromSpreadSymbol`, ({ body }) => {
    const { mktSegid, token } = fieldsOf(body)
    const spread = byMask(mktSegid, token)
    // A token that is not found gives an empty list rather than an error.
    return { status: 'SUCCESS', data: spread ? instruments.legs(spread) : [] }
  }),
  trading('POST', 'v1/orders/multileg', ({ body }, client) => enter(client, body)),
  trading('PUT', 'v1/orders/multileg/:id/:time', ({ params, body }, client) => {
    const order = client.ledger.multileg.find(({ id }) => id === params.id)
    if (!order) throw new Refusal(404, `There is no order ${params.id}`)
    return change(client, order, body)
  }),
  trading('POST', 'v1/cancelAllMultilegorders', ({ body }, client) => {
    const { orders, flag, status } = withDevice(body)
    const named = new Set(listOf(orders).map((one) => textOf(fieldsOf(one).gateway_order_no)))
    // A flag other than 0 picks orders by their numbers; otherwise status picks the kind, and the
    // waiting orders of that kind are all taken. Named orders that are closed or unknown are
    // passed over, and the call is refused only when none is left.
    const chosen = client.ledger.multileg.filter(
      (order) =>
        isWaiting(order) &&
        (numberOf(flag) ? named.has(order.id) : isSpread(order) === (status === 'spread')),
    )
    if (!chosen.length) return refusal('None of the orders is open any more')
    for (const order of chosen) cancelMultileg(client, order)
    return success(chosen.map(({ id }) => ({ orderId: id })))
  }),
]
