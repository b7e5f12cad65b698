import {
  isKnownFor,
  isMultileg,
  Kind,
  type MultilegOrder,
  type NormalOrder,
  type Order,
} from '@/account/order-rows'
import { knows } from '@/core/kinds'
import { hasExits } from '@/exchange/orders/products'
import { statusSets } from '@/orderactions/public/order-status'

export type CancellableOrder = NormalOrder | MultilegOrder

/** Whether bulk cancellation takes the order. Good-till-date orders and SIPs are ended by other requests. */
export const isCancellable = (order: Order): order is CancellableOrder =>
  (order.kind === Kind.normal || isMultileg(order)) &&
  // Cancelling one of its legs would leave a position without its stop-loss.
  !hasExits(order.product_type) &&
  statusSets.cancelInBulk.has(order.status) &&
  (isMultileg(order) ? knows(order, 'gateway_order_no', 'ordertime') : isKnownFor('cancel', order))
