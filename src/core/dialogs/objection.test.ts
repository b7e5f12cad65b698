import { expect, test, vi } from 'vitest'
import { objections } from './objection'
import * as toastservice from './toast-service'

test('an objection is withdrawn by the next try of its form, and by no other form', () => {
  const show = vi.spyOn(toastservice, 'showWithButton').mockReturnValue(undefined)
  const withdraw = vi.spyOn(toastservice, 'withdraw').mockReturnValue(undefined)
  const [passes, otherPasses] = [objections(), objections()]
  expect(passes('Enter a price')).toBe(false)
  expect(otherPasses(undefined)).toBe(true)
  expect([show.mock.calls.length, withdraw.mock.calls.length]).toEqual([1, 0])
  expect(passes(undefined)).toBe(true)
  expect(withdraw).toHaveBeenCalledExactlyOnceWith('Enter a price')
})
