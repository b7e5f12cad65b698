import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { clsUser } from '@/core/records'
import { Lifespan } from '@/core/screen/lifespan'
import { g } from '@/core/state'
import { AccountData } from './account-data'
import { keepFresh, reportSent, type Subject } from './changes'

vi.spyOn(console, 'error').mockImplementation(() => {})
beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-12-27T05:00:00Z') })
  g.User = new clsUser()
})
const lifespans: Lifespan[] = []
afterEach(() => {
  lifespans.splice(0).forEach((lifespan) => lifespan.finish())
  vi.useRealTimers()
})

function show(subjects: Subject[], load = vi.fn(async () => {})) {
  const lifespan = new Lifespan()
  lifespans.push(lifespan)
  const refresh = keepFresh({ lifespan }, () => subjects, load)
  lifespan.enter()
  return { lifespan, load, refresh }
}
const message = (MessageType: string) => g.pubsub.publish('ONLINE_TRANS_MESSAGE', { MessageType } as never)
const connect = () => {
  g.isSocketIOConnected = false
  g.isSocketIOConnected = true
}

// It comes first: the timer of midnight begins with the first screen.
test('the next day in India changes everything, whether the app was open or not', async () => {
  vi.setSystemTime('2026-12-25T05:00:00Z')
  const { load } = show(['day'])
  await vi.advanceTimersByTimeAsync(14 * 3_600_000)
  expect(load).toHaveBeenCalledOnce()
  vi.setSystemTime('2026-12-27T05:00:00Z')
  g.pubsub.publish('APPRESUME')
  await vi.advanceTimersByTimeAsync(5000)
  expect(load).toHaveBeenCalledTimes(2)
})

test('a burst of events loads once, when the lists show it', async () => {
  const [orders, fills, funds] = [show(['orders']), show(['fills']), show(['funds'])]
  for (let i = 0; i < 50; i++) {
    message(c.VEDI_MESSAGETYPE_ORDER)
    message(c.VEDI_MESSAGETYPE_TRADE)
    await vi.advanceTimersByTimeAsync(20)
  }
  const loads = () => [orders, fills, funds].map(({ load }) => load.mock.calls.length)
  expect(loads()).toEqual([0, 0, 0])
  await vi.advanceTimersByTimeAsync(1000)
  expect(loads()).toEqual([1, 0, 0])
  await vi.advanceTimersByTimeAsync(10_000)
  expect(loads()).toEqual([1, 1, 0])
})

test('an event just before the lists are read is not missed', async () => {
  const { load } = show(['positions'])
  message(c.VEDI_MESSAGETYPE_TRADE)
  await vi.advanceTimersByTimeAsync(900)
  message(c.VEDI_MESSAGETYPE_TRADE)
  await vi.advanceTimersByTimeAsync(100)
  expect(load).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(load).toHaveBeenCalledTimes(2)
})

test('a clock that is set back starts no endless reloading', async () => {
  const { load } = show(['positions'])
  message(c.VEDI_MESSAGETYPE_TRADE)
  vi.setSystemTime(Date.now() - 3_600_000)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(load).toHaveBeenCalledOnce()
})

test('a slow load is left to finish, and then repeated once', async () => {
  const load = vi.fn(() => new Promise<void>((resolve) => setTimeout(resolve, 10_000)))
  const { refresh } = show(['positions'], load)
  const done = refresh()
  for (let i = 0; i < 3; i++) {
    reportSent()
    await vi.advanceTimersByTimeAsync(2500)
  }
  expect(load).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(60_000)
  await done
  expect(load).toHaveBeenCalledTimes(2)
})

test('a load that fails is followed by the one that was due after it; without one the failure counts', async () => {
  const { load, refresh } = show(['positions'])
  const noAnswer = () => new Promise<void>((_, reject) => setTimeout(reject, 20_000, new Error('no answer')))
  load.mockImplementationOnce(noAnswer)
  const both = Promise.allSettled([refresh(), refresh()])
  await vi.advanceTimersByTimeAsync(20_000)
  expect((await both).map(({ status }) => status)).toEqual(['fulfilled', 'fulfilled'])
  expect(load).toHaveBeenCalledTimes(2)
  load.mockRejectedValueOnce(new Error('offline'))
  await expect(refresh()).rejects.toThrow('offline')
  await refresh()
  expect(load).toHaveBeenCalledTimes(4)
})

test('a return of the app loads once, although three signals tell of it', async () => {
  connect()
  await vi.advanceTimersByTimeAsync(5000)
  const { load } = show(['positions'])
  g.pubsub.publish('APPRESUME')
  g.pubsub.publish('NW:SWITCH', true)
  await vi.advanceTimersByTimeAsync(1000)
  connect()
  await vi.advanceTimersByTimeAsync(499)
  expect(load).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(load).toHaveBeenCalledOnce()
})

test('the buying power is unknown from an order on, whoever sent it; a return alone keeps it', async () => {
  show([])
  const after = async (event: () => void) => {
    g.User.totalBuyingPower = 5
    event()
    await vi.advanceTimersByTimeAsync(5000)
    return g.User.totalBuyingPower
  }
  expect(await after(() => message(c.VEDI_MESSAGETYPE_TRADE))).toBeUndefined()
  expect(await after(reportSent)).toBeUndefined()
  expect(await after(() => g.pubsub.publish('APPRESUME'))).toBe(5)
})

test('a covered screen loads nothing', async () => {
  const { lifespan, load } = show(['positions'])
  lifespan.leave()
  reportSent()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(load).not.toHaveBeenCalled()
})

test('shared data is read again only after a change, and the latest request wins', async () => {
  let value = 0
  const request = vi.fn(async () => ++value)
  const data = new AccountData<number>({ name: 'test', subjects: ['holdings'], request, failure: 'Failed.' })
  expect(await Promise.all([data.current(), data.current(), data.read()])).toEqual([1, 1, 2])
  expect(await data.current()).toBe(2)
  reportSent()
  expect(await data.current()).toBe(3)
  // The gateway may need a moment to show it.
  await vi.advanceTimersByTimeAsync(2000)
  expect([await data.current(), await data.current()]).toEqual([4, 4])

  request.mockImplementationOnce(() => new Promise((resolve) => setTimeout(() => resolve(50), 1000)))
  const slow = data.read()
  expect(await data.read()).toBe(5)
  await vi.advanceTimersByTimeAsync(1000)
  expect([await slow, data.loaded]).toEqual([5, { state: 'ready', data: 5 }])

  request.mockRejectedValueOnce(new Error('offline'))
  expect([await data.read(), data.loaded]).toEqual([
    undefined,
    { state: 'failed', data: 5, reason: 'Failed.' },
  ])
})

test("another client starts without it, and a late reply doesn't bring it back", async () => {
  const request = vi.fn(() => new Promise<string>((resolve) => setTimeout(() => resolve('first'), 100)))
  const keep = vi.fn()
  const data = new AccountData<string>({ name: 'test', subjects: ['holdings'], request, keep, failure: '' })
  const reading = data.read()
  g.User = new clsUser()
  await vi.advanceTimersByTimeAsync(100)
  expect([await reading, data.loaded.data, keep.mock.calls.length]).toEqual([undefined, undefined, 0])
})
