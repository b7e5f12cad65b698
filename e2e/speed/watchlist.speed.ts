import type { Page } from '@playwright/test'
import { begin, expect, test } from '../app'
import { heading, names, show } from '../watchlist/steps'
import { recordBroadcast } from './bare-list'
import { expectSmoothScrolling } from './scrolling'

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
  await expectSmoothScrolling(page, await newDevice(), {
    title: 'watchlist',
    firstName: names(page).first(),
    scrips: 200,
    broadcast,
  })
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
