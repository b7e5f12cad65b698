/*
 * Measures how often a QuoteHolder delivers when frames come fast, late or irregularly. `draw`
 * plays the display: it publishes a price, moves the fake clock, reports a scroll event and then
 * runs the stubbed frame callbacks. The holder's receiver notes the frame number, so deliveries
 * can be compared with the frames drawn.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { watch } from 'vue'
import { clsScripKey } from '@/core/records'
import { g } from '@/core/state'
import { reportScroll } from '@/ui/components/lists/scroll-strain'
import { clsTouchlineResponse } from '../records'
import { QuoteHolder } from './quote-holder'

const scrip = new clsScripKey(1, '1')
const record = Object.assign(new clsTouchlineResponse(), { Scrip: scrip, ClosePrice: '1.00' })
let price = 1
let holder: QuoteHolder
/** The frames in which the screen received a quote. */
let deliveries: number[]

let frameCount = 0
let lastId = 0
const frameCallbacks = new Map<number, FrameRequestCallback>()

/** Draws frames at the given gaps. A new price, and a scroll event if scrolling, precede each frame. */
function draw(gaps: number[], { scrolling = true, quotes = true } = {}) {
  for (const gap of gaps) {
    if (quotes) g.pubsub.publish('MTLRES', Object.assign(record, { LTP: (++price).toFixed(2) }))
    vi.advanceTimersByTime(gap)
    if (scrolling) reportScroll()
    frameCount++
    // Iterates over a copy, so a frame requested by a callback waits for the next draw. A callback
    // that was cancelled meanwhile is skipped, because delete returns false.
    for (const [id, callback] of [...frameCallbacks])
      if (frameCallbacks.delete(id)) callback(performance.now())
  }
}
const times = (count: number, gap: number) => Array<number>(count).fill(gap)
/** A 60 Hz display that begins to miss frames. */
const falling = (count: number) => [...times(2, 17), ...times(count, 40)]

beforeEach(() => {
  // Starts at a full second, since a strained delivery waits for the next multiple of 1000 ms.
  vi.useFakeTimers({ now: 0 })
  vi.stubGlobal('requestAnimationFrame', (callback: FrameRequestCallback) => {
    // Ids start at 1, because beforeNextFrame takes 0 to mean that no frame was requested.
    frameCallbacks.set(++lastId, callback)
    return lastId
  })
  vi.stubGlobal('cancelAnimationFrame', (id: number) => frameCallbacks.delete(id))
  deliveries = []
  holder = new QuoteHolder({}, false)
  holder.want('touchline', [scrip], () => deliveries.push(frameCount))
  holder.resume()
})
afterEach(() => {
  holder.pause()
  // Lets waiting deliveries run out while the frame stubs still exist, so none reaches the next
  // test.
  vi.runAllTimers()
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

test.each([
  ['scrolling at 60 frames', times(120, 17), true],
  ['scrolling with a hiccup each second', [1, 2, 3, 4].flatMap(() => [...times(55, 17), 80]), true],
  ['scrolling on a display that is capped at 30 Hz', times(60, 33), true],
  ['at rest on a slow device', times(60, 50), false],
])('%s: every frame gets the newest price', (_, gaps, scrolling) => {
  draw(gaps, { scrolling })
  expect(deliveries).toHaveLength(gaps.length)
})

test('a scroll that misses frames gets quotes once a second, and the newest 150 ms after it stops', () => {
  const tick = holder.tick(scrip)
  draw(falling(5))
  deliveries = []
  draw(times(80, 40))
  // `falling(5)` ends at 2 × 17 + 5 × 40 = 234 ms and the next 80 frames at 3434 ms. The full
  // seconds 1000, 2000 and 3000 lie between, hence 3.
  expect(deliveries).toHaveLength(3)

  draw([149], { scrolling: false })
  expect(deliveries).toHaveLength(3)
  draw([1], { scrolling: false, quotes: false })
  expect(tick.LTP).toBe(record.LTP)
  deliveries = []
  draw(times(10, 40), { scrolling: false })
  expect(deliveries).toHaveLength(10)
})

test('a device that never reaches 30 frames is strained too', () => {
  draw(times(60, 67))
  expect(deliveries.length).toBeLessThan(10)
})

test('a device that catches up in mid-scroll gets every price again', () => {
  // The 125 fast frames take 2125 ms, which gives the strain time to end before the counting
  // begins.
  draw([...falling(5), ...times(125, 17)])
  deliveries = []
  draw(times(30, 17))
  expect(deliveries).toHaveLength(30)
})

test('under strain a second holder and the end of a tint use the same frames as the quotes', () => {
  const otherFrames: number[] = []
  const other = new QuoteHolder({}, false)
  const tick = holder.tick(scrip)
  draw(falling(12))
  other.want('touchline', [scrip], () => otherFrames.push(frameCount))
  other.resume()
  deliveries = []
  const tintFrames = new Set<number>()
  watch(
    () => tick.BGChangeCSS,
    () => tintFrames.add(frameCount),
    { flush: 'sync' },
  )
  draw(times(70, 40))
  other.pause()
  expect(otherFrames).toEqual(deliveries)
  // An old tint can end and the next begin within one delivery; the set keeps that frame number
  // once.
  expect([...tintFrames]).toEqual(deliveries)
})
