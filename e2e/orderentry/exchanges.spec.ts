/*
 * Places an order on an exchange other than the one the ticket starts with, and follows a
 * holding's preferred exchange from choice to reset. The first test pins a BSE price, carries a
 * tapped bid into the limit field and compares that with the order the broker holds. The second
 * works from the portfolio: the chooser comes up while no exchange is preferred, and is skipped
 * afterwards.
 */
import type { Page } from '@playwright/test'
import { begin, expect, holdPrice, screen, sheet, tap, test } from '../app'
import { expectAccessible } from '../app/accessibility'
import { openPortfolio, rows } from '../portfolio/steps'
import { confirm, field, openTicket, swipe } from './ticket-steps'

// RELIANCE may trade between 2,561 and 3,129 then: the day's limits wander with the date.
test.use({ day: '2025-06-24 10:00' })

const chip = (page: Page, exchange: string) =>
  screen(page)
    .getByRole('radiogroup', { name: 'Exchange', exact: true })
    .getByRole('radio', { name: exchange })
const fact = (page: Page, name: string) =>
  sheet(page).locator('dl > div').filter({ hasText: name }).locator('dd')

test('the BSE chip has its own price and takes the order there; the sheet shows its figures', async ({
  page,
  broker,
}) => {
  await begin(page)
  await holdPrice(broker, 'RELIANCE', 2830, 'BSE_EQ')
  await openTicket(page, 'RELIANCE')
  // Only the BSE price is held, so the NSE chip is checked for being selected and not for a
  // figure.
  await expect(chip(page, 'BSE')).toHaveText(/BSE 2,830\.\d\d\s*Qty: [\d,]+/)
  await expect(chip(page, 'NSE')).toBeChecked()
  await chip(page, 'BSE').click()
  await expect(field(page, 'Limit')).toHaveValue(/^2830\./)
  await expect(screen(page).getByText('LTP', { exact: true }).locator('..')).toContainText('2,830.00')

  await tap(page, 'Market depth for Limit')
  await page.getByRole('tab', { name: 'Key Stats' }).click()
  await expect(fact(page, 'Market Cap')).toHaveText(/^[\d,.]+ Cr$/)
  await expectAccessible(page, 'the key statistics')
  await page.getByRole('tab', { name: 'Pivot Points' }).click()
  await expect(fact(page, 'Pivot')).toHaveText(/^[\d,]+\.\d\d$/)
  await page.getByRole('tab', { name: 'Market Depth' }).click()
  await sheet(page).getByRole('table', { name: 'Bids' }).locator('td.p').last().click()
  await expect(sheet(page)).toHaveCount(0)
  // The last bid lies in the 2820s, below the 2830 filled in before, which shows that the tap
  // replaced the price.
  await expect(field(page, 'Limit')).toHaveValue(/^282\d\./)

  // The tapped bid isn't known beforehand, so it is read while the form is open and compared with
  // the broker's order later.
  const price = await field(page, 'Limit').inputValue()
  await confirm(page, 'Buy')
  await swipe(page)
  await expect(page.getByText(/^You have placed an order/)).toBeVisible()
  expect((await broker.account()).orders.at(-1)).toMatchObject({ exchange: 'BSE_EQ', order_price: price })
})

test('a holding asks for the exchange until one is preferred, which can be reset', async ({
  signedIn: page,
}) => {
  // Starts from the portfolio list, so a ticket that is still open has to be closed before the
  // second call.
  async function sellHolding() {
    await rows(page).filter({ hasText: 'RELIANCE' }).click()
    await tap(sheet(page), 'Sell')
  }
  await openPortfolio(page)
  await sellHolding()
  // Once the BSE prices have arrived, what still disables "Continue" is that no exchange has been
  // chosen.
  await expect(sheet(page).getByRole('region', { name: 'BSE' }).locator('td.p').first()).toHaveText(/\d/)
  await expect(page.getByRole('button', { name: 'Continue' })).toBeDisabled()
  await expectAccessible(page, 'the exchange chooser')
  await tap(page, 'Prefer BSE')
  await tap(page, 'Continue')
  await expect(page.getByText('BSE marked as preferred exchange.')).toBeVisible()
  await expect(chip(page, 'BSE')).toBeChecked()
  await expect(sheet(page)).toHaveCount(0)

  await tap(screen(page), 'Close')
  await sellHolding()
  // No "Continue" this time: the stored preference leads straight to the ticket.
  await expect(chip(page, 'BSE')).toBeChecked()
  await tap(screen(page).getByText('Change Exchange :').locator('..'), 'BSE')
  await tap(page, 'Reset Exchange')
  await tap(page, 'Confirm')
  await expect(page.getByText('Preferred exchange setting reset successfully')).toBeVisible()
  await expect(screen(page).getByRole('button', { name: 'Click here', exact: true })).toBeVisible()
  await expect(sheet(page)).toHaveCount(0)
})
