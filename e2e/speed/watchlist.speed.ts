import type { Locator, Page } from '@playwright/test'
import { begin, expect, screen, test } from '../app'
import { heading, names, show } from '../watchlist/steps'
import { openBareList, recordBroadcast } from './bare-list'
import { countFrames, framesText } from './frames'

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

/** Scrolls down once at full speed, then three times slowed four times, and returns the median of those. */
async function measure(page: Page, title: string, firstName: Locator) {
  const fullSpeed = await whileScrolling(page, firstName, 'down', 1)
  console.log(`${title}, scrolling:         ${framesText(fullSpeed)}`)
  const runs = []
  for (const direction of ['up', 'down', 'up'] as const)
    runs.push(await whileScrolling(page, firstName, direction, 4))
  const slowed = runs.toSorted((a, b) => a.perSecond - b.perSecond)[1]!
  console.log(`${title}, four times slower: ${framesText(slowed)}`)
  return { fullSpeed, slowed }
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

test('a list of 200 scrips scrolls at 2,000 updates a second', async ({ page }) => {
  const price = screen(page).locator('.z-price').first()
  await expect(price).not.toHaveText((await price.textContent())!)
  console.log(`watchlist, at rest:           ${framesText(await countFrames(page))}`)
  const list = await measure(page, 'watchlist', names(page).first())

  await openBareList(page, broadcast, 200)
  const updates = () => page.evaluate(() => window.bareUpdates)
  await expect.poll(updates).toBeGreaterThan(2000)
  const [updatesBefore, began] = [await updates(), Date.now()]
  const floor = await measure(page, 'bare page', page.locator('li b').first())
  const load = (((await updates()) - updatesBefore) * 1000) / (Date.now() - began)
  const share = list.slowed.perSecond / floor.slowed.perSecond
  console.log(
    `slowed, the watchlist reaches ${share.toFixed(2)} of the floor, which read ${load.toFixed(0)} updates a second`,
  )

  expect.soft(load, 'the floor carries the same load').toBeGreaterThan(1500)
  expect.soft(Math.round(list.fullSpeed.perSecond)).toBeGreaterThanOrEqual(59)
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
