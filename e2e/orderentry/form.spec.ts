/*
 * Exercises the order form itself: what its fields accept, how units convert, and what a
 * modification starts from and sends. Most tests stay on the screen and compare field values; the
 * commodity test sets up a partly filled order through the broker and reads the account
 * afterwards. Two tests cover timing and layout, namely a key pressed while an order is being
 * checked and a keyboard that takes up nearly half of a small screen.
 */
import { back, expect, holdPrice, screen, sheet, tap, test } from '../app'
import { expectAccessible } from '../app/accessibility'
import { openOrders, rows } from '../orderbook/steps'
import { heading, show } from '../watchlist/steps'
import { confirm, field, openTicket, pick, swipe } from './ticket-steps'

test('a share: prices, side, validity and disclosed quantity', async ({ signedIn: page }) => {
  await openTicket(page, 'RELIANCE')
  const view = screen(page)
  const [quantity, limit] = [field(page, 'Quantity'), field(page, 'Limit')]
  await expectAccessible(page, 'the order ticket')

  await quantity.fill('')
  await expect(view.getByRole('button', { name: 'Buy', exact: true })).toBeDisabled()
  // Typed key by key, because the field filters its input as it comes. The leading zero is
  // dropped, and the 5 after the point must not be appended, which would turn 100 into 1005.
  await quantity.pressSequentially('0100.5')
  await expect(quantity).toHaveValue('100')

  // The button goes to the next valid step and doesn't carry the odd paise along: 100.07 becomes
  // 100.10.
  await limit.fill('100.07')
  await tap(view, 'More Limit')
  await expect(limit).toHaveValue('100.10')
  await expect(view.getByRole('alert')).toHaveText(/^Range: [\d.]+-[\d.]+$/)
  // 100.10 is far outside the day's range, hence the alert above. A bid from the table is a valid
  // four-digit price, so the alert must go.
  await view.getByRole('table', { name: 'Bids' }).locator('td.p').last().click()
  await expect(limit).toHaveValue(/^\d{4}\.\d\d$/)
  await expect(view.getByRole('alert')).toHaveCount(0)

  await tap(view, 'Disclosed Qty')
  await field(page, 'Disclosed Qty').fill('5')
  // Leaving the field brings up the message. With a quantity of 100 the lower bound is 10, so 5 is
  // refused.
  await field(page, 'Disclosed Qty').blur()
  await expect(view.getByRole('alert')).toHaveText('Enter Disclosed Quantity Between min 10-100')

  await tap(view, /^Validity/)
  await pick(page, 'Till Date ( GTD )')
  await page.locator('.z-day:enabled').first().click()
  await expect(page.getByText('GTDMaxDays : 1')).toBeVisible()
  await tap(page, 'Done')
  await expect(view.getByText(/^Your order is valid till/)).toBeVisible()

  await pick(page, 'sell')
  await pick(page, 'SL-M')
  await expect(heading(page)).toHaveText('Sell RELIANCE')
  // The SL-M order has no trigger yet, so it can't be sent until one is filled in.
  await expect(view.getByRole('button', { name: 'Sell', exact: true })).toBeDisabled()
  await field(page, 'SL Trigger').fill('2800')
  await expect(view.getByRole('button', { name: 'Sell', exact: true })).toBeEnabled()
})

test('a future: lots, units and an amount, and the favourite unit next time', async ({ signedIn: page }) => {
  await show(page, 'F&O')
  await openTicket(page, 'BANKNIFTY')
  // The ticket starts with one lot, and this makes it two. With 15 units to a lot, the switch to
  // "Quantity" must then show 30.
  await tap(page, 'More Lot')
  await tap(page, 'Choose unit')
  await tap(page, 'Favourite Quantity')
  await pick(page, 'Quantity')
  await expect(field(page, 'Quantity')).toHaveValue('30')

  await tap(page, 'Choose unit')
  // The amount is used for this ticket without being made the favourite, so it must not be what
  // the next ticket opens with.
  await pick(page, 'Amount')
  await field(page, 'Amount').fill('1000000')
  await expect(screen(page).getByText(/^\(Approx Lots = \d+\)$/)).toBeVisible()

  await back(page)
  await expect(heading(page)).toHaveText('F&O')
  await openTicket(page, 'BANKNIFTY')
  // A new ticket is back at one lot, shown as 15 units because "Quantity" is the favourite.
  await expect(field(page, 'Quantity')).toHaveValue('15')
})

test('a partly filled commodity order is modified in units and booked in lots', async ({
  signedIn: page,
  broker,
}) => {
  const [userId, exchange] = ['ZOLT01', 'MCX_FO']
  // The market is held above the buy limit of 59900, so the order rests until the fill below takes
  // one lot.
  const token = await holdPrice(broker, 'GOLDM', 60000, exchange)
  await broker.cause('client', { userId, cash: 1e8 })
  const order = { userId, exchange, token, side: 'BUY', product: 'CARRYFORWARD', quantity: 4, price: 59900 }
  // The id is kept because the list may hold other orders, and the account is searched by it at
  // the end.
  const { order_id: orderId } = await broker.cause<{ order_id: string }>('order', order)
  await broker.cause('fill', { userId, orderId, quantity: 1 })

  await openOrders(page)
  await rows(page, 'GOLDM').first().click()
  await tap(page, /^Modify/)
  // Three of four lots are still open, and the form offers those and not the original four.
  await expect(field(page, 'Lot')).toHaveValue('3')
  await expect(screen(page).getByRole('tab', { name: /^Intraday/ })).toBeDisabled()
  await tap(page, 'Choose unit')
  await pick(page, 'Quantity')
  await expect(field(page, 'Quantity')).toHaveValue('30')
  // One step in units is a whole lot of 10, from 30 to 20. That leaves 2 lots pending, and with
  // the filled one a total of 3.
  await tap(page, 'Less Quantity')
  await confirm(page, 'Modify Order')
  await swipe(page)
  await expect
    .poll(async () => (await broker.account(userId)).orders.find(({ order_id }) => order_id === orderId))
    .toMatchObject({ total_quantity: 3, pending_quantity: 2, order_price: '59900.00' })
})

test("a modification can't be changed while its order is checked", async ({ signedIn: page, broker }) => {
  await openOrders(page)
  await rows(page, 'INFY').first().click()
  await tap(page, /^Modify/)
  const limit = field(page, 'Limit')
  await tap(page, 'More Limit')
  const price = await limit.inputValue()
  await limit.focus()
  // Holds back one reading of the orders for 1.5 seconds, which keeps the check running long
  // enough for the key press to fall into it.
  await broker.cause('fault', { call: 'orders', method: 'GET', delay: 1500, times: 1 })
  // A tap on an iPhone leaves the focus in the field.
  await screen(page).getByRole('button', { name: 'Modify Order' }).dispatchEvent('click')
  // Without the lock, this would shorten the price after the user has asked to send it.
  await limit.press('Backspace')
  await expect(sheet(page).getByRole('heading')).toContainText('Confirm your')
  await expect(limit).toHaveValue(price)
})

test('the keyboard of a small phone hides neither the field that is written in nor the button', async ({
  signedIn: page,
}) => {
  const [height, keyboard] = [640, 300]
  await page.setViewportSize({ width: 360, height })
  await openTicket(page, 'RELIANCE')
  for (const name of ['Quantity', 'Limit']) {
    await field(page, name).click()
    // Shrinking the viewport stands in for the keyboard, leaving 340 of 640 pixels.
    await page.setViewportSize({ width: 360, height: height - keyboard })
    await expect(field(page, name)).toBeInViewport({ ratio: 0.95 })
    await expect(screen(page).getByRole('button', { name: 'Buy', exact: true }).last()).toBeInViewport({
      ratio: 1,
    })
    // The full height is restored before the next field, so that both start from the same layout.
    await page.setViewportSize({ width: 360, height })
    await field(page, name).blur()
    // The first time, the page is pinned to its full height.
    await page.waitForFunction(() =>
      document.querySelector('meta[name=viewport]')!.getAttribute('content')!.includes('height='),
    )
  }
})
