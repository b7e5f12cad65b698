import { expect, test, vi } from 'vitest'
import { TransactionService } from '@/services'
import { orderRow } from '@/services/records/order-book'
import { readOrder } from './same-order'

test('what is open of a good-till-date order follows from what has traded, if its list tells no more', async () => {
  const row = orderRow({ order_id: 'G1', status: 'ACTIVE', total_quantity: 10, traded_quantity: 4 })
  vi.spyOn(TransactionService, 'getGTDOrderBook').mockResolvedValue({ status: 'success', data: [row] })
  expect(await readOrder('G1', 'GTD')).toMatchObject({ open: 6, traded: 4 })
})
