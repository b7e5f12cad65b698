/*
 * Turns the untyped fields of trading requests into checked values, and wraps trading routes so
 * that guests are turned away before the answer runs. The small readers, such as sideOf and
 * quantityOf, throw a Refusal with status 400 on a value they do not take. draftOf puts them
 * together into one order, so a caller that gets a Draft back need not repeat their checks.
 */
import * as products from '@/core/constants/products'
import type { Client } from '../../accounts/client'
import type { Draft } from '../../exchange/book'
import { isShare } from '../../exchange/contract-value'
import type { OrderType, Side } from '../../exchange/order'
import { Refusal, type Call, type Route } from '../../http/router'
import type { Instrument } from '../../market/instrument'
import { instruments } from '../../market/instruments'
import { segmentByApi } from '../../market/segments'
import { fieldsOf, numberOf, secured, textOf } from '../gateway'
import { TRANSACTIONAL } from '../services'

/** A call of the trading service: for clients with an account, not for guests. */
export const trading = (
  method: Route['method'],
  path: string,
  answer: (call: Call, client: Client) => unknown,
): Route =>
  secured(method, `${TRANSACTIONAL}${path}`, (call, client) => {
    if (client.guest) throw new Refusal(403, 'Register or Login to access this feature.')
    return answer(call, client)
  })

export type Fields = Record<string, unknown>

/** Orders say from which device they come. */
export function withDevice(body: unknown): Fields {
  // The whole record is returned, not just the device, so that callers can check and unpack the
  // body in one step.
  const fields = fieldsOf(body)
  if (!textOf(fieldsOf(fields.deviceinfo).UDID)) throw new Refusal(400, 'deviceinfo is missing')
  return fields
}

export function instrumentOf(scripInfo: unknown): Instrument {
  const { exchange, scrip_token } = fieldsOf(scripInfo)
  return instrumentAt(textOf(exchange), textOf(scrip_token))
}

export function instrumentAt(exchange: string, token: string): Instrument {
  const segment = segmentByApi.get(exchange)
  // An unknown exchange leaves the segment undefined and skips the search, so it ends in the same
  // refusal as an unknown token.
  const instrument = segment && instruments.find(segment.id, token)
  if (!instrument) throw new Refusal(400, `There is no scrip ${token} on ${exchange}`)
  return instrument
}

function oneOf<T extends string>(value: unknown, allowed: readonly T[], what: string): T {
  // The comparison is strict: 'buy' is refused where 'BUY' is allowed. Returning the entry of the
  // list gives the caller the narrow type without a cast.
  const found = allowed.find((one) => one === value)
  if (!found) throw new Refusal(400, `${what} is not valid`)
  return found
}

export const sideOf = (value: unknown): Side => oneOf(value, ['BUY', 'SELL'], 'transaction_type')
const typeOf = (value: unknown): OrderType => oneOf(value, ['RL', 'RL-MKT', 'SL', 'SL-MKT'], 'order_type')
const validities = ['DAY', 'IOC', 'FOK', 'GTD', 'GTC', 'EOS', 'EOSESS', 'EOTODY', 'EOSTLM', 'GTT'] as const

export function quantityOf(value: unknown): number {
  const quantity = numberOf(value)
  // Number.isInteger also turns away NaN and Infinity, which a plain comparison with 1 would not
  // both catch.
  if (!Number.isInteger(quantity) || quantity < 1) throw new Refusal(400, 'quantity is not valid')
  return quantity
}

export function priceOf(value: unknown): number {
  // Zero passes here because market orders have no price; draftOf refuses it where a price is
  // needed.
  const price = numberOf(value)
  if (price < 0) throw new Refusal(400, 'price is not valid')
  return price
}

/** Every product with its other names, and with the codes by which margin requests and tagged texts know it. */
const productNames = {
  DELIVERY: [
    'CARRYFORWARD',
    products.C_S_PRODUCTTYPE_OFS_TXT,
    products.C_S_PRODUCTTYPE_DELIVERY_VALUE,
    products.C_S_PRODUCTTYPE_AMO_DELIVERY_VALUE,
  ],
  INTRADAY: ['MARGIN', products.C_S_PRODUCTTYPE_MARGIN_VALUE, products.C_S_PRODUCTTYPE_AMO_MARGIN_VALUE],
  MTF: [products.C_S_PRODUCTTYPE_MTF_VALUE],
  BTST: ['PTST', products.C_S_PRODUCTTYPE_PTST_VALUE],
  COVER: [products.C_S_PRODUCTTYPE_MP_VALUE],
  BRACKET: [products.C_S_PRODUCTTYPE_BRACKET_VALUE],
}

/** Shares and contracts have different names for the same two products; an account has one position for both. */
export function productOf(value: unknown, instrument: Instrument): string {
  const name = textOf(value).toUpperCase()
  // Flattening an entry puts the product's own name beside its other names, so 'margin', once in
  // capitals, finds INTRADAY, and so does 'INTRADAY' itself.
  const [product] = Object.entries(productNames).find((names) => names.flat().includes(name)) ?? []
  if (!product) throw new Refusal(400, 'product_type is not valid')
  // On a share 'CARRYFORWARD' becomes DELIVERY, and on a contract 'DELIVERY' becomes CARRYFORWARD,
  // so either word leads to the same position.
  return product === 'DELIVERY' && !isShare(instrument) ? 'CARRYFORWARD' : product
}

/** The regular order of the ticket, of a cart and of a square-off. */
export function draftOf(value: unknown): Draft {
  const order = fieldsOf(value)
  const instrument = instrumentOf(order.scrip_info)
  const type = typeOf(order.order_type)
  // A spread costs a difference, which may be below zero.
  const price = instrument.nSpread ? numberOf(order.price) : priceOf(order.price)
  // For a spread, zero is a real price, namely no difference between its two sides, so it cannot
  // be taken as a missing one.
  if ((type === 'RL' || type === 'SL') && !price && !instrument.nSpread)
    throw new Refusal(400, 'price is missing')
  if (type.startsWith('SL') && !priceOf(order.trigger_price))
    throw new Refusal(400, 'trigger_price is missing')
  // A price sent with a market order and a trigger sent with an order that is not a stop are set
  // to 0, so leftovers of the ticket never reach the draft. An empty validity counts as DAY.
  return {
    instrument,
    type,
    side: sideOf(order.transaction_type),
    product: productOf(order.product_type, instrument),
    quantity: quantityOf(order.quantity),
    price: type.endsWith('MKT') ? 0 : price,
    trigger: type.startsWith('SL') ? priceOf(order.trigger_price) : 0,
    disclosed: numberOf(order.disclosed_quantity),
    validity: oneOf(textOf(order.validity) || 'DAY', validities, 'validity'),
    afterMarket: order.is_amo === true,
    identifier: textOf(order.order_identifier),
  }
}
