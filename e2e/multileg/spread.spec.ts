/*
 * Takes a two-legged futures spread through its life: bought at market, left waiting at a limit,
 * modified, cancelled, re-ordered, refused and sent without a reply. The tests open the ticket
 * with openSpread and go through the review with confirmAndHold when the result must stay on show,
 * or with send when it need not. What the screen says is compared with the broker's own book or
 * positions. In several tests the back key must lead to the search screen and not to the used
 * ticket, which could send the same order again.
 */
import { back, begin, expect, screen, sheet, tap, test } from '../app'
import { expectAccessible } from '../app/accessibility'
import { rows } from '../orderbook/steps'
import { field, pick } from '../orderentry/ticket-steps'
import { heading } from '../watchlist/steps'
import { book, confirmAndHold, legs, line, openSpread, reviewShown, send } from './steps'

test('a spread bought at market shows the best offer and opens two opposite positions', async ({
  signedIn: page,
  broker,
  day,
}) => {
  // The best offer is read from the depth sheet and looked for on the ticket later, which needs
  // prices that do not move in between.
  await broker.cause('clock', { time: day, stopped: true })
  await openSpread(page)
  // The step to the parent is needed because the label and the amount are separate elements.
  await expect(screen(page).getByText('Approx. Margin:').locator('..')).toContainText(/₹[\d,]+/)
  await tap(page, 'More Lots')
  await expectAccessible(page, 'the spread ticket')
  await tap(page, 'Market depth')
  const bestOffer = sheet(page).getByRole('table', { name: 'Offers' }).locator('.p').first()
  // innerText reads once without retrying, so this waits until a price has arrived.
  await expect(bestOffer).toHaveText(/\d/)
  const offer = await bestOffer.innerText()
  await back(page)
  await expect(sheet(page)).toHaveCount(0)
  await expect(screen(page).locator('.form')).toContainText(offer)

  await tap(page, 'Place Order')
  await expect(line(page, 'Price')).toHaveText('Market')
  // Two lots of 1500 shares each.
  await expect(line(page, 'Quantity')).toHaveText(/^2 \(3000/)
  // The ticket's figure was for one lot.
  await expect(line(page, 'Approximate Margin')).toHaveText(/^₹\d/)
  await expect(sheet(page)).not.toContainText('before your last change')
  await reviewShown(page)
  await expectAccessible(page, 'the spread review')
  await confirmAndHold(page)
  await expect(sheet(page)).toContainText(
    /Spread Order to SELL SBIN .* FUT and BUY SBIN .* FUT for 2 Lot \(3000 shares\)/,
  )
  // The back key during the result must not leave the filled-in ticket standing.
  await back(page)
  await expect(screen(page).getByRole('searchbox')).toBeVisible()

  // A market order is booked with a price of 0.00 even though it has been executed.
  expect(await book(broker)).toMatchObject([{ status: 'EXECUTED', leg_no_1: { order_price: '0.00' } }])
  const { positions } = await broker.account()
  // The account may hold SBIN from before, so the last two entries are compared: the sold leg
  // first, then the bought one.
  expect(
    positions
      .filter(({ symbol }) => symbol === 'SBIN')
      .slice(-2)
      .map(({ quantity }) => quantity),
  ).toEqual([-3000, 3000])
})

test('a waiting spread is modified from the order book, and re-ordered with its sides swapped', async ({
  signedIn: page,
  broker,
}) => {
  await openSpread(page, 'BSE')
  await pick(page, 'Limit')
  // Typed key by key, so that the field handles each character as it would for a user. The limit
  // of a spread is a price difference and may be negative.
  await field(page, 'Limit').pressSequentially('-1.5')
  // Neither character is accepted in the lots, so the order still goes out for one lot, which is
  // 1500 shares.
  await field(page, 'Lots').pressSequentially('.-')
  await tap(page, 'Place Order')
  await confirmAndHold(page)
  await tap(page, 'View Order Status')
  expect(await book(broker)).toMatchObject([
    { status: 'PENDING', leg_no_1: { order_price: '-1.50', total_quantity: 1500 } },
  ])

  await expect(heading(page)).toHaveText(/Orders/)
  await rows(page, 'SBIN').first().click()
  await tap(page, 'Modify')
  await expect(field(page, 'Limit')).toHaveValue('-1.50')
  // An order that already waits keeps its sides; swapping is offered again below, when it is
  // re-ordered.
  await expect(screen(page).getByRole('button', { name: 'Swap sides' })).toHaveCount(0)
  // One step up is 0.05, which takes -1.50 to -1.45.
  await tap(page, 'More Limit')
  await field(page, 'Lots').fill('2')
  await send(page, 'Modify Order')
  await expect(heading(page)).toHaveText(/Orders/)
  expect(await book(broker)).toMatchObject([
    { status: 'PENDING', leg_no_1: { order_price: '-1.45', total_quantity: 3000 } },
  ])

  await broker.cause('cancel', { userId: 'ZOLT01' })
  await screen(page).getByRole('tab', { name: /^All/ }).click()
  await rows(page, 'SBIN').first().click()
  await tap(page, 'Re-Order')
  await tap(page, 'Swap sides')
  await expect(legs(page)).toHaveText([/^Buy/, /^Sell/])
  await tap(page, 'Place Order')
  await confirmAndHold(page)
  // Index 0 is the cancelled order and index 1 the new one. The sides have changed places, but the
  // two lots are kept.
  expect((await book(broker))[1]).toMatchObject({
    leg_no_1: { transaction_type: 'BUY', total_quantity: 3000 },
    leg_no_2: { transaction_type: 'SELL' },
  })
})

test('a short account: shortfall, tick, price band and the refusal in the review', async ({
  page,
  broker,
}) => {
  // Set before the app starts, so that the account is short from its first request.
  await broker.cause('client', { userId: 'ZOLT01', cash: 1000 })
  await begin(page)
  await openSpread(page)
  await expect(screen(page).getByRole('button', { name: /^Add Funds\(₹[\d,.]+\)$/ })).toBeVisible()
  await pick(page, 'Limit')
  // Not a multiple of 0.05: the nearest valid prices are 3.10 and 3.15.
  await field(page, 'Limit').fill('3.12')
  await tap(page, 'Place Order')
  await expect(page.locator('ion-toast')).toContainText('0.05')
  await tap(page.locator('ion-toast'), 'Ok')
  await expect(page.locator('ion-toast')).toHaveCount(0)
  // 500 does fit the tick of 0.05, so it gets past that check and is stopped by the price band.
  await field(page, 'Limit').fill('500')
  await tap(page, 'Place Order')
  await expect(page.getByText('Price Band Validation')).toBeVisible()
  await tap(page, 'Ok')

  await pick(page, 'Market')
  await send(page)
  await expect(sheet(page).getByRole('alert')).toContainText('Insufficient funds')
  // A refusal is a definite answer, so another attempt stays possible, unlike after a lost reply.
  await expect(page.getByRole('button', { name: 'Confirm Order' })).toBeEnabled()
})

test('the review cannot be closed while sending, and a lost reply offers no second order', async ({
  signedIn: page,
  broker,
}) => {
  await openSpread(page)
  let release!: () => void
  const held = new Promise<void>((resolve) => (release = resolve))
  // Holds the order on its way until release is called, which leaves time to try closing the
  // review.
  await page.route('**/orders/multileg*', (route) => held.then(() => route.continue()))
  // The broker takes the order but its answer is lost, which is why the book has one entry at the
  // end.
  await broker.cause('fault', { call: 'orders/multileg', status: 504, loseReply: true })
  await send(page)
  await expect(sheet(page).getByRole('button', { name: 'Close' })).toBeDisabled()
  // The request is still held here. If this closed the sheet, the outcome expected below would
  // have nowhere to appear.
  await back(page)
  release()
  await expect(sheet(page)).toContainText('The outcome is unknown')
  await expect(page.getByRole('button', { name: 'Confirm Order' })).toHaveCount(0)
  await back(page)
  await expect(screen(page).getByRole('searchbox')).toBeVisible()
  expect(await book(broker)).toHaveLength(1)
})

test('the ticket of a placed spread is gone when the user returns from its trade message', async ({
  signedIn: page,
}) => {
  await openSpread(page)
  await tap(screen(page), 'Place Order')
  await confirmAndHold(page)
  // An open sheet can take the rest of the page out of the accessibility tree, and includeHidden
  // lets the role query find the button all the same.
  await page.getByRole('button', { name: 'View', exact: true, includeHidden: true }).first().click()
  // Counts each screen still in the page, so a ticket that is merely covered by another screen
  // fails too.
  await expect(screen(page).filter({ hasText: 'SBIN Spread' })).toHaveCount(0)
  await back(page)
  await expect(sheet(page)).toHaveCount(0)
  await expect(screen(page).getByRole('searchbox')).toBeVisible()
})
