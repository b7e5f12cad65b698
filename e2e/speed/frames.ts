import type { Page } from '@playwright/test'

export interface Frames {
  perSecond: number
  /** Milliseconds between the two frames that lay furthest apart. */
  longestGap: number
  /** Which part of the time the page's main thread was at work, from 0 to 1. */
  busy: number
}

interface Options {
  seconds?: number
  /** 4 simulates a processor that is four times slower. */
  slowdown?: number
}

const frameTimes = (milliseconds: number) =>
  new Promise<number[]>((resolve) => {
    const times: number[] = []
    requestAnimationFrame(function count(time) {
      times.push(time)
      if (time - times[0]! < milliseconds) requestAnimationFrame(count)
      else resolve(times)
    })
  })

/** Counts the frames that a page draws. To scroll meanwhile, await this only afterwards. */
export async function countFrames(page: Page, { seconds = 5, slowdown = 1 }: Options = {}): Promise<Frames> {
  const browser = await page.context().newCDPSession(page)
  const clocks = async () => {
    const { metrics } = await browser.send('Performance.getMetrics')
    const read = (name: string) => metrics.find((metric) => metric.name === name)!.value
    return { worked: read('TaskDuration'), now: read('Timestamp') }
  }
  await browser.send('Performance.enable')
  await browser.send('Emulation.setCPUThrottlingRate', { rate: slowdown })
  const before = await clocks()
  const times = await page.evaluate(frameTimes, seconds * 1000)
  const after = await clocks()
  await browser.send('Emulation.setCPUThrottlingRate', { rate: 1 })
  await browser.detach()

  const gaps = times.slice(1).map((time, at) => time - times[at]!)
  return {
    perSecond: (gaps.length * 1000) / (times.at(-1)! - times[0]!),
    longestGap: Math.max(...gaps),
    busy: (after.worked - before.worked) / (after.now - before.now),
  }
}

export const framesText = ({ perSecond, longestGap, busy }: Frames) =>
  `${perSecond.toFixed(1)} frames a second, longest gap ${longestGap.toFixed(0)} ms, busy ${(busy * 100).toFixed(0)}%`

/** The bytes that the page's scripts hold on to, once the garbage is gone. */
export async function heapBytes(page: Page) {
  const browser = await page.context().newCDPSession(page)
  await browser.send('HeapProfiler.collectGarbage')
  const { usedSize } = await browser.send('Runtime.getHeapUsage')
  await browser.detach()
  return usedSize
}
