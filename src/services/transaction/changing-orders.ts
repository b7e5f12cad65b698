import { d, g } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'
import { path, query, unread, withDevice } from '../gateway'
import type {
  BracketOrderRequest,
  CancelFlag,
  Changed,
  CoverOrderRequest,
  MultilegOrderRequest,
  MultilegOrderToCancel,
  OrderRequest,
  OrderToCancel,
  SpreadCancellation,
} from '../records'
import { post, put, remove, unmarked } from './calls'

// An accepted outcome (`outcomeOf`) says that the request was taken, not yet that the order has changed.

/** The new `quantity` is what shall stay open, without what has been traded. */
export const modifyOrder = (order: Changed<OrderRequest>, exchange: string, orderId: string) =>
  put('modifyOrder', path`v1/orders/regular/${exchange}/${orderId}`, withDevice(order), unread)

export const modifyCoverOrder = (order: Changed<CoverOrderRequest>, exchange: string, orderId: string) =>
  put('modifyCoverOrder', path`v1/orders/cover/${exchange}/${orderId}`, withDevice(order), unread)

export const modifyBracketOrder = (order: Changed<BracketOrderRequest>, exchange: string, orderId: string) =>
  put('modifyBracketOrder', path`v1/orders/bracket/${exchange}/${orderId}`, withDevice(order), unread)

/** The one call whose values the caller encodes: an order time has a blank. */
export const modifyOrCancelSpreadOrder = (
  order: MultilegOrderRequest | SpreadCancellation,
  ordertime: string,
  gatewayOrderNo: string,
) =>
  put(
    'modifyOrCancelSpreadOrder',
    `${g.versionId}/orders/multileg/${gatewayOrderNo}/${ordertime}`,
    withDevice(order),
    unread,
  )

/** A good-till-date order is cancelled for the current day only. */
export const cancelOrder = (exchange: string, orderId: string) =>
  unmarked(remove('cancelOrder', path`v1/orders/regular/${exchange}/${orderId}`, unread))

/** Cancels the order for good. */
export const cancelGTDOrder = (exchange: string, orderId: string, validity: string, validityDays: Numeric) =>
  unmarked(
    remove(
      'cancelGTDOrder',
      path`v1/orders/regular/${exchange}/${orderId}` + query({ validity, validity_days: validityDays }),
      unread,
    ),
  )

export const exitBracketOrder = (exchange: string, orderId: string, price: Numeric) =>
  unmarked(
    remove('exitBracketOrder', path`v1/orders/bracket/${exchange}/${orderId}` + query({ price }), unread),
  )

export const exitCoverOrder = (exchange: string, orderId: string, ltp: Numeric) =>
  unmarked(remove('exitCoverOrder', path`v1/orders/cover/${exchange}/${orderId}` + query({ ltp }), unread))

export const cancelOrders = (orders: readonly OrderToCancel[], flag: CancelFlag) =>
  post('cancelOrders', 'v1/cancelorders', { orders, flag, deviceinfo: d.GetPluginDetails() }, unread)

export const cancelAllMultilegOrders = (
  orders: readonly MultilegOrderToCancel[],
  flag: CancelFlag,
  status: 'spread' | 'multileg',
) =>
  post(
    'cancelAllMultilegOrders',
    path`${g.versionId}/cancelAllMultilegorders`,
    {
      orders,
      flag,
      status,
      deviceinfo: d.GetPluginDetails(),
    },
    unread,
  )
