import { expect, test, vi } from 'vitest'
import { TransactionService } from '@/services'
import { positions } from './read-positions'

test('a square-off gets positions as they are after the wait for the netting settings, and still in time', async () => {
  vi.useFakeTimers()
  vi.spyOn(TransactionService, 'getIntropConfiguration').mockReturnValue(new Promise(() => {}))
  const ask = vi
    .spyOn(TransactionService, 'getNetPositionAll')
    .mockImplementation(
      () => new Promise((resolve) => setTimeout(resolve, 7000, { status: 'success', data: [] })),
    )
  const read = vi.fn()
  void positions.read().then(read)
  await vi.advanceTimersByTimeAsync(19_000)
  expect(ask).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(11_000)
  expect(read).toHaveBeenCalledWith({ ordinary: expect.anything(), interop: undefined })
})
