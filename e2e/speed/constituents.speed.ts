/*
 * Opens an index of 100 shares from the ticker and measures its scrolling under live prices, once
 * as a list and once as a heat map. The ticker's choice is put into storage before the app's
 * scripts run, and the broadcast is recorded from before the start.
 */
import { begin, expect, screen, test } from '../app'
import { recordBroadcast } from './bare-list'
import { expectSmoothScrolling } from './scrolling'

for (const [view, name] of [
  ['List', '.z-name b'],
  ['Heat map', 'article b'],
] as const)
  test(`100 shares of an index scroll with live prices: ${view}`, async ({ page, broker, newDevice }) => {
    const broadcast = recordBroadcast(page)
    // The index that has a hundred, as the user would choose it for the ticker.
    await page.addInitScript(() => {
      const index = { nToken: 26004, nMarketSegmentId: 1, sIndexDesc: 'NIFTY 100' }
      // Stringified twice: the stored value is a JSON string that itself holds the JSON of the
      // array.
      localStorage.setItem('zolt.ZOLT01_indexTicker', JSON.stringify(JSON.stringify([index])))
    })
    await begin(page)
    await screen(page).getByRole('list', { name: 'Indices' }).getByRole('button').first().click()
    await expect(page.getByRole('heading', { name: 'NIFTY 100' })).toBeVisible()
    // Waits until a single screen is left, so that the locators below can't match the one before.
    await expect(screen(page)).toHaveCount(1)
    await screen(page).getByRole('radio', { name: view }).click()
    // For each; only the shares in view are subscribed.
    await broker.cause('feed', { updatesPerSecond: 10 })
    await page.waitForTimeout(2000)

    await expectSmoothScrolling(page, await newDevice(), {
      title: `constituents, ${view}`,
      firstName: screen(page).locator(name).first(),
      scrips: 100,
      broadcast,
      load: 80,
    })
  })
