import { isMultileg, Kind, type Order } from '@/account/order-rows'
import { clsConstants as c, type SideText } from '@/core/constants'
import { toNumber } from '@/market/figures/numbers'
import { OrderStatusTextPipe } from '@/orderactions/public/order-status'
import { distinct } from '@/ui/components/filters/distinct'

/** The dimensions that take one value. One that is not chosen has no key. */
export interface OrdersFilterObject {
  sortalpha?: 'asc' | 'desc'
  transactionType?: SideText
  productType?: string
  exchangeType?: string
  /** Stands for all statuses that have the same text. */
  orderStatus?: string
}

export interface OrderChoices {
  ordersFilterObject: OrdersFilterObject
  /** The bounds of the price, as typed; "" and 0 are no bound. */
  minOrderPriceFilter: string
  maxOrderPriceFilter: string
  /** The full names of the chosen carts. */
  cartOrders: string[]
  /** Order type codes, and "AMO". */
  orderTypeName: string[]
}

export const noChoices = (): OrderChoices => ({
  ordersFilterObject: {},
  minOrderPriceFilter: '',
  maxOrderPriceFilter: '',
  cartOrders: [],
  orderTypeName: [],
})

export const boundsOf = (choices: OrderChoices) => ({
  min: toNumber(choices.minOrderPriceFilter) || 0,
  max: toNumber(choices.maxOrderPriceFilter) || 0,
})

/** The order's type, and "AMO" for an after-market order. */
export function typesOf(order: Order) {
  if (order.kind !== Kind.normal && order.kind !== Kind.gtd) return []
  return order.is_amo_order ? [order.order_type, 'AMO'] : [order.order_type]
}

/** The figure that the row shows: the order's price, else what a market order was filled at, or a SIP's size. */
function amountOf(order: Order) {
  if (order.kind === Kind.sip) return toNumber(order.invested_qty_or_val)
  const { order_price, average_trade_price } = isMultileg(order) ? order.leg_no_1 : order
  return toNumber(order_price) || toNumber(average_trade_price)
}

/** What is "Active" in the lists of good-till-date orders and SIPs is found by "Open". */
const statusText = (status: string) =>
  OrderStatusTextPipe(status)
    .toUpperCase()
    .replace(/^ACTIVE$/, 'OPEN')

/** Applies the dimensions with fixed values: all but order types and carts, which are offered from the result. */
export function narrowByValues(orders: readonly Order[], choices: OrderChoices) {
  const { sortalpha, transactionType, productType, exchangeType, orderStatus } = choices.ordersFilterObject
  const { min, max } = boundsOf(choices)
  const kept = orders.filter(
    (order) =>
      (!transactionType ||
        (isMultileg(order) ? order.leg_no_1 : order).transaction_type === transactionType) &&
      (!productType || order.displayProductType === productType) &&
      (!exchangeType || order.displayExchange === exchangeType) &&
      (!orderStatus || statusText(order.displayStatus) === statusText(orderStatus)) &&
      (!min || amountOf(order) >= min) &&
      (!max || amountOf(order) <= max),
  )
  if (!sortalpha) return kept
  return kept.sort((a, b) => a.symbol.localeCompare(b.symbol) * (sortalpha === 'asc' ? 1 : -1))
}

/** Keeps the orders with a chosen key, grouped by key in the order in which the keys first occur. */
function narrowByKeys(orders: Order[], chosen: string[], keysOf: (order: Order) => (string | undefined)[]) {
  if (!chosen.length) return orders
  const keys = distinct(orders.flatMap(keysOf)).filter((key) => chosen.includes(key))
  return [...new Set(keys.flatMap((key) => orders.filter((order) => keysOf(order).includes(key))))]
}

/** The orders to show for these choices, in their order. */
export function narrowOrders(orders: readonly Order[], choices: OrderChoices) {
  const typed = narrowByKeys(narrowByValues(orders, choices), choices.orderTypeName, typesOf)
  return narrowByKeys(typed, choices.cartOrders, ({ fullCartName }) => [fullCartName])
}

export function statusOptions(kind: number) {
  return {
    [c.C_S_ORDERSTATUS_PENDING_TEXT]: 'Open',
    [c.C_S_ORDERSTATUS_EXECUTED_TEXT]: 'Completed',
    [c.C_S_ORDERSTATUS_PARTIALLYCOMPLETED_TEXT]: 'Partial',
    [c.C_S_ORDERSTATUS_REJECTED_MAIN_TEXT]: 'Rejected',
    [c.C_S_ORDERSTATUS_CANCEL_TEXT]: 'Cancelled',
    'In-process': 'In-process',
    [c.C_S_ORDERSTATUS_GATEWAYREJECT_TEXT]: 'GatewayReject',
    ...(kind === Kind.sip && { [c.C_S_ORDERSTATUS_DEACTIVATED]: 'Stopped', Paused: 'Paused' }),
  }
}
