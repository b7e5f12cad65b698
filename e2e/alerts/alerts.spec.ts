import type { Page } from '@playwright/test'
import { begin, expect, holdPrice, openMenu, screen, sheet, tap, test } from '../app'

const row = (page: Page, text: string | RegExp) =>
  screen(page).getByRole('listitem').filter({ hasText: text })

async function openFromMenu(page: Page, name: string, title: string) {
  await openMenu(page)
  await page.getByRole('button', { name }).last().click()
  await expect(screen(page).getByRole('heading', { name: title })).toBeVisible()
  await expect(screen(page)).toHaveCount(1)
}

/** Searches a scrip and opens the form for an alert on it. */
async function beginAlert(page: Page, text: string, name: string | RegExp) {
  await openFromMenu(page, 'Notifications', 'Notifications')
  await screen(page).getByRole('tab', { name: 'Alerts' }).click()
  await tap(page, 'Set New Alert')
  await screen(page).getByPlaceholder('Search eg: Axis, Reliance').fill(text)
  await row(page, name).first().getByRole('button').click()
  await tap(page, 'Previous Close')
  await sheet(page).getByRole('radio', { name: 'Use Value' }).click()
}

test('an alert at a pivot level is pending until the price reaches it', async ({
  signedIn: page,
  broker,
}) => {
  // Soon after midnight the day's range is narrow, and the level would be reached at once.
  for (const price of [1500, 1600, 1550]) await holdPrice(broker, 'INFY', price)
  await beginAlert(page, 'infy', /INFY\s*EQ/)
  await tap(page, 'Set Alert')
  await expect(page.getByText('Amount cannot be zero')).toBeVisible()
  await tap(page, 'Select Pivot Points')
  await sheet(page).getByRole('radio', { name: 'R3' }).click()
  await tap(page, 'Set Alert')
  await expect(screen(page).getByText('Alert Set Successfully.')).toBeVisible()
  await tap(screen(page), 'View Alerts')
  await expect(row(page, 'INFY')).toContainText('Last Traded Price >=')

  await holdPrice(broker, 'INFY', 2000)
  await expect(page.getByText('Alert Triggered', { exact: true })).toBeVisible()
  await expect(row(page, 'INFY')).toBeHidden()
  await screen(page)
    .getByRole('button', { name: /^Triggered/ })
    .click()
  await expect(row(page, 'INFY').first()).toContainText('Triggered:')
})

test("a currency's alert keeps its four decimals", async ({ signedIn: page }) => {
  await beginAlert(page, 'usdinr', /USDINR.*FUT/)
  await screen(page).getByLabel('Amount').fill('183.2525')
  await tap(page, 'Set Alert')
  await tap(screen(page), 'View Alerts')
  await row(page, 'USDINR').getByRole('button', { name: 'Edit alert' }).click()
  await expect(screen(page).getByLabel('Amount')).toHaveValue('183.2525')
  await tap(page, 'Save Changes')
  await expect(page.getByText('Changes saved successfully.')).toBeVisible()
  await expect(row(page, 'USDINR')).toContainText('183.2525')
})

test('an alert is changed and deleted from the list; a failed deletion leaves it', async ({
  page,
  broker,
}) => {
  await begin(page)
  await openFromMenu(page, 'Price alerts', 'Manage Alerts')
  const reliance = row(page, 'RELIANCE')
  await expect(reliance).toContainText('above')
  await reliance.getByRole('button', { name: 'Edit alert' }).click()
  await sheet(page).getByLabel('Enter Price').fill('4500')
  await tap(page, 'Set Alert')
  await expect(reliance).toContainText('above 4,500.00')

  await broker.cause('fault', { call: 'setScripAlert', method: 'DELETE', status: 0, times: 1 })
  for (const outcome of ['Alert has been not deleted', 'Alert has been deleted']) {
    await reliance.getByRole('switch').click()
    await tap(page, 'yes')
    await expect(page.getByText(outcome)).toBeVisible()
  }
  await expect(reliance).toBeHidden()
})
