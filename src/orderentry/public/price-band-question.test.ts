// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { askToGoOn } from '@/core/dialogs/question'
import { g } from '@/core/state'
import { nonTransactionService } from '@/services'
import { confirmPriceBand, loadPriceBands } from './price-band-question'

vi.mock('@/core/dialogs/question')

afterEach(() => void vi.useRealTimers())

test('the bands are fetched once a day, and the old ones stay when that fails', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2025-06-27T10:00Z') })
  const fetchBands = vi.spyOn(nonTransactionService, 'getLTPPriceBandMaster').mockImplementation(async () => {
    g.arrLTPPriceBandMaster = [{ symbol: 'SBIN' } as never]
    return { status: true } as never
  })
  await loadPriceBands()
  await loadPriceBands()
  expect(fetchBands).toHaveBeenCalledTimes(1)

  vi.setSystemTime(new Date('2025-06-28T04:00Z'))
  fetchBands.mockRejectedValueOnce(new Error('offline'))
  await loadPriceBands()
  expect(g.arrLTPPriceBandMaster).toHaveLength(1)
  await loadPriceBands()
  await loadPriceBands()
  expect(fetchBands).toHaveBeenCalledTimes(3)
})

test('one restrictive band among several stops all the orders', async () => {
  vi.mocked(askToGoOn).mockResolvedValue(true)
  const outside = (isRestrictive: boolean) => ({
    heading: '',
    check: { valid: false, isRestrictive, errorMsg: '' },
  })
  expect(await confirmPriceBand([outside(false), outside(true)])).toBe(false)
  expect(await confirmPriceBand([outside(false), outside(false)])).toBe(true)
})
