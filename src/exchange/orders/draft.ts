import { CommonMethods } from '@/core/common'
import { clsConstants as c, type PriceTab, type Product, type SideText } from '@/core/constants'
import type { clsOrderEntryFormDetl, clsScripDetail } from '@/core/records'
import { indianToday } from '@/platform/indian-time'
import { priceTabOf, takesPrice, takesTrigger } from './order-types'
import { productWith } from './products'

/** One order as the user has filled it in. Checks, values and requests are all derived from it. */
export interface OrderDraft {
  scrip: clsScripDetail
  side: SideText
  /** The product's text, such as "DELIVERY"; "" while none is chosen. */
  product: Product | ''
  /** Decides the order type, and whether `price` and `trigger` count. */
  priceTab: PriceTab
  /**
   * As the segment counts orders: lots for currencies and most commodities, otherwise units. 0 for an empty box. In a
   * modification it is what shall stay open.
   */
  quantity: number
  /** The limit in rupees, as typed; "" when empty. */
  price: string
  trigger: string
  /** As typed: shares for a share, lots for a contract; "" when everything is disclosed. */
  disclosed: string
  validity: string
  /** Of a good-till-date order; null while none is chosen. */
  lastDay: Date | null
  isAmo: boolean
  /** The client has set that mark. Otherwise it is the market's, which may still change. */
  hasOwnAmo: boolean
  /** The market protection in per cent. Orders have no field for it, so it only moves the estimates. */
  protection: string
  /** Set once the legs have passed their checks. They make it a cover or bracket order, whatever `product` says. */
  exits: Exits | null
  /** The cart or recommendation that the order comes from, or "". */
  identifier: string
  /** Marks an order that squares off a position. */
  closesPosition: boolean
  /** The pending order that this draft modifies; null for a new order. */
  original: PendingOrder | null
}

/** The stop-loss leg, and for a bracket order the target. Prices are rupees as typed; "" when empty. */
export interface Exits {
  kind: 'cover' | 'bracket'
  stopTrigger: string
  /** Empty or 0 leaves at the market. */
  stopPrice: string
  target: string
  /** By how much the stop follows, and after which move of the last price. */
  stopJump: string
  ltpJump: string
}

/** What a modification needs to know of the order in the book. `pendingOrderOf` makes it from an entry record. */
export interface PendingOrder {
  /** The gateway's name of the segment, "NSE_EQ". */
  exchange: string
  orderId: string
  /** What is still open, and at which limit. */
  quantity: number
  price: number
  /** Undefined for an order type that has no tab. */
  priceTab: PriceTab | undefined
  validity: string
  tradedQuantity: number
  exchangeOrderNo: string
  clientOrderNo: string
  orderTime: number | string
  bracketOrderId: string
  legIndicator: number | string
  modifyBit: number | string
  /** The gateway has told whether and how its stop follows the price. */
  isTrailKnown: boolean
}

type Quoted = number | string | undefined

/** The scrip's live prices in rupees, as the feed has them. "", "-" and 0 mean that one is not known. */
export interface MarketPrices {
  last?: Quoted
  close?: Quoted
  bid?: Quoted
  offer?: Quoted
  /** The day's permitted range. */
  low?: Quoted
  high?: Quoted
}

/** An empty market order for the day, with `fields` filled in. */
export const newDraft = (scrip: clsScripDetail, fields: Partial<OrderDraft> = {}): OrderDraft => ({
  scrip,
  side: c.C_S_ORDER_BUY_TEXT,
  product: '',
  priceTab: c.C_S_ORDER_MARKET_TEXT,
  quantity: 0,
  price: '',
  trigger: '',
  disclosed: '',
  validity: c.C_S_VALUE_DAY,
  lastDay: null,
  isAmo: false,
  hasOwnAmo: false,
  protection: '',
  exits: null,
  identifier: '',
  closesPosition: false,
  original: null,
  ...fields,
})

/** The limit and the trigger that go out: 0 on a tab that has none, whatever is left in the field. */
export const limitOf = ({ priceTab, price }: OrderDraft) => (takesPrice(priceTab) && Number(price)) || 0
export const triggerOf = ({ priceTab, trigger }: OrderDraft) =>
  (takesTrigger(priceTab) && Number(trigger)) || 0

/** The days from today to the end of a good-till-date order, and 0 for any other. */
export function daysOf({ validity, lastDay }: OrderDraft) {
  const today = indianToday()
  return validity === c.C_S_VALUE_GTD && lastDay && lastDay > today
    ? CommonMethods.CalculateDays(today, lastDay)
    : 0
}

/** The product under which the order will be booked. */
export function productOf({ product, exits }: OrderDraft) {
  if (!exits) return product
  return productWith[exits.kind]
}

export function pendingOrderOf(record: clsOrderEntryFormDetl): PendingOrder {
  return {
    exchange: record.apiExchange,
    orderId: record.gwOrderNo,
    quantity: Number(record.orderQty) || 0,
    price: Number(record.orderPrice) || 0,
    priceTab: priceTabOf(record.orderType),
    validity: record.validity ?? '',
    tradedQuantity: Number(record.tradedQty) || 0,
    exchangeOrderNo: record.exchOrderNo,
    clientOrderNo: record.clientOrderNo,
    orderTime: record.orderTime,
    bracketOrderId: record.bracketOrderId,
    legIndicator: record.legIndicator,
    modifyBit: record.boModifyBit,
    isTrailKnown: record.SLJumpPrice !== undefined,
  }
}
