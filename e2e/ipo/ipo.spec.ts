import type { Page } from '@playwright/test'
import { begin, beginWithEmptyAccount, expect, holdTimers, openMenu, screen, sheet, tap, test } from '../app'
import { expectAccessible } from '../app/accessibility'

/** Opens the list of IPOs from a menu that has an entry for it. */
async function openList(page: Page, start: (page: Page) => Promise<void>) {
  const entry = { id: 90, displayName: 'IPO', iconUrl: '', menuUrl: '/ipo-main', isUrl: 0, guestMode: 1 }
  await page.route('**/dynamicmenu.json*', (route) => route.fulfill({ json: [entry] }))
  await start(page)
  await openMenu(page)
  await page.locator('ion-menu').getByText('IPO', { exact: true }).click()
}

const issue = (page: Page, status: string) =>
  screen(page).getByRole('button').filter({ hasText: status }).first()

// Which issues are open depends on the day.
test.use({ day: '2025-06-27 11:00' })

test('an application with two bids shows in the list, and no form is left open', async ({ page }) => {
  await openList(page, beginWithEmptyAccount)
  await expectAccessible(page, 'IPO list')
  await issue(page, 'BOOK BUILDING').click()
  await expect(sheet(page)).toContainText('Registrar Name')
  await expectAccessible(page, 'IPO details')
  await tap(page, 'Place Bid')
  await tap(page, 'Add New Bid')
  await expectAccessible(page, 'bid form')
  await tap(page, 'More Lot')
  await page.getByRole('checkbox', { name: 'I accept the Terms and Condition' }).click()
  await tap(page, 'Place Bid')
  await tap(page, 'Next')
  await page.getByLabel('UPI ID', { exact: true }).fill('me@bank')
  await tap(page, 'Proceed')
  await expect(sheet(page)).toContainText(/Bid 1\s*1 Lot.*Bid 2\s*2 Lot/s)
  await tap(page, 'Confirm bid')
  await expect(page.getByText('Bids Placed Successfully')).toBeVisible()
  await tap(page, 'View Details')
  await expect(sheet(page)).toContainText(/BID 1\s*1 Lot.*BID 2\s*2 Lot/s)
  await tap(sheet(page), 'Close')
  await expect(issue(page, 'PENDING')).toContainText('Bid Placed: 2')
  await expect(sheet(page)).toHaveCount(0)
})

test('a running application is cancelled', async ({ page }) => {
  await openList(page, begin)
  await issue(page, 'PENDING').click()
  await tap(page, 'Cancel')
  await tap(page, 'Cancel Bid')
  await expect(page.getByText('Bid Cancelled!')).toBeVisible()
  await tap(sheet(page).locator('.result'), 'Close')
  await expect(issue(page, 'CANCELLED')).toBeVisible()
  await expect(sheet(page)).toHaveCount(0)
})

test('a change that was not sent is told over the list', async ({ page, broker }) => {
  await openList(page, begin)
  await issue(page, 'PENDING').click()
  await tap(page, 'Modify')
  await tap(page, 'More Lot')
  await tap(page, 'Modify Bid')
  await tap(page, 'Next')
  await tap(page, 'Proceed')
  await expect(sheet(page)).toContainText('Confirm your Bid')
  await broker.cause('application', { userId: 'ZOLT01', status: 'CANCELLED' })
  await holdTimers(page, 5000)
  await tap(page, 'Confirm bid')
  await expect(issue(page, 'CANCELLED')).toBeVisible()
  await expect(sheet(page)).toHaveCount(0)
  // The form below closes too, and must not take the message with it.
  await page.waitForTimeout(1000)
  await expect(page.getByText('so nothing was sent')).toBeVisible()
})
