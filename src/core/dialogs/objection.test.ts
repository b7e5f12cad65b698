import { expect, test, vi } from 'vitest'
import { passes } from './objection'
import * as toastservice from './toast-service'

test('an objection is closed by the next try', () => {
  const close = vi.fn(() => Promise.resolve())
  vi.spyOn(toastservice, 'showWithButton').mockReturnValue({ close } as never)
  expect(passes('Enter a price')).toBe(false)
  expect(close).not.toHaveBeenCalled()
  expect(passes(undefined)).toBe(true)
  expect(close).toHaveBeenCalledOnce()
})
