import type { OrderType, Product, SideText, Validity } from '@/core/constants'
import { record, text } from '@/core/kinds'
import type { DeviceRecord } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'

/** How every request names an instrument. */
export type ScripInfo = {
  /** The gateway's name of the segment, "NSE_EQ". */
  exchange: string
  scrip_token: Numeric
  symbol: string
  series: string
  /** "" when the instrument has none; so are strike and option type. */
  expiry_date: string
  strike_price: Numeric
  option_type: string
}

/** What the service adds to a request before it is sent. */
type Sent = { deviceinfo?: DeviceRecord }

export type OrderRequest = Sent & {
  scrip_info: ScripInfo
  transaction_type: SideText
  product_type: Product
  /** A stop-loss order without a price is "SL-MKT": the ticket itself calls both "SL". */
  order_type: OrderType
  /**
   * As the segment counts: a lot is what `getQtyIncVal` of the exchange rules says, 1 for GOLD on MCX and 50 for NIFTY.
   * Margin and spread legs, order book and positions count in the same way.
   */
  quantity: number
  /** 0 or the last price for market orders. */
  price: Numeric
  trigger_price: Numeric
  disclosed_quantity: number
  validity: Validity
  /** Of a good-till-date order, which without them is one for the day. */
  validity_days?: number
  is_amo: boolean
  /** The cart or recommendation that the order comes from, or "". */
  order_identifier: string
  /** `C_V_ORDER_IDENTIFICATION_FROM_NETPOSITION` for an order that squares off a position. */
  order_source?: number
  marketLot?: number
  /** 0 on the parts of a sliced order. */
  freeze_quantity?: number
}

export type CoverOrderRequest = Sent & {
  scrip_info: ScripInfo
  transaction_type: SideText
  marketLot?: number
  /** The recommendation that the order comes from. */
  order_identifier?: string
  /** Price 0 enters at the market. */
  main_leg: { quantity: number; price: Numeric }
  stoploss_leg: {
    legs: { trigger_price: Numeric; price: Numeric }[]
    trail?: { stoploss_jump_price?: Numeric; ltp_jump_price?: Numeric }
  }
  trail?: unknown
}

export type BracketOrderRequest = CoverOrderRequest & { profit_leg: { legs: { price: Numeric }[] } }

/** A changed order also names what the gateway knows of the old one. */
export type Changed<Request> = Request & { [field: string]: unknown }

export type MultilegOrderRequest = Sent & {
  type: 'SPREAD' | '2L' | '3L'
  /** One of `populateValidityForSpread` of the exchange rules. */
  validity: Validity
  leg_details: MultilegOrderLeg[]
  [field: string]: unknown
}

/** In the place of a changed spread order. */
export type SpreadCancellation = Sent & { status: 'CANCEL' }

type MultilegOrderLeg = {
  scrip_info: ScripInfo
  transaction_type: SideText
  quantity: number
  /** 0 for the market. A spread's first leg has its limit: the far price less the near one. */
  price: Numeric
  [field: string]: unknown
}

/** A refused order has a number too, under which the order book lists it: only `outcomeOf` tells whether it was accepted. */
export const placedOrder = record({
  orderId: text,
  /** `insertEDISResponse` reports it as `nClientOrderNo`. */
  clientOrderNumber: text,
})

/**
 * One answer for each order of a batch, in the order sent. The batch succeeds even when all its orders are refused:
 * `outcomeOf` judges each entry.
 */
export type BatchResult = { status?: unknown }

/** The answers belong to the orders by their places, so none is left out, and nothing is read into them. */
export const batchResults = { data: (answers: unknown) => answers as BatchResult[] }

/** The orders to cancel, for `cancelOrders` and `cancelAllMultilegOrders`. */
export type OrderToCancel = { exchange: string; order_id: string }
export type MultilegOrderToCancel = { gateway_order_no: string; ordertime: string }
/** 1: the orders named; 0: all open ones. */
export type CancelFlag = 0 | 1
