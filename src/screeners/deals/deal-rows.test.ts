import { afterEach, expect, test, vi } from 'vitest'
import { bulkBlockDeal } from '@/services/records/companies/market-statistics'
import { toItem } from './deal-rows'

const { TZ } = process.env
afterEach(() => {
  vi.useRealTimers()
  process.env.TZ = TZ
})

test.each([
  ['B', 'Bought'],
  ['S', 'Sold'],
  [undefined, undefined],
])('a deal with the side %s reads %s', (BuySell, text) => {
  expect(toItem(bulkBlockDeal({ BuySell }), '1').transactionType).toBe(text)
})

test('deals stand under the days of India, wherever the phone is', () => {
  process.env.TZ = 'America/Los_Angeles'
  vi.useFakeTimers({ now: new Date('2026-12-27T03:00:00Z') })
  const days = ['27-Dec-2026', '26-DEC-2026', '25-Dec-2026'].map(
    (Date) => toItem(bulkBlockDeal({ Date }), '1').status,
  )
  expect(days).toEqual(['Today', 'Yesterday', 'Older'])
})
