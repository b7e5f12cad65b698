import { g } from '@/core/state'
import { path, withDevice } from '../gateway'
import type {
  BatchResult,
  BracketOrderRequest,
  CoverOrderRequest,
  MultilegOrderRequest,
  OrderRequest,
  PlacedOrder,
} from '../records'
import { post } from './calls'

export const placeOrder = (order: OrderRequest) =>
  post<PlacedOrder>('placeOrder', 'v1/orders/regular', withDevice(order))

export const placeCoverOrder = (order: CoverOrderRequest) =>
  post<PlacedOrder>('placeCoverOrder', 'v1/orders/cover', withDevice(order))

export const placeBracketOrder = (order: BracketOrderRequest) =>
  post<PlacedOrder>('placeBracketOrder', 'v1/orders/bracket', withDevice(order))

export const placeMultiLegOrder = (order: MultilegOrderRequest) =>
  post<PlacedOrder>('placeMultiLegOrder', path`${g.versionId}/orders/multileg`, withDevice(order))

/** Several orders at once, each with an answer of its own. */
export const bulkOrderEntry = (orders: readonly OrderRequest[]) =>
  post<BatchResult[]>('bulkOrderEntry', 'v1/orders/bulkOrders', orders)
