/*
 * Derives the app's literal types from the values of the constants, without loading those modules
 * at run time. Where a type goes by name pattern, a new constant with that prefix joins its union
 * unasked.
 */
import type * as segments from './market/segments'
import type * as orders from './orders'
import type * as products from './products'
import type * as validities from './validities'

type Values<Module, Names extends string> = Module[Extract<keyof Module, Names>]

/** Internal id of a market segment. */
export type SegmentId = Values<typeof segments, `C_V_${string}`>

export type Side = typeof orders.C_V_ORDER_BUY | typeof orders.C_V_ORDER_SELL
export type SideText = typeof orders.C_S_ORDER_BUY_TEXT | typeof orders.C_S_ORDER_SELL_TEXT

export type OrderType =
  | typeof orders.C_S_ORDER_REGULARLOT_TEXT
  | typeof orders.C_S_ORDER_REGULARLOT_MARKET_TEXT
  | typeof orders.C_S_ORDER_STOPLOSS_TEXT
  | typeof orders.C_S_ORDER_STOPLOSS_MARKET_TEXT
  | typeof orders.C_S_ORDER_CALLAUCTION_TEXT

export type PriceTab =
  | typeof orders.C_S_ORDER_MARKET_TEXT
  | typeof orders.C_S_ORDER_LIMIT_TEXT
  | typeof orders.C_S_ORDER_SLMARKET_TEXT
  | typeof orders.C_S_ORDER_SLLIMIT_TEXT

export type Validity = Values<typeof validities, `C_S_${string}`>

/**
 * `C_S_*` also matches the `_VALUE` names, so the codes are taken out again: 'MARGIN' stays, 'M'
 * goes. 'MULTILEGORDER' has no constant among the products.
 */
export type Product = Exclude<Values<typeof products, `C_S_${string}`>, ProductCode> | 'MULTILEGORDER'
export type ProductCode = Values<typeof products, `${string}_VALUE`>
