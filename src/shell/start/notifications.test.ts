import { expect, test, vi } from 'vitest'
import { g } from '@/core/state'
import { app } from '@/platform/app'
import { push } from '@/platform/push'
import { phone } from '@/platform/simulated/simulated-device'
import { notificationPluginInitialize } from './notifications'

test('Android asks for notifications when the first screen is there and nothing else is asked or typed', async () => {
  vi.useFakeTimers()
  phone.state.allowsPush = false
  const ask = vi.spyOn(push, 'ask')
  void notificationPluginInitialize()
  const moments: [what: string, happens: () => unknown][] = [
    ['the opening picture is still there', () => {}],
    ['the question for the position comes with the first screen', () => app.hideSplash().then(phone.pause)],
    ['the user answers and types', () => [phone.resume(), (g.isKeyBoardOpen = true)]],
    ["the finger's dialog takes the keyboard", () => [phone.pause(), (g.isKeyBoardOpen = false)]],
  ]
  for (const [what, happens] of moments) {
    await happens()
    await vi.advanceTimersByTimeAsync(20_000)
    expect(ask, what).not.toHaveBeenCalled()
  }
  phone.resume()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(ask).toHaveBeenCalledOnce()
})

test('Android does not ask under a question that was open before', async () => {
  vi.resetModules()
  const { phone } = await import('@/platform/simulated/simulated-device')
  const { app } = await import('@/platform/app')
  const { push } = await import('@/platform/push')
  const { notificationPluginInitialize } = await import('./notifications')
  phone.state.allowsPush = false
  const ask = vi.spyOn(push, 'ask')
  await app.hideSplash()
  phone.pause()
  void notificationPluginInitialize()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(ask).not.toHaveBeenCalled()
  phone.resume()
  await vi.advanceTimersByTimeAsync(5000)
  expect(ask).toHaveBeenCalledOnce()
})
