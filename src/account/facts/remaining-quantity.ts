import { rowsFrom, TransactionService, type OrderBookRow } from '@/services'
import type { Fact } from '../send'

/** What a bracket order has bought or sold, and its exits have not closed yet, is as much as the client saw. */
export const remainingQuantity = (order: Pick<OrderBookRow, 'order_id' | 'remaining_quantity'>): Fact => ({
  async recheck() {
    const id = String(order.order_id)
    const rows = await rowsFrom(TransactionService.getOrderBookfromOrderId(id))
    const now = rows.find((row) => String(row.order_id) === id)?.remaining_quantity
    if (now === undefined) throw new Error('The gateway does not tell what remains of the order')
    return now === order.remaining_quantity
      ? ''
      : 'The open position of this order has changed, so nothing was converted. Please check the order and try again.'
  },
})
