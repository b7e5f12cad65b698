import type { Page } from '@playwright/test'
import { DAY, indianMoment, spelledDay } from '../../sandbox/clock'
import { back, begin, expect, screen, tap, test, type Broker } from '../app'
import { expectAccessible } from '../app/accessibility'
import { field, swipe } from '../orderentry/ticket-steps'
import { heading } from '../watchlist/steps'
import { openOrders, rows, showKind, showMode } from './steps'

const userId = 'ZOLT01'
const ordersOf = async (broker: Broker, symbol: string) =>
  (await broker.account()).orders.filter((order) => order.symbol === symbol)

const sheets = (page: Page) => page.locator('ion-modal.show-modal')
const sheetNamed = (page: Page, name: string) =>
  sheets(page).filter({ has: page.getByRole('dialog', { name, exact: true }) })
const details = (page: Page) => sheetNamed(page, 'Order details')
const question = (page: Page) => sheetNamed(page, 'Confirmation')
const result = (page: Page) => sheetNamed(page, 'Result')
const line = (page: Page, text: string) =>
  sheets(page).last().locator('dl > div').filter({ hasText: text }).locator('dd')

async function open(page: Page, text: string) {
  await expect(sheets(page)).toHaveCount(0)
  await rows(page, text).first().getByRole('button').click()
  await expect(details(page)).toBeVisible()
}

/** Drags the sheet to the top of the screen. */
async function expand(page: Page) {
  await details(page)
    .getByRole('heading', { level: 1 })
    .hover({ position: { x: 150, y: 2 } })
  await page.mouse.down()
  await page.mouse.move(170, 10, { steps: 8 })
  await page.mouse.up()
  await expect(details(page).getByRole('button', { name: 'Close' })).toBeVisible()
}

/** Taps a button of the sheet, then that of its confirmation. */
async function act(page: Page, button: string | RegExp, confirmation = button) {
  await tap(details(page), button)
  await tap(question(page), confirmation)
}

/** A result closes by itself after five seconds, which on a busy machine may come before the tap. */
async function closeResult(page: Page, name = 'Close') {
  const button = result(page).getByRole('button', { name })
  await expect(button).toBeVisible()
  await button.evaluateAll(([found]: HTMLElement[]) => found?.click())
  await expect(result(page)).toHaveCount(0)
}

test('a limit order shows its details and is cancelled', async ({ signedIn: page, broker }) => {
  await openOrders(page)
  await open(page, 'INFY')
  await expand(page)
  await tap(page, 'Additional Details')
  await expect(line(page, 'Initiated From')).toHaveText('Mobile')
  await expectAccessible(page, 'the details of an order')

  await act(page, 'Cancel', 'Cancel Order')
  await expect(result(page)).toContainText('Your order cancellation request for INFY has been submitted.')
  await expect(sheets(page)).toHaveCount(0)
  await expect(rows(page, 'INFY')).toContainText('Cancelled')
  expect(await ordersOf(broker, 'INFY')).toMatchObject([{ status: 'CANCELLED' }])

  await open(page, 'INFY')
  await tap(details(page), /^INFY/)
  await expect(screen(page).getByRole('tab', { name: /^All \(/ })).toBeHidden()
  await expect(sheets(page)).toHaveCount(0)
})

test('an order that fills under its open sheet is modified by what is still open', async ({
  signedIn: page,
  broker,
}) => {
  const [order] = await ordersOf(broker, 'INFY')
  await openOrders(page)
  await open(page, 'INFY')
  await broker.cause('fill', { userId, orderId: order!.order_id, quantity: 4, price: 1500 })
  await expect(details(page)).toContainText(/4 \/ 10 Qty.*Avg. Price : 1,500.00.*P\/L : [-+]?\d/)

  await tap(details(page), 'Modify')
  await expect(field(page, 'Quantity')).toHaveValue('6')
  await expect(field(page, 'Limit')).toHaveValue(String(order!.order_price))
  const order_price = (Number(order!.order_price) - 1).toFixed(2)
  await field(page, 'Limit').fill(order_price)
  await screen(page).locator('ion-footer .z-btn').last().click()
  await swipe(page)
  await tap(sheetNamed(page, 'Order result'), 'Close')
  await expect(rows(page, 'INFY')).toContainText('Partially Completed')
  expect(await ordersOf(broker, 'INFY')).toMatchObject([
    { order_price, total_quantity: 10, traded_quantity: 4, pending_quantity: 6 },
  ])
})

test('an exit without a reply is unknown; the next one closes the bracket order', async ({
  signedIn: page,
  broker,
}) => {
  await openOrders(page)
  await open(page, 'Check Status')
  await broker.cause('fault', { call: 'orders/bracket', status: 0 })
  await act(page, 'Exit Order', 'Exit now')
  await expect(result(page)).toContainText('The outcome is unknown')
  await broker.cause('faults/clear')
  await tap(page, 'View Status')
  await expect(rows(page, 'Check Status')).toContainText('Open')

  await open(page, 'Check Status')
  await act(page, 'Exit Order', 'Exit now')
  await expect(result(page)).toContainText('Exit successfull!')
  await closeResult(page, 'View Status')
  await expect(rows(page, 'Check Status')).toContainText('Completed')
  await open(page, 'Check Status')
  await expect(details(page).getByRole('region', { name: 'Exit Leg' })).toContainText(
    /Average Price : \d,\d{3}/,
  )
})

test('a cover order is exited, and a bracket order is converted', async ({ signedIn: page, broker }) => {
  await openOrders(page)
  await open(page, 'Stop Loss Leg')
  await act(page, 'Exit Order', 'Confirm')
  await expect(result(page)).toContainText('Exit successfull!')
  await closeResult(page, 'View Status')
  expect((await ordersOf(broker, 'HDFCBANK')).map(({ status }) => status)).not.toContain('PENDING')

  await open(page, 'Check Status')
  await tap(details(page), 'Convert Position')
  await tap(page, 'Confirm')
  await tap(page, 'View Status')
  await expect(rows(page, 'Check Status')).toContainText('CONVERTED')
  await expect(sheets(page)).toHaveCount(0)
})

test('an order that fills during the question is refused, not cancelled', async ({
  signedIn: page,
  broker,
}) => {
  await openOrders(page)
  await showMode(page, 'Open')
  await open(page, 'INFY')
  await tap(details(page), 'Cancel')
  await broker.cause('fill', { userId, orderId: (await ordersOf(broker, 'INFY'))[0]!.order_id })
  await expect(details(page)).toHaveCount(0)
  await tap(question(page), 'Cancel Order')
  await expect(page.getByText('Unable to cancel order. The order is not open any more')).toBeVisible()
  await expect(sheets(page)).toHaveCount(0)
})

test('a good-till-date order is cancelled for the day, returns, and is withdrawn', async ({
  page,
  broker,
  day,
}) => {
  const dates = [0, DAY].map((later) =>
    spelledDay(indianMoment(day) + later).replace(/^0?(\d+)-(\w+)-\d\d/, "$1 $2'"),
  )
  await begin(page)
  await openOrders(page)
  await open(page, 'TITAN')
  await act(page, 'Cancel', 'Cancel Order')
  await expect(page.getByText('Cancelled only for the current day')).toBeVisible()
  await tap(page, 'Yes')
  await closeResult(page)
  await expect(rows(page, 'TITAN')).toContainText('Cancelled')

  await broker.cause('clock', { advance: DAY })
  const [today] = await ordersOf(broker, 'TITAN')
  await broker.cause('fill', { userId, orderId: today!.order_id, quantity: 1, price: 3600 })
  await showKind(page, 'Good Till Date')
  await open(page, 'TITAN')
  await expect(details(page).locator('tbody tr')).toContainText(dates)
  await details(page).locator('tbody tr').last().click()
  await expect(sheetNamed(page, 'Trades')).toContainText('Average Price : 3,600.00')
  await tap(sheetNamed(page, 'Trades'), 'Close')
  await act(page, 'Cancel Order')
  await tap(page, 'Yes')
  await expect(result(page)).toContainText('withdrawal request for TITAN')
  await broker.cause('clock', { advance: DAY })
  expect(await ordersOf(broker, 'TITAN')).toEqual([])
})

test('a SIP is paused, resumed, stopped and ordered again', async ({ signedIn: page }) => {
  await openOrders(page)
  await showKind(page, 'Equity SIP')
  for (const [button, message, status] of [
    ['Pause Order', 'Order Paused', 'Paused'],
    ['Resume Order', 'Order Resumed', 'Active'],
    ['Stop Order', 'Your Equity SIP has stopped successfully', 'Stopped'],
  ] as const) {
    await open(page, 'NTPC')
    await act(page, button)
    await expect(result(page)).toContainText(message)
    await closeResult(page)
    await expect(rows(page, 'NTPC')).toContainText(status)
  }

  await open(page, 'NTPC')
  await expect(details(page)).toContainText(/P\/L : [-+]?\d/)
  await details(page).locator('tbody tr').first().click()
  await expect(line(page, 'Total Transaction Amount')).toHaveText(/^\d,\d{3}\.\d\d$/)
  await back(page)
  await tap(details(page), 'Re-Order')
  await expect(heading(page)).toContainText('NTPC')
  await expect(field(page, 'Value')).toHaveValue(/^2000/)
  await expect(field(page, 'No of Installments')).toHaveValue('24')
})

test('a SIP that has not begun is modified, then cancelled', async ({ page, broker }) => {
  await broker.cause('scenario', { userId, name: 'orders' })
  await begin(page)
  await openOrders(page)
  await showKind(page, 'Equity SIP')
  await open(page, 'HDFCBANK')
  await tap(details(page), 'Modify order')
  await field(page, 'Quantity').fill('3')
  await tap(page, 'Modify Order')
  await tap(page, 'Confirm Order')
  await expect(rows(page, 'HDFCBANK')).toContainText('3 Qty')

  await open(page, 'HDFCBANK')
  await act(page, 'Cancel Order')
  await closeResult(page)
  await expect(rows(page, 'HDFCBANK')).toContainText('Stopped')
})

test('a resting spread shows both legs; a double tap on "Cancel" only asks', async ({ page, broker }) => {
  await broker.cause('scenario', { userId, name: 'orders' })
  await begin(page)
  await openOrders(page)
  await showKind(page, 'Spread')
  await open(page, 'Open')
  await expect(details(page)).toContainText(/Sell : .*FUT.*Buy : .*FUT/)
  await details(page)
    .getByRole('button', { name: 'Cancel' })
    .evaluate((button: HTMLElement) => [button.click(), button.click()])
  await question(page).getByRole('button', { name: 'Cancel Order' }).hover()
  await back(page)
  await expect(question(page)).toHaveCount(0)
  await expect(details(page)).toContainText('PENDING')

  await act(page, 'Cancel', 'Cancel Order')
  await closeResult(page)
  await expect(rows(page).first()).toContainText('Cancelled')

  await showKind(page, 'Multileg')
  await open(page, '2 Leg')
  await expand(page)
  await expect(details(page).locator('tfoot')).toHaveText([/Average Price : \d/, /Average Price : \d/])
  await details(page).locator('[aria-haspopup]').click()
  await page.getByRole('radio', { name: /PE$/ }).click()
  await expect(details(page).locator('[aria-haspopup]')).toContainText(/PE$/)
})
