import { expect, test, vi } from 'vitest'
import { oneAtATime } from '../one-at-a-time'
import { passes } from './objection'
import * as toastservice from './toast-service'

const current = vi.hoisted(() => ({ value: { name: 'spread-orderentry' } }))
vi.mock('@/ui/stack', async (original) => ({ ...(await original<object>()), current }))

test('an objection is withdrawn by the next try, also on another screen', () => {
  const show = vi.spyOn(toastservice, 'showWithButton').mockReturnValue(undefined)
  const withdraw = vi.spyOn(toastservice, 'withdraw').mockReturnValue(undefined)
  expect(passes('Enter a price')).toBe(false)
  expect([show.mock.calls.length, withdraw.mock.calls.length]).toEqual([1, 0])
  current.value = { name: 'orderentry' }
  expect(passes(undefined)).toBe(true)
  expect(withdraw).toHaveBeenCalledExactlyOnceWith('Enter a price')
})

test('the reason why an attempt failed is withdrawn by the next one, and by nothing else', async () => {
  const withdraw = vi.spyOn(toastservice, 'withdraw').mockReturnValue(undefined)
  const once = oneAtATime(vi.fn())
  passes(undefined)
  withdraw.mockClear()
  await once(async () => 'No such scheme')
  await oneAtATime()(async () => {})
  passes(undefined)
  expect(withdraw).not.toHaveBeenCalled()
  void once(() => new Promise(() => {}))
  expect(withdraw).toHaveBeenCalledExactlyOnceWith('No such scheme')
})
