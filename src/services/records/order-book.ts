import {
  amount,
  count,
  flag,
  maybe,
  oneOf,
  record,
  text,
  token,
  typed,
  type Kind,
  type Read,
} from '@/core/kinds'
import type { Numeric } from '@/market/figures/numbers'
import { orderType, product } from './order-kinds'

/** How many orders of the kind the client has, on all pages. */
export const orderCounts = record({ open_records: count, completed_records: count, all_records: count })
export type OrderCounts = Read<typeof orderCounts>

/**
 * A state as the gateway writes it: "PENDING", "EXECUTED" … The constants `C_S_ORDERSTATUS_…` list them, those of
 * transmission and administration in several spellings.
 */
export type OrderState = string

const side = oneOf('BUY', 'SELL')

/** A quantity that may be changed. Some gateways only say whether it may: any number but 0 then stands for "yes". */
const changeable: Kind<number | undefined> = (value) => count(value) ?? (flag(value) ? 1 : undefined)

/** What a modification sends back as it came. */
const mark: Kind<Numeric | boolean> = (value) => (typeof value === 'boolean' ? value : token(value))

const bracketDetails = record({
  /** The main order's `order_id`, on the other legs. */
  parent_order_id: text,
  leg_indicator: oneOf('Main Leg', 'Stop Loss Leg', 'Profit Leg', 'Exit Leg'),
  bo_order_id: text,
  /** The state of the order as a whole. */
  bo_order_status: text,
  bo_modify_flag: mark,
  profit_price: amount,
  stoploss_price: amount,
  stoploss_trigger_price: amount,
  stoploss_jump_price: amount,
  ltp_jump_price: amount,
})

export const orderRow = record({
  order_id: text,
  /** The gateway's name of the segment; "NSE_OTS" marks a bid in an offer for sale. */
  exchange: text,
  scrip_token: token,
  symbol: text,
  series: typed,
  instrument: text,
  /** "" or "NA" when there is none. */
  expiry_date: text,
  /** -1 or "NA" when there is none. */
  strike_price: token,
  /** "XX" or "NA" when there is none. */
  option_type: text,
  market_lot: count,
  transaction_type: side,
  product_type: product,
  order_type: orderType,
  status: text,
  total_quantity: count,
  pending_quantity: count,
  traded_quantity: count,
  /** 0 for market orders. */
  order_price: amount,
  trigger_price: amount,
  disclosed_quantity: count,
  validity: text,
  /** What is left of a good-till-date order; 0 or "" for a day order. */
  validity_days: token,
  is_amo_order: flag,
  /** "2025-06-27 09:15:03" */
  order_timestamp: text,
  exchange_timestamp: text,
  exchange_order_no: text,
  /** The cart that the order comes from. */
  order_identifier: text,
  client_order_no: text,
  gateway_order_id: text,
  order_source_text: text,
  initiated_by: text,
  modified_by: text,
  error_reason: text,
  /** What may be done with a cover order. A gateway that tells none of them leaves it to the order's state. */
  cover_modify: maybe(flag),
  cover_exit: maybe(flag),
  cover_reorder: maybe(flag),
  cover_modify_main_qty: changeable,
  /** 2 is the stop-loss leg of a cover order. */
  leg_indicator_num: count,
  main_leg_transaction_type: side,
  /** What converting the position of a bracket order would move, and to which product. */
  remaining_quantity: count,
  netposition_display_prod: text,
  /** Ordinary orders have it too, with an empty `parent_order_id`. */
  bracket_details: bracketDetails,
})
export type OrderBookRow = Read<typeof orderRow>

export const trade = record({
  order_id: text,
  trade_no: text,
  trade_quantity: count,
  trade_price: amount,
  display_trade_timestamp: text,
  transaction_type: side,
  /** Tells the legs of a multileg order apart. */
  scrip_token: token,
})
export type TradeBookRow = Read<typeof trade>

export const multilegLeg = record({
  scrip_token: token,
  symbol: text,
  instrument: text,
  expiry_date: text,
  strike_price: token,
  option_type: text,
  /** The decimal locator; 0 means 100. */
  dec_loc: count,
  price_tick: amount,
  market_lot: count,
  qty_unit: text,
  transaction_type: side,
  /** On the first leg of a spread: the difference of the prices. */
  order_price: amount,
  total_quantity: count,
  pending_quantity: count,
  traded_quantity: count,
  exchange_order_no: text,
})
export type MultilegRowLeg = Read<typeof multilegLeg>

export const multilegOrder = record({
  gateway_order_no: text,
  exchange: text,
  /** The contract of a spread order. */
  spread_token: token,
  spread_symbol: text,
  symbol: text,
  product_type: product,
  client_order_no: text,
  initiated_by: text,
  modified_by: text,
  leg_indicator: oneOf('spread', '2L', '3L'),
  status: text,
  /** Parts separated by "|", of which the last is shown. */
  error_reason: text,
  validity: text,
  ordertime: text,
  leg_no_1: multilegLeg,
  leg_no_2: multilegLeg,
  /** Only "3L" has it. */
  leg_no_3: multilegLeg,
})
export type MultilegOrderRow = Read<typeof multilegOrder>

export type GTDOrderRow = OrderBookRow

/** One day of a good-till-date order. */
export const gtdOrderDay = record({
  gtd_order_id: text,
  /** "2025-06-27 09:15:03" */
  order_date: text,
  traded_quantity: count,
  order_price: amount,
})
export type GTDOrderDay = Read<typeof gtdOrderDay>
