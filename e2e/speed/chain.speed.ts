/*
 * Compares the scrolling of a long option chain with that of a watchlist, each on a device of its
 * own under the same feed. Both pages are made ready first, then scrolled in alternation, and the
 * medians of the slowed runs are divided to give the chain's share.
 */
import { begin, expect, screen, tap, test } from '../app'
import { contracts, openChainFromTabBar } from '../derivatives/steps'
import { names, show } from '../watchlist/steps'
import { contender } from './scrolling'

test('a chain of 121 strikes with live greeks scrolls as the watchlist does', async ({
  page,
  broker,
  newDevice,
}) => {
  // On each side of the spot price, so all are listed from the start.
  await broker.cause('setting', { key: 'APP_OPTIONCHAIN_SCRIP_COUNT', value: '121' })
  const other = await newDevice()
  await begin(other)
  await show(other, 'TWO HUNDRED')

  await begin(page)
  await openChainFromTabBar(page)
  await tap(page, 'Calls')
  await screen(page).getByRole('radio', { name: 'Greeks' }).click()
  await broker.cause('feed', { updatesPerSecond: 10 })
  const greeks = contracts(page).locator('.is-greeks').filter({ hasText: /\d/ })
  await expect(greeks.first()).toBeVisible()
  // Waits until the texts differ from a snapshot of themselves, which proves that the greeks are
  // ticking before anything is measured.
  await expect(greeks).not.toHaveText(await greeks.allTextContents())
  const list = screen(page).getByRole('group', { name: 'Strikes' })
  await list.evaluate((element) => (element.scrollTop = 0))

  // The pages take turns, because the machine's own speed drifts by several frames within a minute.
  const chain = contender(page, 'option chain', contracts(page).first().locator('b.z-chain-strike'))
  const watchlist = contender(other, 'watchlist', names(other).first())
  // One round at full speed, then five at a quarter of it, so median(4) rests on five runs for
  // each page.
  for (const slowdown of [1, 4, 4, 4, 4, 4] as const) {
    await chain.scroll(slowdown)
    await watchlist.scroll(slowdown)
  }

  const fullSpeed = chain.median(1)
  watchlist.median(1)
  const share = chain.median(4) / watchlist.median(4)
  console.log(`slowed, the option chain reaches ${share.toFixed(2)} of the watchlist`)
  // Rounded first, so 58.5 frames a second still passes.
  expect.soft(Math.round(fullSpeed)).toBeGreaterThanOrEqual(59)
  expect.soft(share).toBeGreaterThanOrEqual(0.9)
})
