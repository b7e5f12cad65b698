/*
 * Walks through the main screens again and again and compares heap and watched prices with those
 * after the first round. goRound starts and ends at the watchlist, which is what allows it to be
 * repeated, and leave closes the quote and the ticket on the way. The page reports its heap, while
 * the broker is asked what is on the feed.
 */
import type { Page } from '@playwright/test'
import { back, expect, screen, test, type Broker } from '../app'
import { openOrders } from '../orderbook/steps'
import { openCard, openTicket } from '../orderentry/ticket-steps'
import { openPortfolio } from '../portfolio/steps'
import { row } from '../watchlist/steps'
import { heapBytes } from './frames'

// What a client leaves must be gone: its memory, and its prices on the feed.

const rounds = 50
/**
 * In bytes, for all the later rounds together: 5 MB over 49 rounds is about 100 kB for each.
 */
const allowedGrowth = 5e6

async function leave(page: Page) {
  await page.evaluate(() => window.bench.settled())
  await back(page)
  await expect(row(page, 'RELIANCE').first()).toBeVisible()
  // The row alone could be visible while the closed screen is still there; a single match shows
  // that the other has gone.
  await expect(screen(page)).toHaveCount(1)
}

async function goRound(page: Page) {
  await openCard(page, 'RELIANCE')
  await page.getByRole('button', { name: 'Scrip details' }).first().click()
  await expect(screen(page).locator('.overview table[aria-label=Bids] .p').first()).toHaveText(/\d/)
  await leave(page)
  await openTicket(page, 'RELIANCE')
  await leave(page)
  await openOrders(page)
  await openPortfolio(page)
  await screen(page).getByRole('link', { name: 'Market' }).click()
  await expect(screen(page).locator('#dvIndices article').first()).toHaveText(/\d/)
  await screen(page).getByRole('link', { name: 'Watchlist' }).click()
  await expect(row(page, 'RELIANCE').first()).toBeVisible()
  await page.evaluate(() => window.bench.settled())
}

const watched = async ({ url }: Broker) => (await fetch(`${url}/control/watched?userId=ZOLT01`)).json()

// Each round takes about five seconds.
test.setTimeout(600_000)
test('after 50 rounds through the main screens, heap and feed hold what they held after the first', async ({
  signedIn: page,
  broker,
}) => {
  // The first round loads code and fills what is kept for good, so the baseline is taken after it.
  await goRound(page)
  // Scrips with events are asked for after the list has been drawn.
  await page.waitForTimeout(3000)
  const heap = await heapBytes(page)
  const prices = await watched(broker)
  // Starts at 1 because one round is done: 49 more make 50.
  for (let round = 1; round < rounds; round++) await goRound(page)
  const growth = (await heapBytes(page)) - heap
  console.log(
    `${rounds} rounds: the heap grew by ${(growth / 1e6).toFixed(1)} MB from ${(heap / 1e6).toFixed(1)} MB; on the feed ${JSON.stringify(prices)}`,
  )
  expect.soft(growth).toBeLessThan(allowedGrowth)
  // Polled, since the page may give up its last prices a moment after the round has ended.
  await expect.poll(() => watched(broker)).toEqual(prices)
})
