/*
 * Holds the funds screens to two limits. compareOpening opens the funds home and an empty screen
 * in turns and returns the ratio of their median times until usable. The report of movements
 * scrolls in turns with a watchlist on a second device, each through its own contender, which
 * keeps its runs until median reads them.
 */
import { begin, expect, openMenu, screen, tap, test } from '../app'
import { act, menuEntry, openFunds } from '../funds/steps'
import { names, show } from '../watchlist/steps'
import { compareOpening } from './opening'
import { contender } from './scrolling'

test('the funds home shows kept figures within 1.5 times the opening of an empty screen', async ({
  signedIn: page,
  broker,
}) => {
  // Visited once before the delay is set, so that there are figures to keep.
  await openFunds(page)
  await tap(screen(page), 'Back')
  // With slow responses, only kept figures can be on show in time.
  await broker.cause('fault', { call: 'WiseBalance', delay: 3000 })
  const ratio = await compareOpening(page, 'the funds home', {
    before: () => openMenu(page),
    button: menuEntry(page),
    ready: '#btnfundChart',
    text: /\d/,
  })
  expect(ratio).toBeLessThanOrEqual(1.5)
})

test('a report of 1,000 rows scrolls as the watchlist does', async ({ page, broker, newDevice }) => {
  await broker.cause('scenario', { userId: 'ZOLT02', name: 'many-movements', count: 1000 })
  await begin(page, 'ZOLT02')
  await openFunds(page)
  await act(page, 'Recent Transactions')
  await tap(page, 'Filter')
  await tap(page, 'Last 6 Months')
  await tap(page, 'Apply')
  const rows = screen(page).locator('.z-rows')
  const scroller = screen(page).locator('ion-content .inner-scroll')
  // The list must be over 50,000 px tall before the gestures of 6,000 px start, or a list that is
  // still filling would be measured.
  await expect.poll(() => scroller.evaluate(({ scrollHeight }) => scrollHeight)).toBeGreaterThan(1000 * 50)

  const other = await newDevice()
  await begin(other)
  await show(other, 'TWO HUNDRED')

  const report = contender(page, 'report', rows.locator('.z-row').first())
  const watchlist = contender(other, 'watchlist', names(other).first())
  for (const slowdown of [1, 4, 4, 4, 4, 4] as const) {
    await report.scroll(slowdown)
    await watchlist.scroll(slowdown)
  }
  const fullSpeed = report.median(1)
  // Called for the line it prints: only the report has to reach 59 frames a second.
  watchlist.median(1)
  const share = report.median(4) / watchlist.median(4)
  console.log(`slowed, the report reaches ${share.toFixed(2)} of the watchlist`)
  expect.soft(Math.round(fullSpeed)).toBeGreaterThanOrEqual(59)
  expect.soft(share).toBeGreaterThanOrEqual(0.9)
})
