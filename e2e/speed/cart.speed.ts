/*
 * Opens a cart of 50 orders for editing and measures how it scrolls while prices tick, counting
 * margin requests throughout. The broadcast recorder and the request listener are attached before
 * the app begins, so nothing sent during loading escapes them. The count is read only after the
 * scrolling, when any tick that asked for the margin would have raised it.
 */
import { begin, expect, screen, test } from '../app'
import { editCart, openCartList } from '../ordercart/steps'
import { names } from '../watchlist/steps'
import { recordBroadcast } from './bare-list'
import { expectSmoothScrolling } from './scrolling'

const scrips = 50

test('a cart of 50 orders scrolls at 2,000 updates a second, and no tick asks for the margin', async ({
  page,
  broker,
  newDevice,
}) => {
  await broker.cause('scenario', { userId: 'ZOLT01', name: 'long-cart', count: scrips })
  const broadcast = recordBroadcast(page)
  let marginRequests = 0
  page.on('request', (request) => (marginRequests += Number(request.url().includes('getOrderMarginInfo'))))
  await begin(page)
  await openCartList(page)
  await editCart(page, 'LONG')
  await expect(screen(page).getByText(/Approx Margin ₹[1-9]/)).toBeVisible()
  // The rate is per scrip: 2000 / 50 = 40 updates a second for each.
  await broker.cause('feed', { updatesPerSecond: 2000 / scrips })
  await page.waitForTimeout(2000)

  await expectSmoothScrolling(page, await newDevice(), {
    title: 'cart',
    firstName: names(page).first(),
    scrips,
    broadcast,
  })
  console.log(`margin requests: ${marginRequests}, at ten orders each`)
  // One request covers ten orders, so 50 orders allow exactly 5.
  expect(marginRequests).toBe(scrips / 10)
  await expect(page.getByRole('button', { name: 'Place Order', exact: true })).toBeVisible()
})
