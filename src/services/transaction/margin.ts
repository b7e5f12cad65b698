import type { ApiResponse } from '../gateway'
import type { BrokerageRequest, OrderMargin, OrderMarginRequest } from '../records'
import { brokerageAndCharges, orderMargin } from '../records/margin'
import { post } from './calls'

/** A reply that is there already is the answer, and nothing is sent. */
export const getOrderMarginInfo = async (
  order: OrderMarginRequest,
  ready: ApiResponse<OrderMargin> | null = null,
) => ready ?? post('getOrderMarginInfo', 'v1/getOrderMarginInfo', order, { data: orderMargin })

export const getBrokerageAndChargesDetails = (order: BrokerageRequest) =>
  post('getBrokerageAndChargesDetails', 'v1/brokerage-and-charges', order, { data: brokerageAndCharges })
