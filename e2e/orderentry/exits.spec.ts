/*
 * Checks stop-loss and target orders from the ticket's sheet to the broker's account and back
 * through a modification. RELIANCE is held at a known price where figures matter, because the
 * permitted trigger range follows from it. The tests then read the account repeatedly, since the
 * exit orders and the trailed trigger may appear there later than the screen's answer. Each
 * modification starts from the order list and is confirmed by a second swipe.
 */
import type { Page } from '@playwright/test'
import { begin, expect, holdPrice, screen, sheet, tap, test } from '../app'
import { expectAccessible } from '../app/accessibility'
import { rows } from '../orderbook/steps'
import { heading, show } from '../watchlist/steps'
import { cardButton, confirm, openTicket, pick, swipe, swipeAndKeepResult } from './ticket-steps'

// RELIANCE may trade between 2,561 and 3,129 then: the day's limits wander with the date.
test.use({ day: '2025-06-24 10:00' })

/**
 * The match is exact because one label can be part of another, as "Stop Loss" is in "Trailing Stop
 * Loss".
 */
const leg = (page: Page, label: string) => sheet(page).getByLabel(label, { exact: true })
const product = (page: Page, name: string) => screen(page).getByRole('tab', { name }).click()

test('a bracket order: a trigger out of range is corrected, the broker holds both exits, a new target keeps the trailed stop', async ({
  page,
  broker,
}) => {
  await begin(page)
  await holdPrice(broker, 'RELIANCE', 2900)
  // The account already holds orders, so the count taken here is the offset at which this test's
  // own begin.
  const known = (await broker.account()).orders.length
  // Asks the broker anew on each call, which is what lets it be polled below.
  const placed = async () => (await broker.account()).orders.slice(known)
  await openTicket(page, 'RELIANCE')
  await product(page, 'Bracket')
  await pick(page, 'Market')
  await tap(screen(page), 'Buy')
  await expect(sheet(page).getByText('Range: 2755.00-2900.00')).toBeVisible()
  // 2700 lies below the lower end of 2755, which is 95% of the held 2900. Saving must leave the
  // sheet open with the message, so that the trigger can be corrected there.
  await leg(page, 'SL Trigger').fill('2700')
  await leg(page, 'Target').fill('3000')
  await tap(page, 'Save')
  await expect(sheet(page).getByRole('alert')).toHaveText(
    'Entered Trigger Price not in range: 2755.00 - 2900.00',
  )
  await expectAccessible(page, 'the stop-loss sheet')
  await leg(page, 'SL Trigger').fill('2850')
  await leg(page, 'Trailing Stop Loss').fill('10')
  await tap(page, 'Save')
  await expect(screen(page).getByText('Book Profit : 3000.00')).toBeVisible()
  await confirm(page, 'Buy')
  await swipeAndKeepResult(page)
  await expect(
    page.getByText(/Intraday\(BO\) order to BUY 1 share.*Trigger @2850.00.*Book Profit @3000.00/),
  ).toBeVisible()
  // The order of the list matters: entry first, then the stop, then the target. Later checks reach
  // the stop as index 1 and both exits with slice(1).
  await expect.poll(placed).toMatchObject([
    { product_type: 'BRACKET', transaction_type: 'BUY', traded_quantity: 1 },
    { transaction_type: 'SELL', trigger_price: '2850.00', pending_quantity: 1 },
    { transaction_type: 'SELL', order_price: '3000.00', pending_quantity: 1 },
  ])
  // The price rises by 40 from 2900 to 2940, and the stop trails by the same 40, from 2850 to
  // 2890.
  await holdPrice(broker, 'RELIANCE', 2940)
  await expect.poll(async () => (await placed())[1]).toMatchObject({ trigger_price: '2890.00' })

  await tap(page, 'View Order Status')
  await expect(heading(page)).toHaveText(/Orders/)
  await rows(page, 'RELIANCE')
    .filter({ hasText: /bracket/i })
    .first()
    .click()
  await tap(page, /^Modify/)
  await tap(screen(page), /Book Profit : 3000.00/)
  // A visible range shows that the sheet has its prices before the target is changed.
  await expect(
    sheet(page)
      .getByText(/^Range/)
      .first(),
  ).toBeVisible()
  await leg(page, 'Target').fill('2980')
  await tap(page, 'Save')
  await confirm(page, 'Modify Order')
  await swipe(page)
  await expect(page.getByText(/^Your order modification request for RELIANCE/)).toBeVisible()
  // The form was opened after the stop had moved. Sending the original 2850 along with the new
  // target would undo the trailing, so 2890 must still stand.
  expect((await placed()).slice(1)).toMatchObject([{ trigger_price: '2890.00' }, { order_price: '2980.00' }])
})

test("an option's ranges come once its underlying has a price", async ({ signedIn: page }) => {
  await show(page, 'F&O')
  await screen(page).locator('.z-row').filter({ hasText: /\d CE/ }).click()
  await cardButton(page, /\d CE/, 'Buy').click()
  await expect(heading(page)).toHaveText(/^Buy NIFTY.* CE/)
  await product(page, 'Cover')
  await tap(page, /^Limit your loss/)
  // Neither the option nor its underlying is held at a price here, so the check is for two numbers
  // and not for particular ones.
  await expect(sheet(page).getByText(/^Range: [\d.]+-[\d.]+$/)).toBeVisible()
})

test("a cover order's stop-loss is moved up from the row of its leg", async ({ page, broker }) => {
  await begin(page)
  await holdPrice(broker, 'RELIANCE', 2900)
  // The stop-loss leg is the last order in the account once the cover order is placed. Any order
  // placed after it would make this return the wrong one.
  const stop = async () => (await broker.account()).orders.at(-1)
  await openTicket(page, 'RELIANCE')
  await product(page, 'Cover')
  await tap(page, /^Limit your loss/)
  await expect(
    sheet(page)
      .getByText(/^Range/)
      .first(),
  ).toBeVisible()
  await leg(page, 'SL Trigger').fill('2850')
  await tap(page, 'Save')
  await confirm(page, 'Buy')
  await swipeAndKeepResult(page)
  await expect
    .poll(stop)
    .toMatchObject({ product_type: 'COVER', transaction_type: 'SELL', trigger_price: '2850.00' })

  await tap(page, 'View Order Status')
  await expect(heading(page)).toHaveText(/Orders/)
  // The entry and its stop-loss are both cover orders of RELIANCE. The side singles out the
  // selling leg, and the click needs exactly one match.
  await rows(page, 'RELIANCE').filter({ hasText: /cover/i }).filter({ hasText: /sell/i }).click()
  await tap(page, /^Modify/)
  await tap(screen(page), /SL Trigger : 2850.00/)
  await expect(sheet(page).getByText('Range: 2755.00-2900.00')).toBeVisible()
  await leg(page, 'SL Trigger').fill('2880')
  await tap(page, 'Save')
  await confirm(page, 'Modify Order')
  await swipe(page)
  // A pending quantity of 1 shows that the stop was moved and is still waiting, not triggered by
  // the change.
  await expect.poll(stop).toMatchObject({ trigger_price: '2880.00', pending_quantity: 1 })
})
