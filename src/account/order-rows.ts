import { clsConstants as c } from '@/core/constants'
import { knows, type Known } from '@/core/kinds'
import { clsScripKey } from '@/core/records'
import { isAtMarket, isStopLoss, priceTabOf } from '@/exchange/orders/order-types'
import { hasExits } from '@/exchange/orders/products'
import { allowsTrail } from '@/exchange/permissions'
import type { Numeric } from '@/market/figures/numbers'
import type { OrderIconClass } from '@/orderactions/public/order-status'
import type {
  EQSIPOrderRow,
  GTDOrderRow,
  MultilegOrderRow,
  MultilegRowLeg,
  OrderBookRow,
  TradeBookRow,
} from '@/services'

// The rows of the order lists: the gateway's records with display fields. Rows are not reactive and never change; a
// reload, or the arrival of an order's trades, makes new ones. Follow an order by its `id`.

export const Kind = { normal: 1, spread: 2, multileg: 3, gtd: 4, sip: 5, mutualFund: 6 } as const
export type OrderKind = (typeof Kind)[keyof typeof Kind]
/** Mutual fund orders have lists of their own. */
export type ListedKind = Exclude<OrderKind, typeof Kind.mutualFund>

interface DisplayFields {
  /** `order_id`, `gateway_order_no` or `sip_id`. */
  id: string
  mktSegId: number
  displayExchange: string
  /** Expiry, instrument, strike and option type; "" for a share. */
  displayScripDesc: string
  qtyCaption: string
  /** The status to show: a bracket order's is that of the whole, a SIP's is "ACTIVE" or "PAUSED" while it lasts. */
  displayStatus: string
  cssClass: OrderIconClass
  /** The product's code, or "OFS". Show it through `DynamicProductPipe`. A SIP has "". */
  displayProductType: string
  /** "09:05:07 AM, 07 Jun `24", or "". */
  orderDateTime: string
  /** The cart that the order was placed from, cut to ten characters. */
  ordercartName?: string
  fullCartName?: string
}

export interface Traded {
  /** Empty until they have arrived, and when they could not be loaded. */
  trades: readonly TradeBookRow[]
  /** 0 unless the trades add up to `traded_quantity`. It is then unknown, and must not be shown as a price. */
  average_trade_price: Numeric
}

interface SingleFields extends DisplayFields, Traded {
  exchangeDateTime: string
  /** "Limit", "Mkt", "SL-Lmt" or "SL-Mkt". */
  orderTypeDisplayName: string
  /** Of a cover order: "Main Leg", "Stop Loss Leg" or "Exit Leg". */
  legName?: string
  /** Set on the stop-loss leg of a cover order, whose price is the `stoploss_price`. */
  mainleg: boolean
}

export type BracketLegName = 'Stop Loss Leg' | 'Profit Leg' | 'Exit Leg'

export interface NormalOrder extends OrderBookRow, SingleFields {
  kind: typeof Kind.normal
  'Stop Loss Leg'?: NormalOrder
  'Profit Leg'?: NormalOrder
  'Exit Leg'?: NormalOrder
}

/** Its `average_trade_price` is its `order_price` once anything has traded; its trades belong to the single days. */
export interface GTDOrder extends Omit<GTDOrderRow, keyof SingleFields>, SingleFields {
  kind: typeof Kind.gtd
}

export interface OrderLeg extends MultilegRowLeg, Traded {
  displayScripDesc: string
}

export interface MultilegOrder extends Omit<MultilegOrderRow, `leg_no_${1 | 2 | 3}`>, DisplayFields {
  kind: typeof Kind.spread | typeof Kind.multileg
  leg_no_1: OrderLeg
  leg_no_2: OrderLeg
  leg_no_3?: OrderLeg
  /** The last part of `error_reason`. */
  reason: string
}

/** Its `frequency_start_date` is "2024-03-05 00:00:00". */
export interface SipOrder extends EQSIPOrderRow, DisplayFields {
  kind: typeof Kind.sip
  frequency_desc: string
}

export type Order = NormalOrder | GTDOrder | MultilegOrder | SipOrder

type SingleOrder = NormalOrder | GTDOrder
type Field = keyof (NormalOrder | GTDOrder)

const ticket = [
  ...(['order_id', 'exchange', 'scrip_token'] as const),
  ...(['transaction_type', 'product_type', 'order_type'] as const),
] as const

/** What each action sends of the order, whatever its kind. */
const needs = {
  cancel: ['order_id', 'exchange', 'product_type'],
  exit: ['order_id', 'exchange', 'product_type', 'transaction_type'],
  modify: [...ticket, 'pending_quantity', 'traded_quantity'],
  reorder: [...ticket, 'total_quantity'],
  convert: ['order_id', 'exchange', 'scrip_token'],
} as const satisfies Record<string, readonly Field[]>

/** The prices that the order's type has, and the terms that cover and bracket requests have no place for. */
function areTermsKnown(order: SingleOrder) {
  const { order_type } = order
  return (
    (isAtMarket(order_type) || knows(order, 'order_price')) &&
    (!isStopLoss(order_type) || knows(order, 'trigger_price')) &&
    (hasExits(order.product_type) || knows(order, 'disclosed_quantity', 'validity'))
  )
}

/**
 * An exit that is missing would go out as one at the market. Of a trail that is not told at all, a modification says
 * nothing, and it stays as it is. A repeated order would lose it, unless the client may have none.
 */
function areExitsKnown(order: SingleOrder, action: 'modify' | 'reorder') {
  const { bracket_details: exits } = order
  if (!hasExits(order.product_type)) return true
  if (!knows(exits, 'stoploss_price', 'stoploss_trigger_price')) return false
  if (order.product_type !== c.C_S_PRODUCTTYPE_BRACKET_ORDER_TXT) return true
  const mayLackTrail = action === 'modify' || !allowsTrail(scripKeyOf(order).MapMktSegId)
  const tellsTrail = Number(exits.stoploss_jump_price) || Number(exits.ltp_jump_price)
  return (
    knows(exits, 'profit_price') &&
    (knows(exits, 'stoploss_jump_price', 'ltp_jump_price') || (mayLackTrail && !tellsTrail))
  )
}

/** The stop-loss of a cover order, and its exit, are listed as orders of their own, on the other side. */
export const closesCover = ({ legName }: SingleOrder) => !!legName && legName !== 'Main Leg'

/** Whether the order is placed again each day. The days that are left may be missing. */
export const isTillDate = ({ kind, validity, validity_days }: SingleOrder) =>
  kind === Kind.gtd || validity === c.C_S_VALUE_GTD || Number(validity_days) > 0

/** A good-till-date order that is still placed each day. Its list may use the words of the order book. */
export const isStanding = ({ status }: Pick<GTDOrderRow, 'status'>) =>
  /^(ACTIVE|PENDING|PARTIALLY[ _]?COMPLETED)$/.test(status)

/** The list of good-till-date orders need not tell what of them is open, and what they disclose. */
export function completeGTD(row: GTDOrderRow): GTDOrderRow {
  const { status, total_quantity: total, traded_quantity: traded } = row
  const rest = total === undefined || traded === undefined ? undefined : total - traded
  return {
    ...row,
    pending_quantity: row.pending_quantity ?? (status && !isStanding(row) ? 0 : rest),
    disclosed_quantity: row.disclosed_quantity ?? 0,
  }
}

/** Whether the gateway has sent all of an order that an action sends back. */
export function isKnownFor(action: keyof typeof needs, order: SingleOrder) {
  if (!knows(order, ...needs[action])) return false
  if (action === 'convert')
    return (
      order.kind === Kind.normal &&
      knows(order, 'main_leg_transaction_type', 'remaining_quantity', 'netposition_display_prod')
    )
  // The other list cancels only the day's order, which goes by its number.
  const sendsDays = action === 'cancel' ? order.kind === Kind.gtd : action !== 'exit' && isTillDate(order)
  if (sendsDays && !knows(order, 'validity_days')) return false
  if (action === 'cancel' || action === 'exit') return true
  // The ticket has only the usual order types: it would turn a call-auction order of another channel into a limit order.
  if (action === 'modify' && !hasExits(order.product_type) && !priceTabOf(order.order_type)) return false
  const isSideKnown = action === 'modify' || !closesCover(order) || knows(order, 'main_leg_transaction_type')
  return isSideKnown && areTermsKnown(order) && areExitsKnown(order, action)
}

const namesSip = [
  ...(['sip_id', 'status', 'symbol'] as const),
  ...(['transaction_type', 'investment_type', 'invested_qty_or_val'] as const),
] as const
const describesSip = [
  ...namesSip,
  ...(['exchange', 'scrip_token', 'frequency_type', 'no_of_installments', 'cap_price'] as const),
] as const

/** A plan of which all is known that pausing or ending it sends. */
export type NamedSip = Known<SipOrder, (typeof namesSip)[number]>
export const isNamedSip = (sip: SipOrder): sip is NamedSip => knows(sip, ...namesSip)

/** A plan that can be changed or repeated: without its cap, for one, it would become another plan. */
export type WholeSip<Sip extends EQSIPOrderRow = SipOrder> = Known<Sip, (typeof describesSip)[number]>
export const isWholeSip = <Sip extends EQSIPOrderRow>(sip: Sip): sip is WholeSip<Sip> =>
  knows(sip, ...describesSip)

export const isMultileg = (order: Order): order is MultilegOrder =>
  order.kind === Kind.spread || order.kind === Kind.multileg

export const legsOf = ({ leg_no_1, leg_no_2, leg_no_3 }: MultilegOrder) =>
  leg_no_3 ? [leg_no_1, leg_no_2, leg_no_3] : [leg_no_1, leg_no_2]

/** The key of the order's own scrip, or of one of its legs. A multileg order's own is that of its first leg. */
export function scripKeyOf(order: Order, leg?: OrderLeg) {
  if (leg) return new clsScripKey(order.mktSegId, leg.scrip_token)
  if (!isMultileg(order)) return new clsScripKey(order.mktSegId, order.scrip_token)
  return new clsScripKey(
    order.mktSegId,
    order.kind === Kind.spread ? order.spread_token : order.leg_no_1.scrip_token,
  )
}

/** Every scrip whose price concerns the order. */
export function scripKeysOf(order: Order) {
  if (!isMultileg(order)) return [scripKeyOf(order)]
  const legs = legsOf(order).map((leg) => scripKeyOf(order, leg))
  return order.kind === Kind.spread ? [scripKeyOf(order), ...legs] : legs
}
