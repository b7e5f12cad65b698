import {
  amount,
  count,
  flag,
  id,
  maybe,
  oneOf,
  record,
  rows,
  text,
  token,
  typed,
  type Kind,
  type Read,
} from '@/core/kinds'
import type { Numeric } from '@/market/figures/numbers'
import { product } from './order-kinds'
import type { OrderRequest } from './orders'

/** Also in small letters. */
const side: Kind<'BUY' | 'SELL' | undefined> = (value) => oneOf('BUY', 'SELL')(text(value).toUpperCase())
const orderType = oneOf('RL', 'RL-MKT', 'SL', 'SL-MKT')

export const cartScrip = record({
  symbol: text,
  _Series: typed,
  _InstrumentName: text,
  _ExchangeName: text,
  _ExpiryDate: text,
  _OptionType: text,
  _StrikePrice: text,
  MarketLot: count,
  PriceTick: count,
  DecimalLocator: amount,
  SecurityDesc: text,
  ISIN: text,
  TransactionType: side,
  OrderType: orderType,
  Quantity: count,
  /** Of a market order: the last price that the cart has seen, or 0. */
  Price: amount,
  TriggerPrice: amount,
  ProductType: product,
  /** The caution about the scrip, if there is one. */
  sSurvMeasureDescription: text,
  is_amo: flag,
  /** Without one, or with 0, the whole order is disclosed. */
  disclosed_quantity: maybe(count),
  validity: text,
  /** Of a good-till-date order. */
  validity_days: count,
  scripDet: record({ token, _MktSegId: id, _MapMktSegId: id }),
  /** A contract that names neither is kept. */
  maturityDate: maybe(amount),
  expiryInMilliSec: maybe(amount),
})
export type OrderCartScrip = Read<typeof cartScrip>

const orderRequest = record({
  scrip_info: record({ scrip_token: token }),
  transaction_type: side,
  product_type: product,
  order_type: orderType,
  quantity: count,
  price: amount,
  trigger_price: amount,
  disclosed_quantity: maybe(count),
  validity: text,
  validity_days: count,
  is_amo: flag,
})
export type StoredRequest = Read<typeof orderRequest>

/** An empty record stands for none. */
const storedRequest: Kind<StoredRequest | undefined> = (value) =>
  value && typeof value === 'object' && Object.keys(value).length ? orderRequest(value) : undefined

export const cartOrder = record({
  scripDetail: cartScrip,
  /** The order's own fields, in carts that another channel wrote. They count more than those of `scripDetail`. */
  requestBody: storedRequest,
})
export type CartOrder = Read<typeof cartOrder>

export const orderCart = record({
  ordercartId: token,
  /** In capitals. */
  ordercartName: typed,
  orders: rows(cartOrder),
  version: text,
  createdBy: text,
  modifiedBy: text,
  executedNoTime: count,
  /** ISO 8601 */
  modifiedAt: text,
})
export type OrderCart = Read<typeof orderCart>

/** One cart, for which the gateway sends an empty record when there is no such cart. */
export const cartIfAny: Kind<OrderCart | undefined> = (value) =>
  value && typeof value === 'object' && Object.keys(value).length ? orderCart(value) : undefined

export const createdCart = record({ ordercartId: token })

/** To be saved: the orders are JSON text, and a new cart has no id yet. */
export type OrderCartToSave = {
  ordercartId?: Numeric
  ordercartName: string
  orders: string
  version: string
  createdBy: string
  modifiedBy: string
  executedNoTime: number
}

export type CartPlacement = { ordercartId: Numeric; ordercartName: string; orders: OrderRequest[] }
