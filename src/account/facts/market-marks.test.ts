import { expect, test, vi } from 'vitest'
import { CommonMethods } from '@/core/common'
import { scrip } from '@/core/database/testing/sample-rows'
import { g } from '@/core/state'
import { nonTransactionService } from '@/services'
import { marketMarks } from './market-marks'

test.each([
  ['an after-market order waits for a slow answer: its market may have opened', true, 'OPEN', 8000, /opened/],
  ['any other goes out as it is marked', false, 'AMO', 2000, /^$/],
])('%s', async (_, isAmo, marketStatus, after, notice) => {
  vi.useFakeTimers()
  g.dConfigMaster.Add('APP_AMO_MODE', 'true')
  vi.spyOn(nonTransactionService, 'marketStatus').mockImplementation(
    () =>
      new Promise((resolve) => {
        const data = [{ exchangeSegment: 'NSE_EQ', marketStatus }]
        setTimeout(() => resolve({ status: 'SUCCESS', data } as never), 8000)
      }),
  )
  const rechecked = vi.fn()
  void marketMarks([{ scrip: CommonMethods.getScripObject(scrip()).scripDetail, isAmo }])
    .recheck()
    .then(rechecked)
  await vi.advanceTimersByTimeAsync(after)
  expect(rechecked).toHaveBeenCalledWith(expect.stringMatching(notice))
})
