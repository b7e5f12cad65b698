import type { Page } from '@playwright/test'
import { begin, expect, openMenu, screen, tap, test } from '../app'
import { expectAccessible } from '../app/accessibility'

const rows = (page: Page) => screen(page).getByRole('listitem')
const depository = (page: Page) => page.frameLocator('iframe[title="In-app browser"]')
const answer = (page: Page, name: 'Authorise' | 'Refuse') =>
  depository(page).getByRole('button', { name }).click()

async function openHoldings(page: Page) {
  await openMenu(page)
  await page.locator('ion-menu').getByText('Authorise holdings').click()
}

test.beforeEach(async ({ page, broker }) => {
  await broker.cause('clock', { time: '2025-06-27 10:00:00' })
  await broker.cause('client', { userId: 'ZOLT01', powerOfAttorney: false })
  await begin(page)
})

test('two shares are authorised, and one is revoked 20 minutes later', async ({ page, broker }) => {
  await openHoldings(page)
  await screen(page).getByRole('checkbox', { name: 'Select all' }).click()
  for (const index of [0, 1]) await rows(page).nth(index).getByRole('checkbox').click()
  const quantity = rows(page).first().getByRole('textbox')
  await quantity.clear()
  await quantity.blur()
  await expect(rows(page).first()).toContainText('Invalid quantity')
  await quantity.fill('3')
  await expect(screen(page).getByText('2 Scrip(s)')).toBeVisible()
  await expectAccessible(page, 'depository authorisation')
  await tap(page, 'Authorize')
  await expect(depository(page).getByRole('listitem')).toHaveCount(2)
  await answer(page, 'Authorise')
  await expect(rows(page).first()).toContainText('Authorized Qty 3 of')

  await broker.cause('clock', { advance: 20 * 60_000 })
  await page.getByRole('tab', { name: 'Revoke' }).click()
  await expect(rows(page)).toHaveCount(2)
  await rows(page).last().getByRole('checkbox').click()
  const kept = await rows(page).last().locator('b').innerText()
  await tap(page, 'Revoke')
  await answer(page, 'Authorise')
  await expect(rows(page)).toHaveText([new RegExp(kept)])
})

test('a list that fails says so and can be loaded again', async ({ page, broker }) => {
  await broker.cause('fault', { call: 'getEDISSummary', status: 0, times: 100 })
  await openHoldings(page)
  await expect(screen(page).getByText('Your holdings could not be loaded.')).toBeVisible()
  await broker.cause('faults/clear')
  await tap(page, 'Try again')
  await expect(rows(page).first()).toContainText('Authorized Qty 0 of')
  await tap(page, 'Close')
  await expect(page.getByText('eDIS Permission', { exact: true })).toHaveCount(0)
})
