import { g } from '@/core/state'
import { path, withDevice, type ApiResponse } from '../gateway'
import type {
  BatchResult,
  BracketOrderRequest,
  CoverOrderRequest,
  MultilegOrderRequest,
  OrderRequest,
} from '../records'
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

/** Several orders at once. A gateway may answer for all of them together, which then holds for each. */
export async function bulkOrderEntry(orders: readonly OrderRequest[]): Promise<ApiResponse<BatchResult[]>> {
  const reply = await post('bulkOrderEntry', 'v1/orders/bulkOrders', orders, batchResults)
  const answers: unknown = reply?.data
  const hasAnswers = Array.isArray(answers) && answers.length > 0
  return hasAnswers || !reply?.status ? reply : { ...reply, data: orders.map(() => reply) }
}
