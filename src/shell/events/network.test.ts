// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { d, g } from '@/core/state'
import { phone } from '@/platform/simulated/simulated-device'
import { checkNetwork, offlineText } from './network'

const showAtBottom = vi.hoisted(() => vi.fn())
vi.mock('@/core/dialogs', () => ({ toastservice: { showAtBottom, withdraw: vi.fn() } }))

test('a loss of the network is told once, and only a told loss has a return', async () => {
  vi.useFakeTimers()
  const switched = vi.fn()
  g.pubsub.subscribe('NW:SWITCH', switched)
  await checkNetwork()
  await checkNetwork()
  for (const change of [phone.online, phone.offline, phone.offline]) change()
  await vi.advanceTimersByTimeAsync(1000)
  expect([showAtBottom.mock.calls.flat(), switched.mock.calls, d.NetWorkConnected]).toEqual([
    [offlineText],
    [],
    false,
  ])

  phone.online()
  await vi.advanceTimersByTimeAsync(499)
  expect([showAtBottom.mock.lastCall, switched.mock.calls]).toEqual([['You are now online.'], []])
  await vi.advanceTimersByTimeAsync(1)
  expect([switched.mock.calls, d.NetWorkConnected]).toEqual([[[true]], true])
  vi.useRealTimers()
})

test('a network that comes back without a word is noticed', async () => {
  vi.useFakeTimers()
  await checkNetwork()
  phone.offline()
  await vi.advanceTimersByTimeAsync(3000)
  expect(d.NetWorkConnected).toBe(false)
  phone.state.online = true
  await vi.advanceTimersByTimeAsync(3000)
  expect(d.NetWorkConnected).toBe(true)
  vi.useRealTimers()
})
