import type { Locator, Page } from '@playwright/test'
import { expect, screen } from '../app'
import { openBareList, type recordBroadcast } from './bare-list'
import { countFrames, framesText, type Frames } from './frames'

/** Counts the frames while the list scrolls at 1,000 px a second, which is sixteen new rows in each. */
async function whileScrolling(page: Page, firstName: Locator, direction: 'down' | 'up', slowdown: number) {
  const before = await firstName.textContent()
  const browser = await page.context().newCDPSession(page)
  const [frames] = await Promise.all([
    countFrames(page, { seconds: 5, slowdown }),
    browser.send('Input.synthesizeScrollGesture', {
      x: 150,
      y: 400,
      yDistance: direction === 'down' ? -6000 : 6000,
      speed: 1000,
      gestureSourceType: 'mouse',
    }),
  ])
  await expect(firstName).not.toHaveText(before!)
  return frames
}

/** Makes a page transparent while the other is measured, so that the two don't compete for the browser's drawing. */
const setDrawn = (page: Page, isDrawn: boolean) =>
  page.evaluate((opacity) => void (document.documentElement.style.opacity = opacity), isDrawn ? '' : '0')

/** One of the two pages that are compared. It keeps its figures from each turn. */
export function contender(page: Page, title: string, firstName: Locator) {
  const runs: Record<1 | 4, Frames[]> = { 1: [], 4: [] }
  let turns = 0
  return {
    async scroll(slowdown: 1 | 4) {
      await setDrawn(page, true)
      await page.waitForTimeout(300)
      runs[slowdown].push(await whileScrolling(page, firstName, turns++ % 2 ? 'up' : 'down', slowdown))
      await setDrawn(page, false)
    },
    /** Prints the median run and returns its frames a second. */
    median(slowdown: 1 | 4) {
      const all = runs[slowdown]
      const median = all.toSorted((a, b) => a.perSecond - b.perSecond)[Math.floor(all.length / 2)]!
      const pace = slowdown === 1 ? 'scrolling' : 'four times slower'
      const each = all.map((run) => run.perSecond.toFixed(1)).join(', ')
      console.log(`${`${title}, ${pace}:`.padEnd(29)} ${framesText(median)} (${each})`)
      return median.perSecond
    },
  }
}

interface LiveList {
  title: string
  /** The name in the first row that is drawn. */
  firstName: Locator
  /** The number of rows; their prices must change about 2,000 times a second in all. */
  scrips: number
  broadcast: ReturnType<typeof recordBroadcast>
  /** How many updates a second the bare page must read at least; fewer for a list that subscribes only to rows in view. */
  load?: number
}

/** Scrolls a list of live prices and the bare page in turns, prints the frames of both and checks the targets. */
export async function expectSmoothScrolling(
  page: Page,
  barePage: Page,
  { title, firstName, scrips, broadcast, load: wanted = 1500 }: LiveList,
) {
  const price = screen(page).locator('.z-price').first()
  await expect(price).not.toHaveText((await price.textContent())!)
  console.log(`${`${title}, at rest:`.padEnd(29)} ${framesText(await countFrames(page))}`)

  await openBareList(barePage, broadcast, scrips)
  const updates = () => barePage.evaluate(() => window.bareUpdates)
  await expect.poll(updates).toBeGreaterThan(wanted)
  await setDrawn(barePage, false)
  const [updatesBefore, began] = [await updates(), Date.now()]

  // The pages take turns, because the machine's own speed drifts by several frames within a minute.
  const list = contender(page, title, firstName)
  const floor = contender(barePage, 'bare page', barePage.locator('li b').first())
  for (const slowdown of [1, 4, 4, 4, 4, 4] as const) {
    await list.scroll(slowdown)
    await floor.scroll(slowdown)
  }
  const load = (((await updates()) - updatesBefore) * 1000) / (Date.now() - began)
  // The second socket has not displaced the app's.
  const prices = screen(page).locator('.z-price')
  await expect(prices).not.toHaveText(await prices.allTextContents())

  const fullSpeed = list.median(1)
  floor.median(1)
  const share = list.median(4) / floor.median(4)
  console.log(
    `slowed, the ${title} reaches ${share.toFixed(2)} of the floor, which read ${load.toFixed(0)} updates a second`,
  )

  expect.soft(load, 'the floor carries the same load').toBeGreaterThan(wanted)
  expect.soft(Math.round(fullSpeed)).toBeGreaterThanOrEqual(59)
  expect.soft(share).toBeGreaterThanOrEqual(0.9)
}
