/*
 * Puts an order book of 500 orders under two loads: price updates while it scrolls, and order
 * events while it rests. Both tests reach the list through openLongList, which also starts the
 * app, so the page size and the recorder of the broadcast are set up before that call.
 */
import type { Page } from '@playwright/test'
import { begin, expect, test, type Broker } from '../app'
import { openOrders, rows } from '../orderbook/steps'
import { recordBroadcast } from './bare-list'
import { countFrames, framesText } from './frames'
import { expectSmoothScrolling } from './scrolling'

const userId = 'ZOLT01'

async function openLongList(page: Page, broker: Broker) {
  await broker.cause('scenario', { userId, name: 'many-orders', count: 500 })
  // The first row must be seen to tick, which the price of a cheap share seldom does.
  await broker.cause('order', {
    userId,
    exchange: 'NSE_EQ',
    symbol: 'MARUTI',
    side: 'BUY',
    product: 'DELIVERY',
    quantity: 1,
  })
  await begin(page)
  await openOrders(page)
  await expect(rows(page).first()).toContainText(/LTP : \d/)
}

test('500 orders scroll at 2,000 updates a second', async ({ page, broker, newDevice }) => {
  // One page holds them all, so that all 500 are live from the start.
  await broker.cause('setting', { key: 'APP_ORDER_PAGE_SIZE', value: '500' })
  const broadcast = recordBroadcast(page)
  await openLongList(page, broker)
  await broker.cause('feed', { updatesPerSecond: 4 })
  await page.waitForTimeout(2000)
  const firstName = rows(page).first().locator('b')
  await expectSmoothScrolling(page, await newDevice(), {
    title: 'order list',
    firstName,
    scrips: 500,
    broadcast,
  })
})

test('200 order events in a second cause one reload and no long frame', async ({ page, broker }) => {
  await openLongList(page, broker)
  await page.waitForTimeout(2000)
  // The list without events, printed beside the later figures; no limit applies to it.
  const floor = await countFrames(page, { seconds: 4 })

  let reloads = 0
  // Added after the list has loaded, so that its first request is not counted as a reload.
  page.on('request', (request) => void (request.url().includes('v1/orders?') && reloads++))
  // Not awaited yet, because the four seconds must run while the events are sent. They outlast the
  // ten bursts by about three seconds, in which a late or second reload would still be counted.
  const counting = countFrames(page, { seconds: 4 })
  const began = Date.now()
  for (let burst = 0; burst < 10; burst++) {
    // The burst is a single digit, so no two order numbers are the same: burst 0 with 11 gives
    // 011, burst 1 with 1 gives 11.
    const events = Array.from({ length: 20 }, (_, at) => ({
      MessageType: 'ORDER',
      Exchange: '1',
      Symbol: 'RELIANCE',
      OrderNumber: `${burst}${at}`,
      OrderStatus: 'PENDING',
    }))
    await Promise.all(events.map((message) => broker.cause('message', { userId, kind: 'ORDER', message })))
    // Waits for a mark counted from the start, not for a fixed pause: burst 2 ends at 300 ms
    // however long its sending took. A late burst waits 0 ms, and the next ones catch up.
    await page.waitForTimeout(Math.max(0, began + 100 * (burst + 1) - Date.now()))
  }
  const taken = Date.now() - began
  const frames = await counting

  console.log(`orders, without events:       ${framesText(floor)}`)
  console.log(`orders, 200 events:           ${framesText(frames)}; sent in ${taken} ms, reloads: ${reloads}`)
  // No reload at all fails too.
  expect.soft(reloads).toBe(1)
  expect.soft(frames.longestGap).toBeLessThanOrEqual(50)
})
