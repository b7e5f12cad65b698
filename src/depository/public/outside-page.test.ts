// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { fakePage } from '../screen/testing/fake-depository'
import { openAndPoll } from './outside-page'

beforeEach(() => void vi.useFakeTimers())

test('polling goes on while the script fails or finds nothing, and ends with the first value', async () => {
  const page = fakePage()
  page.run.mockRejectedValueOnce(new Error('loading')).mockResolvedValueOnce(null).mockResolvedValueOnce(' ')
  const outcome = openAndPoll('https://pay.test', 'script', { closeAfter: 1500 })
  await page.finish(' PAID ')
  expect(await outcome).toEqual({ state: 'value', value: 'PAID' })
  expect(page.close).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1500)
  expect([page.close.mock.calls.length, vi.getTimerCount()]).toEqual([1, 0])
})

test('the signal closes the page and stops the timer', async () => {
  const page = fakePage()
  const leaving = new AbortController()
  const outcome = openAndPoll('https://pay.test', 'script', { signal: leaving.signal })
  await vi.advanceTimersByTimeAsync(200)
  leaving.abort()
  expect([await outcome, page.close.mock.calls.length, vi.getTimerCount()]).toEqual([
    { state: 'closed' },
    1,
    0,
  ])
})

test('an empty address opens nothing', async () => {
  const page = fakePage()
  expect([await openAndPoll('', 'script'), page.urls]).toEqual([{ state: 'unopened' }, []])
})
