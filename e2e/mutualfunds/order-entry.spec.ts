/*
 * Orders mutual fund units through the order sheet: a full redemption, a SIP that is refused and
 * then left unanswered, and a purchase of a new fund. openOrder reaches the sheet from a holding
 * in the portfolio, while the new fund is reached through a menu entry supplied by the test. The
 * checks centre on what must survive: the entered amount after a refusal, the chosen start date
 * after a look at the calendar, and an order on its way when back is pressed.
 */
import type { Page } from '@playwright/test'
import { back, begin, expect, openMenu, screen, sheet, tap, test } from '../app'
import { expectAccessible } from '../app/accessibility'
import { openPortfolio } from '../portfolio/steps'

async function openOrder(page: Page, scheme: string, action: string) {
  await openPortfolio(page)
  await page.getByRole('radio', { name: 'MF' }).click()
  await screen(page).locator('.z-rows li').filter({ hasText: scheme }).click()
  await tap(page, action)
}
const amount = (page: Page) => sheet(page).getByLabel('Amount', { exact: true })

test('all units are redeemed, and the order is in the order book', async ({ signedIn: page }) => {
  await openOrder(page, 'Bluechip', 'Redeem')
  await expect(sheet(page)).toContainText('You currently hold')
  await expectAccessible(page, 'fund redemption')
  await page.getByRole('checkbox', { name: 'Redeem All Units' }).click()
  // The units are taken from the form while it is on show, since the confirmation replaces it.
  const units = await sheet(page).getByLabel('Units', { exact: true }).inputValue()
  await tap(page, 'Redeem')
  // The text of an element joins label and value without a space, so 12.5 units would read
  // "Units12.5".
  await expect(sheet(page)).toContainText(`Units${units}`)
  await tap(page, 'Confirm Order')
  await expect(sheet(page)).toContainText('has been placed successfully !')
  await tap(page, 'View Order Status')
  await expect(screen(page).locator('.z-rows li').first()).toContainText('Bluechip')
})

test('a SIP keeps what was entered when it is refused, and its outcome is unknown without an answer', async ({
  signedIn: page,
  broker,
}) => {
  await openOrder(page, 'Bluechip', 'SIP')
  await expect(sheet(page)).toContainText('Auto Debit from')
  await expectAccessible(page, 'SIP')
  // A look at the calendar leaves the start date as it is.
  const start = page.getByRole('button', { name: /^Start Date/ })
  await start.click()
  // The second date offered is picked, so there is a deliberate choice that the calendar could
  // overwrite.
  await page.getByRole('radiogroup', { name: 'Select Start Date' }).getByRole('radio').nth(1).click()
  await expect(sheet(page)).toContainText('Auto Debit from')
  const chosen = await start.innerText()
  await start.click()
  await tap(page, 'Choose Date')
  await tap(page, 'Done')
  // The comparison after this reads the button once, so the form has to be back first.
  await expect(sheet(page)).toContainText('Auto Debit from')
  expect(await start.innerText()).toBe(chosen)

  await amount(page).fill('30000')
  await tap(page, 'Place Order')
  await tap(page, 'Confirm Order')
  await expect(page.getByText('The amount is above the limit of the mandate')).toBeVisible()
  await expect(amount(page)).toHaveValue('30000')

  // Set only after the refusal, because the single fault would otherwise be spent on the first
  // attempt.
  await broker.cause('fault', { call: 'mutualfund/order/sip', status: 0, times: 1 })
  await amount(page).fill('2000')
  await tap(page, 'Place Order')
  await tap(page, 'Confirm Order')
  await expect(sheet(page)).toContainText('The outcome is unknown')
  await expect(page.getByRole('button', { name: 'View Order Status' })).toBeVisible()
})

test('the back key returns from a new fund to its offer, but not while an order is on its way', async ({
  page,
  broker,
}) => {
  const entry = {
    id: 90,
    displayName: 'New funds',
    iconUrl: '',
    menuUrl: '/nfo-main',
    isUrl: 0,
    guestMode: 1,
  }
  // In place before the app starts, so that the menu is built from this one entry.
  await page.route('**/dynamicmenu.json*', (route) => route.fulfill({ json: [entry] }))
  await begin(page)
  await openMenu(page)
  await page.locator('ion-menu').getByText('New funds', { exact: true }).click()
  await screen(page).getByRole('button').filter({ hasText: 'CURRENT' }).first().click()
  await tap(page, 'Buy')
  // Waits until the form can be used, so that back meets the form and not the offer beneath it.
  await expect(amount(page)).toBeEditable()
  await back(page)
  await expect(amount(page)).toHaveCount(0)
  await expect(sheet(page)).toContainText('Minimum Investment')

  await tap(page, 'Buy')
  await amount(page).fill('5000')
  // Limited to one POST. The delay of 1.5 seconds is the time in which back is pressed while the
  // order is on its way.
  await broker.cause('fault', { call: 'mutualfund/order', method: 'POST', delay: 1500, times: 1 })
  await tap(page, 'Place Order')
  await tap(page, 'Confirm Order')
  await expect(sheet(page)).toContainText('Processing your order...')
  // Must have no effect: the same sheet goes on to report the result.
  await back(page)
  await expect(sheet(page)).toContainText('has been placed successfully !')
})
