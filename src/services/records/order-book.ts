import type { SideText } from '@/core/constants'
import type { Numeric } from '@/market/numbers'

/** How many orders of the kind the client has, on all pages. */
export type OrderCounts = { open_records: number; completed_records: number; all_records: number }

/**
 * A state as the gateway writes it: "PENDING", "EXECUTED" … The constants `C_S_ORDERSTATUS_…` list them, those of
 * transmission and administration in several spellings.
 */
export type OrderState = string

export type OrderBookRow = {
  order_id: string
  /** The gateway's name of the segment; "NSE_OTS" marks a bid in an offer for sale. */
  exchange: string
  scrip_token: Numeric
  symbol: string
  series: string
  instrument: string
  /** "" or "NA" when there is none. */
  expiry_date: string
  /** -1 or "NA" when there is none. */
  strike_price: Numeric
  /** "XX" or "NA" when there is none. */
  option_type: string
  market_lot: number
  transaction_type: SideText
  product_type: string
  order_type: string
  status: OrderState
  total_quantity: number
  pending_quantity: number
  traded_quantity: number
  /** 0 for market orders. */
  order_price: Numeric
  trigger_price: Numeric
  disclosed_quantity: number
  validity: string
  /** What is left of a good-till-date order; 0 or "" for a day order. */
  validity_days: Numeric
  is_amo_order: boolean
  /** "2025-06-27 09:15:03" */
  order_timestamp: string
  exchange_timestamp: string
  exchange_order_no: string
  /** The cart that the order comes from. */
  order_identifier: string
  client_order_no: string
  gateway_order_id: string
  order_source_text: string
  initiated_by: string
  modified_by: string
  error_reason: string
  /** What may be done with a cover order. */
  cover_modify: boolean
  cover_exit: boolean
  cover_reorder: boolean
  cover_modify_main_qty: number
  /** 2 is the stop-loss leg of a cover order. */
  leg_indicator_num: number
  main_leg_transaction_type: SideText
  /** What converting the position of a bracket order would move, and to which product. */
  remaining_quantity: number
  netposition_display_prod: string
  /** Ordinary orders have it too, with an empty `parent_order_id`. */
  bracket_details: BracketDetails
}

export type BracketDetails = {
  /** The main order's `order_id`, on the other legs. */
  parent_order_id: string
  leg_indicator: 'Main Leg' | 'Stop Loss Leg' | 'Profit Leg' | 'Exit Leg' | ''
  bo_order_id: string
  /** The state of the order as a whole. */
  bo_order_status: OrderState
  bo_modify_flag: unknown
  profit_price: Numeric
  stoploss_price: Numeric
  stoploss_trigger_price: Numeric
  stoploss_jump_price: Numeric
  ltp_jump_price: Numeric
}

export type TradeBookRow = {
  order_id: string
  trade_no: string
  trade_quantity: number
  trade_price: string
  display_trade_timestamp: string
  transaction_type: SideText
  /** Tells the legs of a multileg order apart. */
  scrip_token: Numeric
}

export type MultilegOrderRow = {
  gateway_order_no: string
  exchange: string
  /** The contract of a spread order. */
  spread_token: Numeric
  spread_symbol: string
  symbol: string
  product_type: string
  client_order_no: string
  initiated_by: string
  modified_by: string
  leg_indicator: 'spread' | '2L' | '3L'
  status: OrderState
  /** Parts separated by "|", of which the last is shown. */
  error_reason: string
  validity: string
  ordertime: string
  leg_no_1: MultilegRowLeg
  leg_no_2: MultilegRowLeg
  /** Empty but for "3L". */
  leg_no_3: MultilegRowLeg | Record<string, never>
}

export type MultilegRowLeg = {
  scrip_token: Numeric
  symbol: string
  instrument: string
  expiry_date: string
  strike_price: Numeric
  option_type: string
  /** The decimal locator; 0 means 100. */
  dec_loc: number
  price_tick: Numeric
  market_lot: number
  qty_unit: string
  transaction_type: SideText
  /** On the first leg of a spread: the difference of the prices. */
  order_price: Numeric
  total_quantity: number
  pending_quantity: number
  traded_quantity: number
  exchange_order_no: string
}

export type GTDOrderRow = Omit<OrderBookRow, 'exchange_timestamp'> & { exchange_timestamp?: string }

/** One day of a good-till-date order. */
export type GTDOrderDay = {
  gtd_order_id: string
  /** "2025-06-27 09:15:03" */
  order_date: string
  traded_quantity: number
  order_price: Numeric
}
