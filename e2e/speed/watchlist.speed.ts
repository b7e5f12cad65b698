import type { Locator, Page } from '@playwright/test'
import { begin, expect, screen, test } from '../app'
import { heading, names, show } from '../watchlist/steps'
import { openBareList, recordBroadcast } from './bare-list'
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
function contender(page: Page, title: string, firstName: Locator) {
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

/** Milliseconds from the tap on a list until the frame with its first row has been drawn. */
async function switchTo(page: Page, list: string, firstRow: string) {
  await heading(page).getByRole('button').click()
  const choice = page.getByRole('radio', { name: list, exact: true })
  await choice.click({ trial: true })
  const taken = await choice.evaluate(async (button: HTMLElement, wanted) => {
    const begun = performance.now()
    button.click()
    do await new Promise(requestAnimationFrame)
    while (document.querySelector('#btnWatch b')?.textContent !== wanted)
    await new Promise((drawn) => setTimeout(drawn))
    return performance.now() - begun
  }, firstRow)
  await expect(choice).toBeHidden()
  return taken
}

let broadcast: ReturnType<typeof recordBroadcast>

test.beforeEach(async ({ page, broker }) => {
  broadcast = recordBroadcast(page)
  await begin(page)
  await page.waitForTimeout(1500)
  await show(page, 'TWO HUNDRED')
  // For each of the 200.
  await broker.cause('feed', { updatesPerSecond: 10 })
  await page.waitForTimeout(2000)
})

test('a list of 200 scrips scrolls at 2,000 updates a second', async ({ page, newDevice }) => {
  const price = screen(page).locator('.z-price').first()
  await expect(price).not.toHaveText((await price.textContent())!)
  console.log(`watchlist, at rest:           ${framesText(await countFrames(page))}`)

  const barePage = await newDevice()
  await openBareList(barePage, broadcast, 200)
  const updates = () => barePage.evaluate(() => window.bareUpdates)
  await expect.poll(updates).toBeGreaterThan(2000)
  await setDrawn(barePage, false)
  const [updatesBefore, began] = [await updates(), Date.now()]

  // The pages take turns, because the machine's own speed drifts by several frames within a minute.
  const list = contender(page, 'watchlist', names(page).first())
  const floor = contender(barePage, 'bare page', barePage.locator('li b').first())
  for (const slowdown of [1, 4, 4, 4, 4, 4] as const) {
    await list.scroll(slowdown)
    await floor.scroll(slowdown)
  }
  const load = (((await updates()) - updatesBefore) * 1000) / (Date.now() - began)
  // The second socket has not displaced the app's.
  const priceInView = screen(page).locator('.z-price').nth(8)
  await expect(priceInView).not.toHaveText((await priceInView.textContent())!)

  const fullSpeed = list.median(1)
  floor.median(1)
  const share = list.median(4) / floor.median(4)
  console.log(
    `slowed, the watchlist reaches ${share.toFixed(2)} of the floor, which read ${load.toFixed(0)} updates a second`,
  )

  expect.soft(load, 'the floor carries the same load').toBeGreaterThan(1500)
  expect.soft(Math.round(fullSpeed)).toBeGreaterThanOrEqual(59)
  expect.soft(share).toBeGreaterThanOrEqual(0.9)
})

test('a list that is known shows its rows within 100 ms', async ({ page }) => {
  const first = (await names(page).first().textContent())!
  await show(page, 'BANKS')
  await expect(names(page).first()).toHaveText('HDFCBANK')
  const times: number[] = []
  for (let round = 0; round < 5; round++) {
    times.push(await switchTo(page, 'TWO HUNDRED', first))
    await switchTo(page, 'BANKS', 'HDFCBANK')
  }
  console.log(`to 200 scrips: ${times.map(Math.round).join(', ')} ms`)
  expect(times.toSorted((a, b) => a - b)[2]).toBeLessThan(100)
})
