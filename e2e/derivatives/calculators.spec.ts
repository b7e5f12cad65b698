/*
 * Takes the option value, fair value and span margin calculators through one session, each with a
 * contract picked from the search. The first is checked against known figures, the others by the
 * form of their result or by the way on to the order ticket. Every part must return to the list of
 * calculators before the next can start.
 */
import type { Page } from '@playwright/test'
import { back, expect, openMenu, screen, sheet, tap, test } from '../app'
import { expectAccessible } from '../app/accessibility'
import { heading } from '../watchlist/steps'

/**
 * Without `exact`, 'Price' would match 'Spot Price' and 'Strike Price' as well.
 */
const field = (page: Page, name: string) => screen(page).getByRole('textbox', { name, exact: true })

/** Searches, and taps the first result that has the text. */
async function pick(page: Page, search: string, name: string | RegExp) {
  await screen(page).getByRole('searchbox').fill(search)
  await screen(page)
    .getByRole('listitem')
    .filter({ hasText: name })
    .first()
    .getByRole('button')
    .first()
    .click()
}

test('the three calculators', async ({ signedIn: page }) => {
  await openMenu(page)
  await tap(page, 'Calculators')
  await expect(screen(page)).toHaveText([/^Calculators/])
  await expectAccessible(page, 'calculators')

  await tap(screen(page), /^Option Value/)
  await tap(page, 'Choose a contract')
  await pick(page, 'reliance', /NSE/)
  // Waits for the contract's own price, which could otherwise arrive late and overwrite the 110.
  await expect(field(page, 'Spot Price')).toHaveValue(/^\d/)
  await field(page, 'Spot Price').fill('110')
  await field(page, 'Strike Price').fill('100')
  await field(page, 'Contract Days').fill('365')
  await field(page, 'Interest Rate %').fill('10')
  await field(page, 'Volatility %').fill('20')
  await field(page, 'Dividend Yield %').fill('0')
  await expectAccessible(page, 'option value calculator')
  await tap(page, 'Calculate')
  // The cells run together: 21.2501 for the call and 1.7338 for the put. They differ by 19.5163,
  // which is 110 less 100 discounted for a year at 10 % (90.4837).
  await expect(sheet(page).getByRole('row', { name: 'Theoretical' })).toHaveText('Theoretical21.25011.7338')
  await expect(sheet(page).getByText('21.2488')).toBeVisible()
  await back(page)
  // The sheet must be gone first, or the next step back could be spent on it.
  await expect(page.locator('ion-modal.show-modal')).toHaveCount(0)
  await back(page)

  await tap(screen(page), /^Fair Value/)
  await tap(page, 'Choose a contract')
  await pick(page, 'usdinr', /FUT/)
  await field(page, 'Price').fill('83.25')
  await field(page, 'Interest Rate %').fill('7')
  await field(page, 'Dividend ₹').fill('0')
  await tap(page, 'Calculate')
  await expect(screen(page).getByText('Fair Value', { exact: true }).last()).toBeVisible()
  await tap(screen(page), 'Buy')
  await expect(heading(page)).toContainText('Buy USDINR')
  await back(page)
  await expect(page.getByText('Buy USDINR')).toHaveCount(0)
  await back(page)

  await tap(screen(page), /^Span Margin/)
  await screen(page).getByPlaceholder('Type here').click()
  await pick(page, 'nifty', /FUT/)
  // Two amounts with two decimals each, joined without a gap, as in "1234.5067.80".
  await expect(sheet(page).getByRole('row', { name: /^Total Margin/ })).toHaveText(/\d+\.\d\d\d+\.\d\d$/)
  await expectAccessible(page, 'span margin')
})
