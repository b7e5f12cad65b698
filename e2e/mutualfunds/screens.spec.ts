/*
 * Walks through the mutual fund screens from the app's menu: mandates, systematic orders, scheme
 * details, portfolio and order book. openHome opens the mutual fund page and picks a card by the
 * start of its name, so a test can call it again from wherever it stands. Each test changes
 * something and then checks another view of it, such as the mandate report, the order list or the
 * filter button.
 */
import type { Page } from '@playwright/test'
import { back, begin, expect, openMenu, screen, sheet, tap, test } from '../app'
import { expectAccessible } from '../app/accessibility'

async function openHome(page: Page, card: RegExp) {
  await openMenu(page)
  await page.locator('ion-menu').getByText('Mutual funds', { exact: true }).click()
  await screen(page).getByRole('button', { name: card }).click()
}

test('a mandate is registered for as long as was confirmed', async ({ signedIn: page }) => {
  await openHome(page, /^Mandate Report/)
  await tap(page, 'Register Mandate')
  await screen(page).getByLabel('Amount').fill('5000')
  await screen(page).getByRole('switch', { name: 'Until Cancel' }).click()
  await expectAccessible(page, 'mandate form')
  await tap(page, 'Register Mandate')
  const endDate = sheet(page)
    .locator('div', { hasText: /^Mandate End Date/ })
    .locator('dd')
  // The year is the last four characters of the confirmed date. Taking it from the screen keeps
  // the test valid in later years.
  const year = (await endDate.textContent())!.slice(-4)
  await tap(page, 'Confirm Mandate')
  await expect(screen(page).getByText('Mandate Submitted.')).toBeVisible()
  await tap(page, 'View Mandate Report')
  // The word boundary keeps an amount such as 15000.00 from matching.
  await screen(page)
    .getByRole('button', { name: /\b5000\.00/ })
    .click()
  await expect(
    sheet(page)
      .locator('div', { hasText: /^End Date/ })
      .locator('dd'),
  ).toContainText(year)
  // The wait starts before the tap so that the event is not missed, and is awaited only
  // afterwards, since no download comes without the tap.
  const file = page.waitForEvent('download')
  await tap(page, 'Download the mandate')
  expect((await file).suggestedFilename()).toMatch(/^mandate_\d+\.pdf$/)
})

test('a SIP is stopped, and the list says so', async ({ signedIn: page }) => {
  await openHome(page, /^Order Books/)
  await screen(page).getByRole('radio', { name: 'Systematic Orders' }).click()
  await screen(page).getByRole('button', { name: /SIP/ }).click()
  await expect(sheet(page)).toContainText('Total Transaction Amount:')
  await tap(page, 'Pause Order')
  await expect(sheet(page)).toContainText('Stopping of SIP permanently')
  await sheet(page).getByRole('button', { name: 'Cancel Order' }).click()
  await expect(sheet(page)).toContainText('has been cancelled!')
  await tap(page, 'View Order Status')
  await expect(screen(page).getByRole('button', { name: /SIP.*Cancelled/ })).toBeVisible()
})

test('the scheme screen says what could not be loaded', async ({ page, broker }) => {
  await begin(page)
  await openHome(page, /^Watchlist/)
  // Fails the holdings once. The rest of the scheme screen must still appear, and 'Try again' then
  // gets a real answer.
  await broker.cause('fault', { call: 'mutualfund/scheme/portfolio', status: 500, times: 1 })
  await screen(page)
    .getByRole('button', { name: /^Deccan Bluechip.*NAV/ })
    .click()
  const card = sheet(page).getByRole('article').filter({ hasText: 'Bluechip' })
  await card.getByRole('button', { name: 'Details' }).click()
  await expect(screen(page).getByRole('heading', { name: 'Comparison' })).toBeVisible()
  await expectAccessible(page, 'scheme')
  await screen(page).getByRole('tab', { name: 'Holdings' }).click()
  await expect(screen(page).getByText('The holdings could not be loaded.')).toBeVisible()
  await tap(page, 'Try again')
  await expect(screen(page).getByRole('heading', { name: 'Company' })).toBeVisible()
  await tap(page, 'More orders')
  await tap(page, 'Reedem')
  await expect(sheet(page)).toContainText('You currently hold')
})

test('the portfolio opens on the mutual funds, and a paid order is no longer waiting', async ({
  signedIn: page,
}) => {
  await openHome(page, /^Portfolio/)
  await expect(screen(page).getByRole('radio', { name: 'MF' })).toBeChecked()
  await openHome(page, /^Order Books/)
  await screen(page)
    .getByRole('button', { name: /Payment Awaited/ })
    .click()
  await tap(page, 'Pay Now')
  // The payment page is a document of its own inside an iframe, which locators of the outer page
  // do not enter.
  const payment = page.frameLocator('iframe[title="In-app browser"]')
  await payment.getByRole('button', { name: 'Pay' }).click()
  // The payment has to be finished before the browser is closed, or the order could still be
  // waiting for it.
  await expect(payment.getByText('SUCCESS')).toBeVisible()
  await tap(page, 'Close')
  await expect(screen(page).getByRole('button', { name: /Purchase.*Open/ })).toBeVisible()
})

test('"Done" takes a custom range over, and one picked day holds nobody back', async ({ signedIn: page }) => {
  await openHome(page, /^Order Books/)
  await expect(screen(page).getByRole('button', { name: /Payment Awaited/ })).toBeVisible()
  await tap(page, 'Sort and filter')
  // The label changes from 'Custom Date' to the chosen range, and the pattern covers both, so one
  // locator serves before and after.
  const custom = page.getByRole('button', { name: /^Custom Date$|\d to \d/ })
  const done = page.getByRole('button', { name: 'Done' })
  await custom.click()
  // In the previous month the 5th and the 9th are both past, whatever today's date is.
  await tap(page, 'Previous month')
  // The word boundary keeps the 15th and the 25th out.
  await tap(page, /\b5 \w+$/)
  // One day is only half a range, so it cannot be taken over, but back must still lead out of the
  // calendar.
  await expect(done).toBeDisabled()
  await back(page)
  await expect(done).toBeHidden()

  await custom.click()
  await tap(page, 'Previous month')
  await tap(page, /\b5 \w+$/)
  await tap(page, /^To/)
  await tap(page, /\b9 \w+$/)
  await done.click()
  // The button pads the days to two digits, so 5 and 9 appear as 05 and 09.
  await expect(custom).toHaveText(/05 .* to 09 /)
})
