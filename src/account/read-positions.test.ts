import { expect, test, vi } from 'vitest'
import { TransactionService } from '@/services'
import { positions } from './read-positions'

test('slow positions still come in time for a square-off when the netting settings stay away', async () => {
  vi.useFakeTimers()
  vi.spyOn(TransactionService, 'getIntropConfiguration').mockImplementation(
    () => new Promise((_, reject) => setTimeout(reject, 25_000)),
  )
  vi.spyOn(TransactionService, 'getNetPositionAll').mockImplementation(
    () => new Promise((resolve) => setTimeout(resolve, 7000, { status: 'success', data: [] })),
  )
  const read = vi.fn()
  void positions.read().then(read)
  await vi.advanceTimersByTimeAsync(30_000)
  expect(read).toHaveBeenCalledWith({ ordinary: expect.anything(), interop: undefined })
})
