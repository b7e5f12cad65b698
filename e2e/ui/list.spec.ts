import type { Page } from '@playwright/test'
import { expect, test } from '../script-errors'
import { drag } from './drag'

async function open(page: Page, params: { pageSize: number; total: number }) {
  await page.goto('/')
  await page.evaluate((params) => window.harness.root('list', params), params)
  await expect(row(page, 0)).toBeVisible()
}
const row = (page: Page, at: number) => page.getByText(`Row ${at}`, { exact: true })
const lastLogged = (page: Page) => page.evaluate(() => window.harness.log.at(-1))

test('a long list renders the rows in view, reports their range, and loads more at its end', async ({
  page,
}) => {
  await open(page, { pageSize: 500, total: 1000 })
  await expect.poll(() => lastLogged(page)).toMatch(/^0 to 1\d$/)
  await expect(async () => {
    await page.locator('ion-content').evaluate((content: HTMLIonContentElement) => content.scrollToBottom(0))
    await expect(row(page, 999)).toBeInViewport({ timeout: 500 })
  }).toPass()
  await expect.poll(() => lastLogged(page)).toMatch(/^98\d to 999$/)
  expect(await page.getByRole('listitem').count()).toBeLessThan(30)
})

test('short pages are loaded until the screen is full; pulling down refreshes', async ({ page }) => {
  await open(page, { pageSize: 3, total: 300 })
  await expect(row(page, 12)).toBeInViewport()
  await expect(page.getByLabel('Loading more')).toHaveCount(0)

  await drag(page, [195, 100], [195, 600])
  await expect.poll(() => page.evaluate(() => window.harness.log)).toContain('refreshed')
  await expect(page.locator('ion-refresher')).not.toHaveClass(/refresher-active/)
})

test('away from its ends a list draws a constant number of rows, which cover the view', async ({ page }) => {
  await open(page, { pageSize: 500, total: 500 })
  const steps = await page.locator('ion-content').evaluate(async (content: HTMLIonContentElement) => {
    const scroller = await content.getScrollElement()
    const steps = []
    for (let top = 1000; top < 2600; top += 23) {
      scroller.scrollTop = top
      for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame)
      const rows = [...content.querySelectorAll('li')].map((row) => row.getBoundingClientRect())
      steps.push({ count: rows.length, covers: rows[0]!.top <= 0 && rows.at(-1)!.bottom >= innerHeight })
    }
    return steps
  })
  expect(steps.every(({ covers }) => covers)).toBe(true)
  // The first steps find out how many rows can be in view.
  expect(new Set(steps.slice(20).map(({ count }) => count)).size).toBe(1)
})

test('on a device that misses frames the rows cover the view in every frame, also after a jump', async ({
  page,
}) => {
  await open(page, { pageSize: 500, total: 500 })
  const blankAt = await page.locator('ion-content').evaluate(async (content: HTMLIonContentElement) => {
    const scroller = await content.getScrollElement()
    const blankAt = []
    const steps = [40, 150, -150, 700, -400].flatMap((step) => Array<number>(10).fill(step))
    for (const step of [1000, 10, 10, ...steps]) {
      scroller.scrollTop += step
      await new Promise(requestAnimationFrame)
      const rows = [...content.querySelectorAll('li')].map((row) => row.getBoundingClientRect())
      if (rows[0]!.top > 0 || rows.at(-1)!.bottom < innerHeight) blankAt.push(scroller.scrollTop)
      const lateAt = performance.now() + 70
      while (performance.now() < lateAt);
    }
    return blankAt
  })
  expect(blankAt).toEqual([])
})

test('a list that is left during a pull raises no script error', async ({ page }) => {
  for (const distance of [60, 110, 300]) {
    await open(page, { pageSize: 20, total: 20 })
    await drag(page, [195, 200], [195, 200 + distance])
    await page.evaluate(() => window.harness.root('plain'))
    await expect(page.locator('ion-refresher')).toHaveCount(0)
    // The longest animation of a pull.
    await page.waitForTimeout(600)
  }
})
