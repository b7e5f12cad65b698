// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { clsUser } from '@/core/records'
import { g } from '@/core/state'
import { TransactionService } from '@/services/transaction'
import { getHoldingsData } from './holdings'

test('holdings are requested again after a trade, until that succeeds', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const row = { nMarketSegmentId: 1, nToken: '457', ISIN: 'INE154A01025', nBuyAvgPrice: 100 }
  const held = (quantity: number) =>
    ({ status: 1, result: [{ ...row, TOTALFREEQUANTITY: quantity }] }) as never
  const request = vi.spyOn(TransactionService, 'getHoldingsDataForWatchList').mockResolvedValue(held(80))
  const quantity = () => g.User.HoldingHash.get('INE154A01025')?.TOTALFREEQUANTITY
  const message = (MessageType: string) => g.pubsub.publish('ONLINE_TRANS_MESSAGE', { MessageType } as never)
  g.User = Object.assign(new clsUser(), { userId: 'A' })
  await getHoldingsData()
  message(c.VEDI_MESSAGETYPE_ORDER)
  expect([await getHoldingsData(), quantity(), request.mock.calls.length]).toEqual([true, 80, 1])

  message(c.VEDI_MESSAGETYPE_TRADE)
  request.mockRejectedValueOnce(new Error('offline'))
  expect([await getHoldingsData(), quantity()]).toEqual([false, 80])
  request.mockResolvedValue(held(50))
  expect(await Promise.all([getHoldingsData(), getHoldingsData()])).toEqual([true, true])
  expect([quantity(), await getHoldingsData(), request.mock.calls.length]).toEqual([50, true, 4])
})
