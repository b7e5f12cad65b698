/*
 * Scrolls 1,000 order messages in turns with a watchlist on a second device. The scenario and the
 * page size are set before the app begins. Each contender files its runs by slowdown, and the
 * medians decide: 59 frames a second at full speed, and 0.9 of the watchlist's rate when slowed.
 */
import { begin, expect, openMenu, screen, test } from '../app'
import { show } from '../watchlist/steps'
import { contender } from './scrolling'

test('1,000 messages scroll as the watchlist does', async ({ page, broker, newDevice }) => {
  // Each order has a message. One page holds them all.
  await broker.cause('scenario', { userId: 'ZOLT01', name: 'many-orders', count: 1000 })
  await broker.cause('setting', { key: 'APP_MESSAGES_PAGESIZE', value: '1000' })
  await begin(page)
  await openMenu(page)
  await page.locator('ion-menu').getByRole('button', { name: 'Messages' }).click()
  await screen(page).getByRole('tab', { name: 'Order' }).click()
  const first = screen(page).locator('.message').first()
  // A row has to be there before the contender scrolls, because it reads the first name and
  // expects another one after the gesture.
  await expect(first).toContainText('Your order')

  const other = await newDevice()
  await begin(other, 'ZOLT01')
  await show(other, 'TWO HUNDRED')
  await other.waitForTimeout(2000)

  const messages = contender(page, 'messages', first.locator('b'))
  const watchlist = contender(other, 'watchlist', screen(other).locator('.z-name b').first())
  // One run at full speed and three slowed ones, whose median is the second in order: 40, 44 and
  // 52 give 44.
  for (const slowdown of [1, 4, 4, 4] as const) {
    await messages.scroll(slowdown)
    await watchlist.scroll(slowdown)
  }
  const fullSpeed = messages.median(1)
  watchlist.median(1)
  const share = messages.median(4) / watchlist.median(4)
  console.log(`slowed, the messages reach ${share.toFixed(2)} of the watchlist`)
  expect.soft(Math.round(fullSpeed)).toBeGreaterThanOrEqual(59)
  expect.soft(share).toBeGreaterThanOrEqual(0.9)
})
