import type { Side } from '@/core/constants'
import { count, record, text, type Read } from '@/core/kinds'
import type { Numeric } from '@/market/figures/numbers'

export type OrderMarginRequest = {
  UserID: string
  GroupID: string
  UserCode: string
  GroupCode: string
  UCCClientID: ''
  UCCGroupID: ''
  NoOfLegs: number
  /** For several legs: `C_S_MESSAGETYPE_MULTILEG_ORDER` or `C_S_MESSAGETYPE_BASKET_ORDER`. */
  MessageType?: string
  /** For a single leg, in place of the message type. */
  Mode?: string
  TemplateId: string
  LegDetails: MarginLeg[]
  /** User id, "_", the weekday's two letters, then minutes, year, hour, month and seconds with two digits each. */
  FETraceId: string
}

export type MarginLeg = {
  /** From 1. */
  LegNo: number
  BuyOrSell: Side
  /** The app's own segment id. */
  MarketSegmentId: number
  Token: Numeric
  Quantity: number
  /** Times the decimal locator. */
  Price: number
  MktFlag: 0 | 1
  /** Of the order that is changed, else 0. */
  OldPrice: number
  OldQuantity: number
  ProductType: string
  /** 5 for two legs, 6 for three, else 0. */
  LegIndicator: 0 | 5 | 6
  UserID: string
}

export const orderMargin = record({
  /** "200": there is a result. */
  status: text,
  result: record({ ApproxMargin: count, AvailableMargin: count, ShortFall: count, Brokerage: count }),
})
export type OrderMargin = Read<typeof orderMargin>

export type BrokerageRequest = {
  brokerage: Numeric
  legDetails: {
    legIndicator: number
    /** The mapped segment id. */
    marketSegmentId: number
    series: string
    productType: string
    transactionType: Side
    quantity: number
    price: Numeric
    instrument: string
    priceLocator: Numeric
  }[]
}

/** Texts for display. */
export const brokerageAndCharges = record({
  orderValue: text,
  totalBrokerageAndCharges: text,
  brokerage: text,
  securitiesTransactionTax: text,
  transactionCharges: text,
  gst: text,
  stampDuty: text,
  sebiCharges: text,
  dpCharges: text,
  clearingCharges: text,
  disclaimer: text,
})
export type BrokerageAndCharges = Read<typeof brokerageAndCharges>
