import type { Page } from '@playwright/test'
import { expect, screen, test } from '../app'
import { begin, heading, names, show } from '../watchlist/steps'
import { countFrames, framesText } from './frames'

/** Down and up again, by a row in every fourth frame, as a finger that keeps flicking. */
const keepScrolling = (page: Page) =>
  screen(page)
    .locator('ion-content')
    .evaluate(async (content: HTMLIonContentElement) => {
      const list = await content.getScrollElement()
      const pixelsPerMillisecond = 1
      const begun = performance.now()
      requestAnimationFrame(function move(now) {
        const length = list.scrollHeight - list.clientHeight
        list.scrollTop = length - Math.abs((((now - begun) * pixelsPerMillisecond) % (2 * length)) - length)
        requestAnimationFrame(move)
      })
    })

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
  await broker.cause('feed', { updatesPerSecond: 2000 })
  await page.waitForTimeout(2000)
})

test('a list of 200 scrips scrolls at 2,000 updates a second', async ({ page }) => {
  const price = screen(page).locator('.z-price').first()
  await expect(price).not.toHaveText((await price.textContent())!)
  console.log(`at rest:           ${framesText(await countFrames(page))}`)
  await keepScrolling(page)
  const scrolling = await countFrames(page)
  console.log(`scrolling:         ${framesText(scrolling)}`)
  const slowed = await countFrames(page, { slowdown: 4 })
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
