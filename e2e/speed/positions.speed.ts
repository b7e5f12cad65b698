/*
 * Takes 200 positions through the same comparison as the other live lists. With fewer rows each
 * must tick more often, 200 × 10 = 2,000 updates a second, to keep the load that
 * expectSmoothScrolling expects.
 */
import { beginWithEmptyAccount, expect, test } from '../app'
import { card, names } from '../portfolio/steps'
import { openPositionsTab } from '../positions/steps'
import { recordBroadcast } from './bare-list'
import { expectSmoothScrolling } from './scrolling'

test('200 positions scroll with live totals at 2,000 updates a second', async ({
  page,
  broker,
  newDevice,
}) => {
  await broker.cause('scenario', { userId: 'ZOLT02', name: 'many-positions', count: 200 })
  const broadcast = recordBroadcast(page)
  await beginWithEmptyAccount(page)
  await openPositionsTab(page)
  // The label carries the count, so this waits until the tab reports all 200.
  await expect(page.getByRole('radio', { name: "Today's (200)" })).toBeChecked()
  // For each of the 200.
  await broker.cause('feed', { updatesPerSecond: 10 })
  await page.waitForTimeout(2000)
  await expect(card(page)).not.toHaveText((await card(page).textContent())!)

  await expectSmoothScrolling(page, await newDevice(), {
    title: 'positions list',
    firstName: names(page).first(),
    scrips: 200,
    broadcast,
  })
})
