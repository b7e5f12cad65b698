import { back, begin, expect, holdPrice, screen, tap, test, type Broker } from '../app'
import { expectAccessible } from '../app/accessibility'
import { drag } from '../ui/drag'
import { openOrders, rows, showKind, showMode } from './steps'

const userId = 'ZOLT01'
const idOf = async (broker: Broker, symbol: string) =>
  (await broker.account()).orders.find((order) => order.symbol === symbol)!.order_id

test('every kind has its list, with live prices, and the mode is remembered', async ({ page, broker }) => {
  await broker.cause('scenario', { userId, name: 'orders' })
  await begin(page)
  await openOrders(page)
  await expect(rows(page, 'AXISBANK')).toContainText(/Partially Completed.*Bought : 4 Qty @ ₹1/)
  await expect(rows(page, 'ICICIBANK')).toContainText('BANKS')
  await holdPrice(broker, 'ICICIBANK', 999.95)
  await expect(rows(page, 'ICICIBANK')).toContainText('LTP : 999.95')
  await expectAccessible(page, 'orders')

  await showMode(page, 'Completed')
  await expect(rows(page, 'MRF')).toContainText('Rejected')
  for (const [kind, text] of [
    ['Spread', 'Sell - Buy : '],
    ['Multileg', 'Leg'],
    ['Good Till Date', 'Active'],
    ['Equity SIP', 'Installments'],
  ] as const) {
    await showKind(page, kind)
    await expect(rows(page).first()).toContainText(text)
  }

  await screen(page).getByRole('link', { name: 'Watchlist' }).click()
  await expect(screen(page).getByRole('tab', { name: /^All \(/ })).toBeHidden()
  await openOrders(page)
  await expect(screen(page).getByRole('tab', { name: 'Completed', selected: true })).toBeVisible()
})

test('rows follow fills and refusals, also those missed while the socket was down', async ({
  page,
  broker,
}) => {
  // The test keeps the message socket down by refusing new connections.
  let isBlocked = false
  await broker.cause('setting', { key: 'APP_SOCKET_RECONNECTION_TIME_VALUE', value: '300' })
  await broker.cause('setting', { key: 'APP_SOCKET_IO_RECONNECTION_RETRY_COUNT', value: '-1' })
  await page.routeWebSocket(/socket\.io/, (socket) => (isBlocked ? socket.close() : socket.connectToServer()))
  await begin(page)
  await openOrders(page)
  await showMode(page, 'Open')
  const orderId = await idOf(broker, 'INFY')
  await expect(rows(page, 'INFY')).toContainText('0 / 10 Qty')
  await broker.cause('fill', { userId, orderId, quantity: 4, price: 1500 })
  await broker.cause('refuse', { userId, orderId: await idOf(broker, 'RELIANCE') })
  await expect(rows(page, 'INFY')).toContainText(/4 \/ 10 Qty.*Bought : 4 Qty @ ₹1,500.00/)
  await expect(rows(page, 'RELIANCE')).toHaveCount(0)

  isBlocked = true
  await broker.cause('drop', { userId, socket: 'messages' })
  const notice = screen(page).getByText('Order updates are not live.')
  await expect(notice).toBeVisible()
  await broker.cause('cancel', { userId, orderId: await idOf(broker, 'TITAN') })
  isBlocked = false
  await expect(notice).toBeHidden({ timeout: 20_000 })
  await expect(rows(page, 'TITAN')).toHaveCount(0)
})

test('a failed reload is announced in view, also when the list is scrolled down', async ({
  signedIn: page,
  broker,
}) => {
  await openOrders(page)
  await rows(page)
    .nth(8)
    .evaluate((row) => row.scrollIntoView())
  await expect(rows(page).first()).not.toBeInViewport()
  await broker.cause('fault', { call: 'v1/orders', status: 503 })
  await broker.cause('cancel', { userId, orderId: await idOf(broker, 'INFY') })
  await expect(screen(page).getByText('Orders could not be loaded.')).toBeInViewport()
})

test('orders that leave the list above the view move no row in it', async ({ signedIn: page, broker }) => {
  await broker.cause('scenario', { userId, name: 'many-orders', count: 60 })
  await openOrders(page)
  await showMode(page, 'Open')
  for (const index of [10, 20, 30])
    await screen(page)
      .locator(`[data-index="${index}"]`)
      .evaluate((row) => row.scrollIntoView())
  const [symbol] = (await screen(page).locator('[data-index="30"]').innerText()).match(/\S+/)!
  const place = await rows(page, symbol).boundingBox()
  for (let count = 0; count < 25; count++) await broker.cause('fill', { userId })
  await expect(screen(page).getByRole('tab', { name: 'Open (43)' })).toBeVisible()
  expect(await rows(page, symbol).boundingBox()).toEqual(place)
})

test('a failed page is announced, and brought by the retry or a reload; filter and search', async ({
  page,
  broker,
}) => {
  await broker.cause('setting', { key: 'APP_ORDER_PAGE_SIZE', value: '5' })
  await page.setViewportSize({ width: 360, height: 1600 })
  // A message socket that connects late would reload the list, and with it the page that is meant to fail.
  await page.routeWebSocket(/socket\.io/, (socket) => socket.close())
  await begin(page)
  const failSecondPage = async () => {
    await broker.cause('fault', { call: 'v1/orders', times: 1, delay: 1 })
    await broker.cause('fault', { call: 'v1/orders', times: 1, status: 503 })
  }
  const pullDown = async () => {
    await drag(page, [180, 300], [180, 900])
    await expect(screen(page).locator('.refresher-active')).toHaveCount(0)
  }
  await failSecondPage()
  await openOrders(page)
  await expect(screen(page).getByText('Orders could not be loaded.')).toBeVisible()
  await expect(rows(page)).toHaveCount(3)
  await tap(screen(page), 'Try again')
  await expect(rows(page)).toHaveCount(13)
  await failSecondPage()
  await pullDown()
  await expect(rows(page)).toHaveCount(3)
  await pullDown()
  await expect(rows(page)).toHaveCount(13)

  await tap(screen(page), 'Sort and filter')
  for (const name of ['Sell', 'SL-Lmt', 'Apply']) await tap(page, name)
  await expect(rows(page)).toContainText(['Stop Loss Leg', 'RELIANCE'])
  await expect(rows(page)).toHaveCount(2)
  await tap(screen(page), 'Remove Order Type : SL-Lmt')
  await expect(rows(page)).toHaveCount(4)

  await tap(screen(page), 'Search orders')
  await page.getByRole('searchbox').fill('nf')
  await expect(page.locator('ion-modal li')).toHaveText([/INFY.*LTP : \d/])
  await back(page)
  await expect(page.getByRole('searchbox')).toBeHidden()
})

test('bulk cancellation takes the ticked orders and nothing else', async ({ signedIn: page, broker }) => {
  await openOrders(page)
  await showMode(page, 'Open')
  await expect(screen(page).getByText('Open Orders (3)')).toBeVisible()
  await tap(screen(page), 'Cancel Order')
  await page.getByRole('checkbox', { name: 'Select All' }).click()
  await expect(page.getByRole('checkbox', { name: 'Selected (3)' })).toBeChecked()
  await page.getByRole('checkbox', { name: 'INFY' }).click()
  await expectAccessible(page, 'cancel orders')

  const body = { status: 'error', message: 'Not now' }
  await broker.cause('fault', { call: 'cancelorders', times: 1, status: 200, encrypted: true, body })
  await tap(page, 'Done')
  await tap(page.locator('ion-modal'), 'Cancel Order')
  await expect(page.getByText('Cancelled only for the current day')).toBeVisible()
  await tap(page, 'Yes')
  await expect(page.getByText('Not now')).toBeVisible()
  await tap(page, 'Ok')

  await tap(page, 'Done')
  await expect(page.locator('ion-modal li')).toContainText(['TITAN', 'RELIANCE'])
  await tap(page.locator('ion-modal'), 'Cancel Order')
  await tap(page, 'Yes')
  await expect(screen(page).getByText('Open Orders (1)')).toBeVisible()
  const open = (await broker.account()).orders.filter(({ status }) => status === 'PENDING')
  expect(open.map(({ symbol }) => symbol)).toEqual(['INFY', 'HDFCBANK', 'LT', 'LT'])
})

test('"Sort and filter" opens although the fund orders were still to arrive', async ({ signedIn: page }) => {
  let arrive = () => {}
  const arrival = new Promise<void>((resolve) => (arrive = resolve))
  await page.route('**/mf-orders.component*.js', async (route) => {
    await arrival
    await route.continue()
  })
  await openOrders(page)
  await showKind(page, 'Mutual Fund Orders')
  await tap(page, 'Sort and filter')
  arrive()
  await expect(page.getByRole('heading', { name: 'Sort & Filter' })).toBeVisible()
})
