import { g } from '@/core/state'
import { path, withDevice } from '../gateway'
import type { BracketOrderRequest, CoverOrderRequest, MultilegOrderRequest, OrderRequest } from '../records'
import { batchResults, placedOrder } from '../records/orders'
import { post } from './calls'

export const placeOrder = (order: OrderRequest) =>
  post('placeOrder', 'v1/orders/regular', withDevice(order), { data: placedOrder })

export const placeCoverOrder = (order: CoverOrderRequest) =>
  post('placeCoverOrder', 'v1/orders/cover', withDevice(order), { data: placedOrder })

export const placeBracketOrder = (order: BracketOrderRequest) =>
  post('placeBracketOrder', 'v1/orders/bracket', withDevice(order), { data: placedOrder })

export const placeMultiLegOrder = (order: MultilegOrderRequest) =>
  post('placeMultiLegOrder', path`${g.versionId}/orders/multileg`, withDevice(order), { data: placedOrder })

/** Several orders at once, each with an answer of its own. */
export const bulkOrderEntry = (orders: readonly OrderRequest[]) =>
  post('bulkOrderEntry', 'v1/orders/bulkOrders', orders, batchResults)
