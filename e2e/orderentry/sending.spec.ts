/*
 * Sends orders from the ticket and compares what the user is told with what the broker has
 * recorded. Besides a plain success, the tests provoke a refusal, a lost reply, a partly refused
 * sliced order and an unanswered depository page. Faults and account settings are arranged through
 * the broker before the swipe that meets them. Where a test counts orders, watchOrders has to be
 * called before the first is sent, because it remembers how many there were.
 */
import type { Page } from '@playwright/test'
import type { Instrument } from '../../sandbox/market/instrument'
import * as c from '../../src/core/constants/all'
import { back, begin, expect, screen, sheet, tap, test, type Broker } from '../app'
import { expectAccessible } from '../app/accessibility'
import { heading, show } from '../watchlist/steps'
import { confirm, field, openTicket, pick, swipe, swipeAndKeepResult } from './ticket-steps'

/** Returns a function that lists the orders placed from now on. */
async function watchOrders(broker: Broker) {
  const known = (await broker.account()).orders.length
  return async () => (await broker.account()).orders.slice(known)
}

const line = (page: Page, text: string) =>
  sheet(page).locator('dl > div').filter({ hasText: text }).locator('dd')

test('a limit order: margin, charges, confirmation and result', async ({ signedIn: page, broker }) => {
  const placed = await watchOrders(broker)
  await openTicket(page, 'RELIANCE')
  const price = await field(page, 'Limit').inputValue()
  await field(page, 'Quantity').fill('5')
  await tap(page, 'Click here to update Approx. Margin')
  // The screen groups digits the Indian way, while the charges sheet doesn't. At a price of
  // 2830.00, five shares are "14,150.00" here and "14150.00" there.
  const value = (5 * Number(price)).toLocaleString('en-IN', { minimumFractionDigits: 2 })
  await expect(screen(page).getByText('Approx. Margin:').locator('..')).toContainText(value)

  await tap(page, 'Brokerage and charges')
  await expect(line(page, 'Order Value')).toHaveText((5 * Number(price)).toFixed(2))
  // Back closes the charges sheet, and the ticket under it must stay for the order to be
  // confirmed.
  await back(page)
  await expect(sheet(page)).toHaveCount(0)

  await confirm(page, 'Buy')
  await expect(line(page, 'Quantity')).toHaveText('5 share(s)')
  await expect(line(page, 'Approximate Margin')).toContainText(value)
  await expectAccessible(page, 'the order confirmation')
  await swipeAndKeepResult(page)
  await expect(
    page.getByText(`You have placed an order to BUY 5 share(s) of RELIANCE @ ${price}`),
  ).toBeVisible()
  // Read once without polling, since the success message above shows that the broker has answered.
  const orders = await placed()
  expect(orders).toMatchObject([{ total_quantity: 5, order_price: price, transaction_type: 'BUY' }])
  await expect(page.getByText(`Order ID : ${orders[0]!.order_id}`)).toBeVisible()
  await tap(page, 'View Order Status')
  await expect(heading(page)).toHaveText(/Orders/)
})

test('a refusal shows in the confirmation, and a lost reply offers no second order', async ({
  signedIn: page,
  broker,
}) => {
  const placed = await watchOrders(broker)
  await openTicket(page, 'RELIANCE')
  await field(page, 'Quantity').fill('9000')
  await confirm(page, 'Buy')
  await swipe(page)
  await expect(sheet(page).getByRole('alert')).toContainText('Insufficient funds')
  await back(page)
  // After the refusal, the form offers to add the funds that are lacking.
  await expect(screen(page).getByRole('button', { name: /^Add Funds\(₹[\d,.]+\)$/ })).toBeVisible()

  await field(page, 'Quantity').fill('1')
  await confirm(page, 'Buy')
  // The broker takes the order, but the reply is replaced by a 504. The app can't tell whether it
  // was placed, and so must not offer another swipe.
  await broker.cause('fault', { call: 'orders/regular', status: 504, loseReply: true })
  await swipe(page)
  await expect(page.getByText('The outcome is unknown')).toBeVisible()
  await expect(page.getByRole('button', { name: /^Swipe/ })).toHaveCount(0)
  await back(page)
  await expect(heading(page)).toHaveText('MY STOCKS')
  // Both orders are on record: the refused one of 9000, and the one whose reply was lost, once and
  // not twice.
  expect((await placed()).map((order) => order.total_quantity)).toEqual([9000, 1])
})

test('a sliced order names the slice that was refused', async ({ page, broker }) => {
  // Runs before the page's own scripts on each load, so it has to be registered before begin(). It
  // switches slicing on for NSE derivatives in this user's storage.
  await page.addInitScript(
    ([key, switches]) => localStorage.setItem(key!, switches!),
    [`zolt.${c.LOCAL_STORAGE_ENABLE_ORDER_SLICING}_ZOLT01`, JSON.stringify({ [c.C_S_NSE_DERV]: true })],
  )
  await begin(page)
  await show(page, 'F&O')
  await openTicket(page, 'BANKNIFTY')
  await pick(page, 'Market')
  const future = await broker.cause<Instrument>('scrip', { exchange: 'NSE_FO', symbol: 'BANKNIFTY' })
  const [freeze, lot] = [future.nMaxSingleTransactionQty, future.nRegularLot]
  // One lot more than a single order may hold, so two are needed. If the limit were 900 and a lot
  // 15, this would type 61 lots: one order of 60 and one of 1.
  await field(page, 'Lot').fill(String(freeze / lot + 1))
  await confirm(page, 'Buy')
  await expect(sheet(page)).toContainText(`1 order of 1 Lots (${lot} Qty) will be placed.`)
  // The account's funds cover one lot, but not a full slice.
  await swipe(page)
  // The full slice comes first and is refused, yet the single lot after it is still sent and
  // accepted.
  await expect(page.getByText('Only 1 of 2 accepted')).toBeVisible()
  await expect(sheet(page).getByRole('listitem').first()).toContainText(
    /Order 1 of 2.*Refused.*Insufficient funds/,
  )
})

test('a sale without a power of attorney sends nothing while the depository page is closed unanswered', async ({
  page,
  broker,
}) => {
  await broker.cause('client', { userId: 'ZOLT01', powerOfAttorney: false })
  // With the exchange halted, the sale becomes an after-market order, which the confirmation and
  // the broker's record both show.
  await broker.cause('halt', { exchange: 'NSE_EQ' })
  await begin(page)
  const placed = await watchOrders(broker)
  await openTicket(page, 'INFY', 'Sell')
  await confirm(page, 'Sell')
  await expect(sheet(page)).toContainText('After Market Order(AMO)')
  // This merely describes where to look, so it can be set up before the swipe opens the page.
  const depository = page.frameLocator('iframe[title="In-app browser"]')
  await swipe(page)
  await expect(depository.getByRole('button').first()).toBeVisible()
  await tap(page, 'Close')
  // The knob must be free again, because the same confirmation is swiped a second time below.
  await expect(page.getByRole('button', { name: 'Swipe to sell' })).toHaveAttribute('aria-busy', 'false')
  await expect(sheet(page).getByRole('alert')).toContainText('The order was not sent')
  expect(await placed()).toEqual([])

  await swipeAndKeepResult(page)
  // Authorising is enough: the order goes out without a further swipe.
  await depository.getByRole('button', { name: /Authori[sz]e/ }).click()
  await expect(page.getByText(/^You have placed an order to SELL/)).toBeVisible()
  expect(await placed()).toMatchObject([{ is_amo_order: true, transaction_type: 'SELL' }])
})
