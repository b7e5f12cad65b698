import { expect, test, vi } from 'vitest'
import { toastservice } from '@/core/dialogs'
import { SocketIoServiceService } from '@/feed'
import { alertMessage } from '@/feed/messages/message-types'
import { endAlerts, subscribeAlerts } from './alert-hook'

const getPriceAlerts = vi.hoisted(() => vi.fn())
vi.mock('./loads', () => ({ getPriceAlerts }))

test('of many alerts at once each is told, and the list is read once after them', () => {
  vi.useFakeTimers()
  const tell = vi.spyOn(toastservice, 'showInPile').mockReturnValue(undefined)
  const fire = () => SocketIoServiceService.observer_alerts.next(alertMessage({ triggered: 1 }))
  subscribeAlerts()
  getPriceAlerts.mockClear()
  for (let count = 0; count < 100; count++) fire()
  expect([tell.mock.calls.length, getPriceAlerts.mock.calls.length]).toEqual([100, 0])
  vi.runAllTimers()
  expect(getPriceAlerts).toHaveBeenCalledOnce()

  fire()
  vi.runAllTimers()
  expect(getPriceAlerts).toHaveBeenCalledTimes(2)
  fire()
  endAlerts()
  vi.runAllTimers()
  expect(getPriceAlerts).toHaveBeenCalledTimes(2)
})
