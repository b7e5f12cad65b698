import type { Page } from '@playwright/test'
import { begin, expect, screen, test } from '../app'
import { heading, names, show } from '../watchlist/steps'
import { countFrames, framesText } from './frames'

/** Counts the frames while the list is moved on by 1,000 px a second: sixteen new rows in each. */
async function whileScrolling(page: Page, direction: 'down' | 'up', slowdown: number) {
  const first = await names(page).first().textContent()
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
  await expect(names(page).first()).not.toHaveText(first!)
  return frames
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

test.beforeEach(async ({ page, broker }) => {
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
  console.log(`at rest:           ${framesText(await countFrames(page))}`)
  const scrolling = await whileScrolling(page, 'down', 1)
  console.log(`scrolling:         ${framesText(scrolling)}`)
  const slowed = await whileScrolling(page, 'up', 4)
  console.log(`four times slower: ${framesText(slowed)}`)
  expect(Math.round(scrolling.perSecond)).toBeGreaterThanOrEqual(59)
  expect(slowed.perSecond).toBeGreaterThanOrEqual(50)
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
