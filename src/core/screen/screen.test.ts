// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { createApp, h, watchEffect } from 'vue'
import { g } from '@/core/state'
import {
  faults,
  make,
  Model,
  reportOnce,
  safely,
  Screen,
  silenceReportedFaults,
  useScreen,
  type Fault,
} from '.'

const report = vi.spyOn(faults, 'report').mockImplementation(() => {})
afterEach(() => report.mockClear())
const reported = () => report.mock.calls.map(([{ cls, method }]: [Fault]) => `${cls}.${method}`)

class Filter extends Model {
  text = ''
  constructor(readonly page: Orders) {
    super()
  }
  clear() {
    this.text = ''
  }
}

class Orders extends Screen<{ tab?: string }> {
  tab = this.params.tab ?? 'normal'
  /**
   * Field initialisers run after `Model` has returned its reactive proxy, so `this` is that proxy
   * here, and changes made through `filter.page` are seen too.
   */
  readonly filter = new Filter(this)
  count = 0

  /**
   * A function held in a field is not on the prototype, so `Model` neither guards nor binds it;
   * the arrow still captures the reactive object.
   */
  load = async () => {
    await Promise.resolve()
    this.count = 3
  }
  break() {
    throw new Error('broken')
  }
  async breakLater() {
    await Promise.resolve()
    this.break()
  }
  async request() {
    // A text cannot go into the WeakSet of reported objects, so this exercises the other path,
    // which compares values within one second.
    throw 'refused'
  }
  async send() {
    await this.request()
    this.count++
  }
  breakInCallbacks() {
    // `break` is guarded and `after` wraps it in `safely` as well; the second report of the same
    // error is dropped.
    this.after(0, this.break)
    this.listen('CLEAR_FILTER', this.breakLater)
  }
  late() {
    this.after(0, () => (this.count = -1))
  }
}

test('a field that a late response sets is reactive, also in a nested model', async () => {
  const page = make(Orders, { params: { tab: 'gtd' } })
  const seen: unknown[] = []
  // With a synchronous flush each assignment adds its own entry; batched, the quick change to
  // 'REL' and back would go unseen.
  watchEffect(() => seen.push([page.tab, page.count, page.filter.text]), { flush: 'sync' })
  await page.load()
  page.filter.page.filter.text = 'REL'
  page.filter.clear()
  expect(seen).toEqual([
    ['gtd', 0, ''],
    ['gtd', 3, ''],
    ['gtd', 3, 'REL'],
    ['gtd', 3, ''],
  ])
})

test('a failure reaches every caller and is reported once, where it happened', async () => {
  const page = make(Orders)
  expect(() => page.break()).toThrow('broken')
  await expect(page.breakLater()).rejects.toThrow('broken')
  await expect(page.send()).rejects.toBe('refused')
  expect(page.count).toBe(0)
  expect(reported()).toEqual(['Orders.break', 'Orders.break', 'Orders.request'])
})

// The test run fails on an unhandled rejection or an uncaught error.
test('a failure that nobody waits for is reported and raises nothing', async () => {
  const page = make(Orders)
  void page.breakLater()
  page.breakInCallbacks()
  g.pubsub.publish('CLEAR_FILTER')
  // One from the direct call, one from the timer and one from the listener.
  await vi.waitFor(() => expect(reported()).toEqual(Array(3).fill('Orders.break')))
  // The listener was started before the screen was shown, so it would stay on the shared
  // `g.pubsub` until `finish`.
  page.lifespan.finish()
})

test('a failing hook or call in the template leaves the view standing, and a failing tap is reported once', async () => {
  class Broken extends Orders {
    onCreate() {
      this.break()
    }
    onWillLeave() {
      this.break()
    }
  }
  let page!: Broken
  const app = createApp({
    setup() {
      page = useScreen(Broken)
      return () => h('button', { onClick: page.breakLater }, ['Orders', page.break() as undefined])
    },
  })
  // Vue passes the rejected promise of the click handler here; it carries the error that `break`
  // has reported, so nothing is added.
  app.config.errorHandler = (error) => reportOnce({ cls: 'app', method: 'handler', error })
  const root = document.createElement('div')
  app.mount(root)
  expect(root.textContent).toBe('Orders')
  root.querySelector('button')!.click()
  await new Promise((resolve) => setTimeout(resolve))
  app.unmount()
  expect(page.lifespan.phase).toBe('gone')
  // One each from `onCreate`, the render, the tap and `onWillLeave`.
  expect(reported()).toEqual(Array(4).fill('Orders.break'))
})

test('only a reported failure is kept from the browser as uncaught', () => {
  const target = new EventTarget()
  silenceReportedFaults(target as Window)
  // `dispatchEvent` returns false once a listener has prevented the default, so true means that
  // the failure still counts as uncaught.
  const isUncaught = (reason: Error) =>
    target.dispatchEvent(Object.assign(new Event('unhandledrejection', { cancelable: true }), { reason }))
  const error = new Error('broken')
  expect(isUncaught(error)).toBe(true)
  reportOnce({ cls: 'Orders', method: 'load', error })
  expect(isUncaught(error)).toBe(false)
})

test('safely returns the neutral value, now or later', async () => {
  const fail = () => {
    throw new Error('broken')
  }
  expect(safely('clsExchManager', 'getOrderType', 0, fail)).toBe(0)
  await expect(safely('clsExchManager', 'load', [], async () => fail())).resolves.toEqual([])
  expect(safely('clsExchManager', 'getOrderType', 0, () => 5)).toBe(5)
  expect(reported()).toEqual(['clsExchManager.getOrderType', 'clsExchManager.load'])
})

test('a late response starts no timer in a screen that has been left', async () => {
  const page = make(Orders)
  page.lifespan.enter()
  page.lifespan.leave()
  // `begin` returns an empty function while the phase is 'left', so no timer is set; after `enter`
  // the same call works.
  page.late()
  await new Promise((resolve) => setTimeout(resolve, 5))
  expect(page.count).toBe(0)
  page.lifespan.enter()
  page.late()
  await new Promise((resolve) => setTimeout(resolve, 5))
  expect(page.count).toBe(-1)
})

test('what closes by itself waits until the user is back in the app and has had the time to read it', () => {
  vi.useFakeTimers()
  const page = make(Orders)
  const close = vi.fn()
  page.lifespan.afterReading(5000, close)
  vi.advanceTimersByTime(4000)
  // The timer runs out at 5000 ms, during the pause, and closes nothing; `APPRESUME` then starts a
  // full 5000 ms, so 4999 is still too early.
  g.isPause = true
  vi.advanceTimersByTime(60_000)
  g.isPause = false
  g.pubsub.publish('APPRESUME')
  vi.advanceTimersByTime(4999)
  expect(close).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  // Closing has ended the subscription, so this restarts nothing.
  g.pubsub.publish('APPRESUME')
  page.lifespan.afterReading(5000, close)
  page.lifespan.finish()
  g.pubsub.publish('APPRESUME')
  vi.advanceTimersByTime(5000)
  expect(close).toHaveBeenCalledOnce()
  vi.useRealTimers()
})

test('a method that is passed on stays bound to its screen', async () => {
  const page = make(Orders)
  // `Model` puts a bound copy of the method on the instance, so destructuring does not lose
  // `this`.
  const { breakLater } = page
  page.filter.text = 'x'
  const { clear } = page.filter
  clear()
  expect(page.filter.text).toBe('')
  await expect(breakLater()).rejects.toThrow('broken')
})
