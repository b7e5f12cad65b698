/*
 * Places multileg orders from the ticket to the broker's book. Both tests start from a two-legged
 * spread ticket, change its legs, confirm, and then compare the order the broker holds with what
 * the screen showed. The first adds an option to two share futures, the second works with currency
 * futures and repeats the order from the order book. The legs are addressed by position, so the
 * order of the cards matters throughout.
 */
import { back, expect, screen, sheet, tap, test } from '../app'
import { expectAccessible } from '../app/accessibility'
import { rows } from '../orderbook/steps'
import { field, pick } from '../orderentry/ticket-steps'
import { book, confirmAndHold, legs, line, openSpread, reviewShown, trade } from './steps'

test('a spread is converted, gets an option from the chain and goes out with three legs', async ({
  signedIn: page,
  broker,
}) => {
  await openSpread(page)
  await tap(page, 'Convert To multileg Order')
  await expect(legs(page)).toHaveText([/Sell :\s+1 Lot .* @ \d/, /Buy :\s+1 Lot .* @ \d/])
  await expect(screen(page)).toHaveCount(1)

  await tap(page, 'Add Leg')
  await sheet(page).getByRole('tab', { name: 'Options' }).click()
  const calls = sheet(page).getByRole('checkbox', { name: /CE/ })
  await calls.nth(5).click()
  // Two futures and one option make three legs, and after that the next call can no longer be
  // ticked.
  await expect(calls.nth(6)).toBeDisabled()
  await tap(sheet(page), 'Confirm')
  await expect(sheet(page)).toHaveCount(0)
  // Index 2 is the option just added. Its card is opened first so that 'More Lots' raises this leg
  // and leaves the futures at one lot.
  await legs(page).nth(2).getByRole('button').click()
  await tap(page, 'More Lots')
  await expectAccessible(page, 'the multileg tab')

  await tap(page, 'Place Order')
  await expect(sheet(page).locator('tbody tr')).toHaveText([
    /FUT.*Sell\s*MARKET/,
    /FUT.*Buy\s*MARKET/,
    /CE\s*2 Lot.*Buy\s*MARKET/,
  ])
  await reviewShown(page)
  await expectAccessible(page, 'the multileg review')
  await confirmAndHold(page)
  await expect(sheet(page)).toContainText(
    /consisting of SBIN .* FUT, SBIN .* FUT & SBIN .* OPT [\d.]+ CE has been placed/,
  )
  // One lot is 1500 shares, so the first leg has 1500 and the option with two lots has 3000. The
  // array must match in length too, which rules out a second order.
  expect(await book(broker)).toMatchObject([
    {
      leg_indicator: '3L',
      status: 'EXECUTED',
      leg_no_1: { transaction_type: 'SELL', total_quantity: 1500 },
      leg_no_3: { option_type: 'CE', transaction_type: 'BUY', total_quantity: 3000 },
    },
  ])
  // The ticket of the spread closes too: it would offer the same contracts a second time.
  await back(page)
  await expect(screen(page).getByRole('searchbox')).toBeVisible()
  await expect(screen(page)).toHaveCount(1)
})

test('currency legs are searched for, go out in lots and can be re-ordered', async ({
  signedIn: page,
  broker,
}) => {
  await trade(page, 'USDINR FUT', /^Trade USDINR \S+ FUT NSECDS$/)
  await screen(page).getByRole('tab', { name: 'Multileg' }).click()
  await expect(legs(page)).toHaveText([/Buy :\s+1 Lot \(1000/, /Sell :\s+1 Lot \(1000/])

  await tap(page, 'Add Leg')
  await sheet(page).getByRole('searchbox').fill('USDINR')
  const futures = sheet(page).getByRole('button', { name: /USDINR \S+ FUT/ })
  // The first future is already a leg and is refused, and the list stays open for another choice.
  await futures.first().click()
  await expect(page.getByText('Scrip already selected')).toBeVisible()
  await futures.nth(2).click()
  await expect(legs(page)).toHaveCount(3)

  await tap(page, 'Remove Leg')
  await sheet(page).getByRole('radio').first().click()
  await tap(page, 'Delete')
  // With the first leg deleted, the former second one leads, so the sell leg now comes first and
  // gets the lots and the limit below.
  await expect(legs(page)).toHaveText([/Sell : /, /Buy : /])
  await expect(sheet(page)).toHaveCount(0)
  await legs(page).first().getByRole('button').click()
  await field(page, 'Lots').fill('2')
  await pick(page, 'Your Price (Limit)')
  await field(page, 'Limit').fill('50.1025')
  // Leaving the field for the button requests the margin, which arrives when the review is open.
  let release!: () => void
  // The executor runs at once, so release is set before anything can call it.
  const held = new Promise<void>((resolve) => (release = resolve))
  // Only a POST waits for release; other requests whose address contains "margin" pass straight
  // through.
  await page.route(/margin/i, (route) =>
    (route.request().method() === 'POST' ? held : Promise.resolve()).then(() => route.continue()),
  )
  await tap(screen(page), 'Place Order')
  await expect(line(page, 'Approx. Margin').getByLabel('Loading')).toBeVisible()
  release()
  await expect(line(page, 'Approx. Margin')).toHaveText(/₹[\d,]+/)
  await confirmAndHold(page)
  await tap(page, 'View Order Status')
  // Currency quantities are booked in lots: the 2 here is the leg that the ticket shows as 2 Lot
  // (2000).
  expect(await book(broker)).toMatchObject([
    {
      leg_indicator: '2L',
      leg_no_1: { total_quantity: 2, order_price: '50.1025' },
      leg_no_2: { total_quantity: 1 },
    },
  ])

  // Until the orders screen has replaced the ticket, its leg cards would pass for rows.
  await rows(page, '2 Leg').click()
  await tap(page, 'Re-Order')
  // The limit of the first leg survives the re-order, while the second, sent at market, shows a
  // current price.
  await expect(legs(page)).toHaveText([/Sell :\s+2 Lot \(2000.* @ 50\.1025/, /Buy :\s+1 Lot \(1000.* @ \d/])
})
