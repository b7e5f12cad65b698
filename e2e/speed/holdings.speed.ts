/*
 * Gives one account 500 holdings and 200 positions, raises the feed to 500 × 4 = 2,000 updates a
 * second, and leaves the scrolling and its limits to expectSmoothScrolling, which also scrolls a
 * bare page that is given the recorded broadcast.
 */
import { begin, expect, test } from '../app'
import { card, names, openPortfolio } from '../portfolio/steps'
import { recordBroadcast } from './bare-list'
import { expectSmoothScrolling } from './scrolling'

test('500 holdings scroll with live totals at 2,000 updates a second', async ({
  page,
  broker,
  newDevice,
}) => {
  // The 200 positions are among these shares, and are valued behind the Holdings tab.
  await broker.cause('scenario', { userId: 'ZOLT01', name: 'many-positions', count: 200 })
  await broker.cause('scenario', { userId: 'ZOLT01', name: 'many-holdings', count: 500 })
  const broadcast = recordBroadcast(page)
  await begin(page)
  await openPortfolio(page)
  await expect(card(page)).toContainText('500 holdings')
  // For each of the 500.
  await broker.cause('feed', { updatesPerSecond: 4 })
  await page.waitForTimeout(2000)
  // The text is read once and then polled until it differs, so totals that stand still fail here,
  // before anything is measured.
  await expect(card(page)).not.toHaveText((await card(page).textContent())!)

  await expectSmoothScrolling(page, await newDevice(), {
    title: 'holdings list',
    firstName: names(page).first(),
    scrips: 500,
    broadcast,
  })
})
