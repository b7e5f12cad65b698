import { expect, test, vi } from 'vitest'
import { passes } from './objection'
import * as toastservice from './toast-service'

const current = vi.hoisted(() => ({ value: { name: '' } }))
vi.mock('@/ui/stack', async (original) => ({ ...(await original<object>()), current }))

test('an objection is withdrawn by the next try on its screen, and by no other form', () => {
  const show = vi.spyOn(toastservice, 'showWithButton').mockReturnValue(undefined)
  const withdraw = vi.spyOn(toastservice, 'withdraw').mockReturnValue(undefined)
  const tryOn = (name: string, objection?: string) => {
    current.value = { name }
    return passes(objection)
  }
  expect(tryOn('orderentry', 'Enter a price')).toBe(false)
  expect(tryOn('fundsadd')).toBe(true)
  expect([show.mock.calls.length, withdraw.mock.calls.length]).toEqual([1, 0])
  expect(tryOn('orderentry')).toBe(true)
  expect(withdraw).toHaveBeenCalledExactlyOnceWith('Enter a price')
})
