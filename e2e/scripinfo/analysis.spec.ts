/*
 * Checks the analysis and the futures of a share, always starting from the details of RELIANCE
 * that `beforeEach` opens. One test breaks a single request and then reads the charts and the
 * exported file. The other leaves for the ticket and returns before it opens a future in place of
 * the share.
 */
import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { back, expect, screen, tap, test } from '../app'
import { openCard } from '../orderentry/ticket-steps'
import { heading } from '../watchlist/steps'

const section = (page: Page, name: string) => screen(page).getByRole('figure', { name })
const openTab = (page: Page, name: string) => screen(page).getByRole('tab', { name }).click()

test.beforeEach(async ({ signedIn: page }) => {
  await openCard(page, 'RELIANCE')
  await page.getByRole('button', { name: 'Scrip details' }).first().click()
  // Two screens can be present during a transition; waiting for one keeps later `screen(page)`
  // lookups unambiguous.
  await expect(screen(page)).toHaveCount(1)
})

test('a failed part says so; the accounts are charted and exported', async ({ signedIn: page, broker }) => {
  await broker.cause('fault', { call: 'GetVolumeVSDelivery', status: 500 })
  await openTab(page, 'Analysis')
  await expect(section(page, 'RELIANCE today: from')).toBeVisible()
  await expect(section(page, 'Calls and puts by Price').locator('canvas')).toBeAttached()
  // Exactly one message means that the failed request spoils its own part and no other.
  await expect(screen(page).getByText('This could not be loaded')).toHaveCount(1)

  await screen(page).getByRole('radio', { name: 'Fundamental' }).click()
  await expect(screen(page).getByRole('meter', { name: 'Health Score' })).toBeVisible()
  await expect(section(page, 'Quarterly Trend').locator('canvas')).toBeAttached()
  // The wait starts before the tap, because a download that began earlier than the wait would be
  // missed.
  const download = page.waitForEvent('download')
  await tap(screen(page), 'Download CSV')
  // The file must start with a byte order mark and end its lines with CRLF. The figures are quoted
  // because they may contain commas: 1,234.50 without quotes would be read as two columns.
  expect(await readFile(await (await download).path(), 'utf8')).toMatch(
    /^\ufeffS\.No, ColumnName, year1, year2, year3\r\n1,Net Sales,"[\d,.]+","[\d,.]+","[\d,.]+"\r\n/,
  )
})

test('the futures are there again after an order, and one replaces the share', async ({ signedIn: page }) => {
  await openTab(page, 'Futures')
  // A locator is evaluated anew at each use, so the same one also finds the list that is there
  // after going back.
  const futures = screen(page).getByRole('listitem').filter({ hasText: 'Premium Discount' })
  await expect(futures).toHaveCount(3)
  await futures.first().getByRole('button', { name: 'Trade' }).click()
  await expect(heading(page)).toContainText('Buy RELIANCE')
  await expect(screen(page)).toHaveCount(1)
  await back(page)
  await expect(futures).toHaveCount(3)
  await expect(screen(page)).toHaveCount(1)
  await futures.nth(1).getByRole('button').first().click()
  await expect(heading(page)).toContainText('FUT')
  await expect(screen(page).getByRole('tab', { name: 'Contract Information' })).toBeVisible()
})
