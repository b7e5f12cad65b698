import type { Page } from '@playwright/test'
import { back, beginWithEmptyAccount, expect, holdTimers, openMenu, screen, tap, test } from '../app'
import { expectAccessible } from '../app/accessibility'
import { act, amount, available, hold, openFunds } from './steps'

const paymentPage = (page: Page) => page.frameLocator('iframe[title="In-app browser"]')
const row = (page: Page, text: string) => screen(page).getByRole('button', { name: text })

test.beforeEach(({ page }) => beginWithEmptyAccount(page))

test('adding funds by net banking: paid, failed, and closed early', async ({ page }) => {
  await openMenu(page)
  await page.getByLabel('Amount').fill('5000')
  await tap(page, 'Add Funds')
  await expect(amount(page)).toHaveValue('5000')
  await expect(screen(page).getByText('Practice Pay')).toBeVisible()
  await expectAccessible(page, 'add funds')
  await tap(screen(page), 'Add Funds')
  await paymentPage(page).getByRole('button', { name: 'Pay' }).click()
  await expect(screen(page).getByText('SUCCESS: Rs. 5000.00')).toBeVisible()
  await tap(page, 'Back to Fund Management')
  await expect(available(page)).toContainText('1,05,000.00')
  await expect(row(page, 'Added to Equity & Derivatives')).toContainText('Success')
  await expectAccessible(page, 'funds home')

  await tap(page, 'Add Funds to Mutual Funds')
  await tap(page, 'Repeat Transaction ₹ 5,000.00')
  await tap(screen(page), 'Add Funds')
  await paymentPage(page).getByRole('button', { name: 'Let it fail' }).click()
  await expect(screen(page).getByText('FAILED: Rs. 5000.00')).toBeVisible()
  await tap(screen(page), 'Close')

  await tap(screen(page), 'Add Funds')
  await expect(paymentPage(page).getByRole('button', { name: 'Pay' })).toBeVisible()
  await back(page)
  await tap(page, 'Funds View')
  await expect(row(page, 'Added to Mutual Funds')).toContainText('Failed')
  await expect(available(page)).toContainText('1,05,000.00')
})

test('adding funds by UPI: through the checkout and through a UPI app', async ({ page }) => {
  async function payThrough(gateway: string, dialog: string) {
    await amount(page).fill('199.99')
    await row(page, 'Payment Gateway').click()
    await page.getByRole('radio', { name: gateway }).click()
    await tap(page, 'select')
    await tap(screen(page), 'Add Funds')
    await page.getByLabel('UPI ID', { exact: true }).fill('asha@practice')
    await tap(page, 'Proceed')
    await expect(page.getByRole('dialog', { name: dialog })).toContainText('Rs. 199.99')
    await tap(page, 'Pay')
  }
  await openFunds(page)
  await act(page, 'Add Funds')
  await page.getByRole('radio', { name: 'UPI Apps' }).click()
  await payThrough('Practice Checkout', 'Checkout')
  await expect(screen(page).getByText('Transaction Success')).toBeVisible()
  await tap(screen(page), 'Close')
  await payThrough('Practice UPI App', 'UPI app')
  await tap(page, 'Recent Transactions')
  await expect(row(page, 'Added to')).toHaveCount(2)
})

test('a withdrawal is pending until it is cancelled in the report', async ({ page }) => {
  await openFunds(page)
  await act(page, 'Withdraw Funds')
  await amount(page).fill('2000')
  await expect(screen(page).getByText('Available funds after withdrawal: ₹98000')).toBeVisible()
  await expectAccessible(page, 'withdrawal')
  // What is being sent can't be changed any more.
  const answerWithdrawal = await hold(page, /fundsWithdrawal$/)
  await tap(page, 'Request for Withdrawal')
  await expect(amount(page)).toBeDisabled()
  answerWithdrawal()
  await expect(screen(page).getByText('Request Submitted!')).toBeVisible()
  await tap(page, 'Back to Fund Management')
  await expect(available(page)).toContainText('98,000.00')

  // Dragging the recent transactions to the top opens the report.
  await screen(page).getByRole('heading', { name: 'Recent Transactions' }).hover()
  await page.mouse.down()
  await page.mouse.move(100, 200, { steps: 8 })
  await page.mouse.up()
  await expect(screen(page).getByRole('heading', { name: 'Transactions', exact: true })).toBeVisible()
  await expect(screen(page)).toHaveCount(1)
  await expect(row(page, 'Withdrawal from')).toContainText('Pending')
  await expectAccessible(page, 'funds report')
  await row(page, 'Withdrawal from').click()
  await tap(page, 'Request Cancellation')
  // The user stays in the report until the response has come.
  const release = await hold(page, /fundsWithdrawalCancellation/)
  await tap(page, 'Yes')
  await expect(page.locator('ion-loading')).toBeVisible()
  await back(page)
  release()
  await expect(row(page, 'Withdrawal from')).toContainText('Cancelled')

  await tap(page, 'Filter')
  await tap(page, 'Add')
  await tap(page, 'Apply')
  await expect(screen(page).getByText('No data Found')).toBeVisible()
  await tap(screen(page), 'Back')
  await expect(available(page)).toContainText('1,00,000.00')
  await row(page, 'Available Balance').click()
  await expect(screen(page).getByText('Opening Balance')).toBeVisible()
  await expect(screen(page)).toHaveCount(1)
  await expectAccessible(page, 'funds details')
})

test('a session that has ended is told clear of the M-PIN boxes and keys, also on a low screen', async ({
  page,
  broker,
}) => {
  await page.setViewportSize({ width: 360, height: 530 })
  await openFunds(page)
  await act(page, 'Withdraw Funds')
  await amount(page).fill('2000')
  await broker.cause('expire', { userId: 'ZOLT02' })
  await holdTimers(page, 3000) // The messages stay.
  await tap(page, 'Request for Withdrawal')
  await expect(page.locator('ion-toast')).toHaveText([/has expired/, /not carried out/])
  const messages = page.locator('ion-toast .toast-wrapper:visible')
  await page.evaluate(() => window.phone!.offline())
  // There is no room for a third one. The one that stays until it is answered waits, also when the back key is pressed.
  await expect(messages).toHaveText([/has expired/, /No Internet/])
  await back(page)
  await tap(page, 'Cancel')
  await messages.filter({ hasText: 'has expired' }).getByRole('button', { name: 'Ok' }).tap()
  await expect(messages).toHaveText([/not carried out/, /No Internet/])
  const boxes = (await screen(page).locator('.z-pin').boundingBox())!
  for (const message of await messages.all())
    await expect
      .poll(async () => {
        const { y, height } = (await message.boundingBox())!
        return y + height
      })
      .toBeLessThan(boxes.y)
  // A click fails while something lies on its target.
  for (const name of ['1', '0', 'Delete']) await tap(screen(page), name)
  await tap(screen(page), 'Forgot M-Pin?')
})

test('a keyboard that goes late leaves the recent transactions at their place', async ({ page }) => {
  await openFunds(page)
  const { width, height } = page.viewportSize()!
  await tap(screen(page), 'See all')
  await expect(screen(page).getByRole('heading', { name: 'Transactions', exact: true })).toBeVisible()
  await expect(screen(page)).toHaveCount(1)
  await page.setViewportSize({ width, height: height / 2 })
  await back(page)
  const recent = screen(page).getByRole('heading', { name: 'Recent Transactions' })
  await expect(recent).toBeInViewport()
  await page.setViewportSize({ width, height })
  await expect.poll(async () => (await recent.boundingBox())!.y).toBeGreaterThan(height * 0.75)
})

test('a transfer shows the new balance, and one without a reply has an unknown outcome', async ({
  page,
  broker,
}) => {
  await openFunds(page)
  await act(page, 'Transfer Funds')
  await amount(page).fill('2500')
  await expect(page.getByRole('radio', { name: 'Mutual Funds' })).toBeChecked()
  await expectAccessible(page, 'transfer')
  await tap(screen(page), 'Transfer Funds')
  await expect(screen(page).getByText('Available Funds Equity & Derivatives: ₹ 97500.00')).toBeVisible()
  await tap(page, 'Back to Fund Management')
  await screen(page)
    .getByRole('button', { name: /^Mutual Funds ₹/ })
    .click()
  await expect(available(page)).toContainText('2,500.00')

  await broker.cause('fault', { call: 'v1/fundsTransfer', loseReply: true, status: 504 })
  await act(page, 'Transfer Funds')
  await amount(page).fill('1000')
  await expect(page.getByRole('radio', { name: 'Equity & Derivatives' })).toBeChecked()
  await tap(screen(page), 'Transfer Funds')
  await expect(screen(page).getByText('The outcome is unknown')).toBeVisible()
  await tap(screen(page), 'Close')
  await expect(available(page)).toContainText('1,500.00')
})
