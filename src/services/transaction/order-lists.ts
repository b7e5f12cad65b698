import { asking } from '@/core/http'
import { rows } from '@/core/kinds'
import type { Numeric } from '@/market/figures/numbers'
import { path, query, type Reset } from '../gateway'
import { sipOrder } from '../records/equity-sips'
import { gtdOrderDay, multilegOrder, orderCounts, orderRow, trade } from '../records/order-book'
import { get, list } from './calls'

/** -1 for all orders, 1 for the open, 2 for the completed ones. */
type Which = -1 | 1 | 2

const orders = { data: rows(orderRow), metadata: orderCounts }
const trades = { data: rows(trade) }

// `offset` counts pages from 1, `limit` is their size.

export const getOrderBook = (offset: number, limit: Numeric, orderStatus: Which, reset?: Reset) =>
  list(`v1/orders${query({ offset, limit, orderStatus })}`, reset, orders)

export const getMultilegOrderBook = (
  offset: number,
  limit: Numeric,
  orderType: 'spread' | 'multileg',
  orderStatus: Which,
  reset?: Reset,
) =>
  list(`v1/multilegOrders${query({ offset, limit, orderType, orderStatus })}`, reset, {
    data: rows(multilegOrder),
    metadata: orderCounts,
  })

export const getGTDOrderBook = (offset: number, limit: Numeric, orderStatus: Which, reset?: Reset) =>
  list(`v1/gtdOrders${query({ offset, limit, orderStatus })}`, reset, orders)

export const getEQSIPOrderBook = (offset: number, limit: Numeric, orderStatus: Which, reset?: Reset) =>
  list(`v1/eqsipOrders${query({ offset, limit, orderStatus })}`, reset, {
    data: rows(sipOrder),
    metadata: orderCounts,
  })

/** The days of one good-till-date order, by its `gateway_order_id`. */
export const getGTDOrderSummary = (offset: number, limit: Numeric, gtdOrderId: string) =>
  get('getGTDOrderSummary', asking(`v1/gtdOrdersHistory${query({ offset, limit, gtdOrderId })}`), {
    data: rows(gtdOrderDay),
  })

const firstPage = { offset: 1, limit: 100 }

/** The order as it is now: its address is much like that of the order list, whose replies are kept for minutes. */
export const getOrderBookfromOrderId = (orderId: string) =>
  get('getOrderBookfromOrderId', asking(`v1/orders${query({ ...firstPage, order_id: orderId })}`), orders)

/** The states that an order has gone through. */
export const getOrderHistory = (orderId: string) =>
  get('getOrderHistory', asking(path`v1/orders/${orderId}`), orders)

/** The trades of one order, or with "" those of all orders in the list. Never cached: a fill is no write of ours. */
export const getTradeBookFromOrderId = (orderId: string, orderIds: readonly string[] = [], offset = 1) =>
  get(
    'getTradeBookFromOrderId',
    asking(`v1/trades${query({ ...firstPage, offset, order_id: orderId, order_ids: orderIds.join(',') })}`),
    trades,
  )

export const getTradeBook = () => get('getTradeBook', asking(`v1/trades${query(firstPage)}`), trades)
