import { clsConstants as c } from '@/core/constants'
import { knows } from '@/core/kinds'
import {
  isKnownFor,
  isMultileg,
  Kind,
  type MultilegOrder,
  type NormalOrder,
  type Order,
} from '@/account/order-rows'
import { statusSets } from '@/orderactions/public/order-status'

export type CancellableOrder = NormalOrder | MultilegOrder

/** Cancelling one of their legs would leave a position without its stop-loss. */
const protectedProducts: string[] = [c.C_S_PRODUCTTYPE_BRACKET_ORDER_TXT, c.C_S_PRODUCTTYPE_MP_TEXT]

/** Whether bulk cancellation takes the order. Good-till-date orders and SIPs are ended by other requests. */
export const isCancellable = (order: Order): order is CancellableOrder =>
  (order.kind === Kind.normal || isMultileg(order)) &&
  !protectedProducts.includes(order.product_type) &&
  statusSets.cancelInBulk.has(order.status) &&
  (isMultileg(order) ? knows(order, 'gateway_order_no', 'ordertime') : isKnownFor('cancel', order))
