import type { ApiResponse } from '../gateway'
import type { BrokerageAndCharges, BrokerageRequest, OrderMargin, OrderMarginRequest } from '../records'
import { post } from './calls'

/** A reply that is there already is the answer, and nothing is sent. */
export const getOrderMarginInfo = async (
  order: OrderMarginRequest,
  ready: ApiResponse<OrderMargin> | null = null,
) => ready ?? post<OrderMargin>('getOrderMarginInfo', 'v1/getOrderMarginInfo', order)

export const getBrokerageAndChargesDetails = (order: BrokerageRequest) =>
  post<BrokerageAndCharges>('getBrokerageAndChargesDetails', 'v1/brokerage-and-charges', order)
