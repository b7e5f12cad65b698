import type { Page } from '@playwright/test'
import { back, begin, expect, holdPrice, screen, sheet, tap, test } from '../app'

async function open(page: Page, index: string) {
  await screen(page).getByRole('list', { name: 'Indices' }).getByRole('button', { name: index }).click()
  await expect(page.getByRole('heading', { name: index })).toBeVisible()
  // Two screens can be seen until the transition ends.
  await expect(screen(page)).toHaveCount(1)
}
const row = (page: Page, name: string) => screen(page).getByRole('listitem').filter({ hasText: name })

test('the shares of an index have live prices, can be sorted, and are there again after an order', async ({
  signedIn: page,
  broker,
}) => {
  await open(page, 'NIFTY 50')
  await expect(row(page, 'RELIANCE')).toBeVisible()
  await holdPrice(broker, 'AXISBANK', 1150.05)
  await expect(row(page, 'AXISBANK')).toContainText('1,150.05')

  await tap(screen(page), 'Sort')
  await sheet(page).getByRole('region', { name: 'Alphabetically' }).getByText('A - Z').click()
  await tap(page, 'Apply')
  const first = screen(page).getByRole('listitem').first()
  await expect(first).toContainText('ADANIENT')

  await tap(first, 'Trade ADANIENT')
  await expect(page.getByLabel('Quantity', { exact: true })).toBeVisible()
  await back(page)
  await expect(first).toContainText('ADANIENT')
})

test('an index shows its futures, and its chart again after a failure', async ({
  signedIn: page,
  broker,
}) => {
  await open(page, 'NIFTY 50')
  await expect(row(page, 'RELIANCE')).toBeVisible()
  await page.getByRole('tab', { name: 'Futures' }).click()
  await expect(row(page, 'Premium Discount')).toHaveCount(3)
  await broker.cause('fault', { call: 'getChartData', status: 500, times: 1 })
  await page.getByRole('tab', { name: 'Overview' }).click()
  await expect(page.getByText('Unable to show chart data')).toBeVisible()
  await tap(page, 'Try again')
  await expect(page.getByRole('heading', { name: 'Charts' })).toBeVisible()
})

test('another index in the ticker is there after a restart', async ({ signedIn: page }) => {
  await tap(page, 'Choose indices')
  await tap(page, 'Change SENSEX')
  await tap(screen(page), 'Search')
  await page.getByPlaceholder('Search eg: Nifty 50').fill('bankex')
  await screen(page).getByRole('radio', { name: 'BANKEX' }).click()
  await expect(sheet(page).getByRole('heading', { name: 'BANKEX' })).toBeVisible()
  await begin(page)
  await expect(screen(page).getByRole('list', { name: 'Indices' })).toContainText('BANKEX')
})
