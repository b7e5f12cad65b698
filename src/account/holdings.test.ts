// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { clsUser } from '@/core/records'
import { g } from '@/core/state'
import { TransactionService } from '@/services/transaction'
import { getHoldingsData } from './holdings'

vi.spyOn(console, 'error').mockImplementation(() => {})
const request = vi.spyOn(TransactionService, 'getHoldingsDataForWatchList')
const row = { nMarketSegmentId: 1, nToken: '457', ISIN: 'INE154A01025', nBuyAvgPrice: 100 }
const held = (quantity: number) =>
  ({ status: 1, data: [{ ...row, TOTALFREEQUANTITY: quantity, sAllAvailable: quantity - 5 }] }) as never
const quantity = () => g.User.HoldingHash.get('INE154A01025')?.TOTALFREEQUANTITY
const message = (MessageType: string) => g.pubsub.publish('ONLINE_TRANS_MESSAGE', { MessageType } as never)
const reads = () => request.mock.calls.filter(([, , reset]) => reset === 'true').length

beforeEach(() => {
  request.mockReset().mockResolvedValue(held(80))
  g.User = Object.assign(new clsUser(), { userId: 'A' })
  g.dConfigMaster.Remove('APP_EXCLUDE_DELIVERY_POSITION')
})

test('holdings are requested again after a trade, until that succeeds', async () => {
  await getHoldingsData()
  message(c.VEDI_MESSAGETYPE_ORDER)
  expect([await getHoldingsData(), quantity(), reads()]).toEqual([true, 80, 1])

  message(c.VEDI_MESSAGETYPE_TRADE)
  request.mockRejectedValueOnce(new Error('offline'))
  expect([await getHoldingsData(), quantity()]).toEqual([false, 80])
  request.mockResolvedValue(held(50))
  expect(await Promise.all([getHoldingsData(), getHoldingsData()])).toEqual([true, true])
  expect([quantity(), await getHoldingsData(), reads()]).toEqual([50, true, 3])
})

test('who counts only available shares has the same quantity everywhere', async () => {
  g.dConfigMaster.Add('APP_EXCLUDE_DELIVERY_POSITION', 'ON')
  await getHoldingsData()
  expect(quantity()).toBe(75)
})

test('of a share that comes twice the larger holding counts', async () => {
  const data = [80, 0].map((TOTALFREEQUANTITY) => ({ ...row, TOTALFREEQUANTITY }))
  request.mockResolvedValue({ status: 1, data } as never)
  await getHoldingsData()
  expect(quantity()).toBe(80)
})
