/*
 * Covers the authorisation of holdings at the depository, which a client without power of attorney
 * needs before shares can be sold. The app opens the depository's page in a frame, the test
 * answers there, and the app then shows or uses the outcome. Holdings are authorised and revoked
 * from the menu, or as a step within a sale. The broker's account and log show what was really
 * sent.
 */
import type { Page } from '@playwright/test'
import { back, begin, expect, openMenu, screen, tap, test } from '../app'
import { expectAccessible } from '../app/accessibility'
import { openPortfolio } from '../portfolio/steps'

const rows = (page: Page) => screen(page).getByRole('listitem')
const depository = (page: Page) => page.frameLocator('iframe[title="In-app browser"]')
const answer = (page: Page, name: 'Authorise' | 'Refuse') =>
  depository(page).getByRole('button', { name }).click()

async function openHoldings(page: Page) {
  await openMenu(page)
  await page.locator('ion-menu').getByText('Authorise holdings').click()
}

// An authorisation ends with its day, so that 20 minutes later it must not be midnight.
test.use({ day: '2025-06-24 10:00' })

test.beforeEach(async ({ page, broker }) => {
  // Set before the app begins, so that it starts with a client who needs the authorisation.
  await broker.cause('client', { userId: 'ZOLT01', powerOfAttorney: false })
  await begin(page)
})

test('two shares are authorised, and one is revoked 20 minutes later', async ({ page, broker }) => {
  await openHoldings(page)
  await expect(screen(page).getByText('0/50000000')).toBeVisible()
  // Afterwards nothing is selected, which is why the two ticks that follow add up to '2 Scrip(s)'.
  await screen(page).getByRole('checkbox', { name: 'Select all' }).click()
  // Not the first: an open order sells it.
  for (const index of [1, 2]) await rows(page).nth(index).getByRole('checkbox').click()
  const quantity = rows(page).nth(1).getByRole('textbox')
  await quantity.clear()
  // Leaving the field empty has to bring up the error, and a valid number must then make the row
  // count again.
  await quantity.blur()
  await expect(rows(page).nth(1)).toContainText('Invalid quantity')
  await quantity.fill('3')
  await expect(screen(page).getByText('2 Scrip(s)')).toBeVisible()
  await expectAccessible(page, 'depository authorisation')
  await tap(page, 'Authorize')
  await expect(depository(page).getByRole('listitem')).toHaveCount(2)
  await answer(page, 'Authorise')
  await expect(rows(page).nth(1)).toContainText('Authorized Qty 3 of')

  // The clock takes milliseconds: 20 times 60,000 is 20 minutes.
  await broker.cause('clock', { advance: 20 * 60_000 })
  await page.getByRole('tab', { name: 'Revoke' }).click()
  await expect(rows(page)).toHaveCount(2)
  await rows(page).last().getByRole('checkbox').click()
  // The tap on the last row takes it out of the selection, so the other share is revoked. The name
  // is read now, because the locator finds its row anew each time.
  const kept = await rows(page).last().locator('b').innerText()
  await tap(page, 'Revoke')
  await answer(page, 'Authorise')
  await expect(rows(page)).toHaveText([new RegExp(kept)])
})

test('a list that fails says so and can be loaded again', async ({ page, broker }) => {
  // The count is high enough to outlast repeated calls; the fault ends when it is cleared below.
  await broker.cause('fault', { call: 'getEDISSummary', status: 0, times: 100 })
  await openHoldings(page)
  await expect(screen(page).getByText('Your holdings could not be loaded.')).toBeVisible()
  await broker.cause('faults/clear')
  await tap(page, 'Try again')
  await expect(rows(page).first()).toContainText('Authorized Qty 0 of')
  await tap(page, 'Close')
  await expect(page.getByText('eDIS Permission', { exact: true })).toHaveCount(0)
})

test('a delivery sale is sent only after the depository has authorised it', async ({ page, broker }) => {
  const orderCount = async () => (await broker.account()).orders.length
  const before = await orderCount()
  const title = page.getByRole('heading', { name: 'eDIS Permission' })
  const swipe = page.locator('.z-swipe')
  async function confirm() {
    // The swipe control is busy while an earlier attempt is still being handled, and a key pressed
    // then could be lost.
    await expect(swipe).toHaveAttribute('aria-busy', 'false')
    await swipe.press('Enter')
    await expect(page.getByText('1 Scrip(s)')).toBeVisible()
  }
  await openPortfolio(page)
  await screen(page).locator('.z-row', { hasText: 'TCS' }).click()
  await tap(page, 'Sell')
  await expect(page.getByRole('heading', { name: 'Select Exchange' })).toBeVisible()
  await back(page)
  await expect(page.locator('ion-modal.show-modal')).toHaveCount(0)
  // The ticket starts with a quantity of 12, which makes the 13 entered later one too many.
  await expect(screen(page).getByRole('textbox').first()).toHaveValue('12')
  await screen(page).locator('.z-foot .z-btn').last().click()

  await confirm()
  await tap(page, 'Authorize')
  await answer(page, 'Refuse')
  await expect(page.locator('iframe')).toHaveCount(0)
  await page.locator('.edis').getByRole('button', { name: 'Close' }).click()
  await expect(title).toHaveCount(0)

  await confirm()
  await page.locator('.edis').getByRole('textbox').fill('13')
  await tap(page, 'Authorize')
  const dialog = page.locator('ion-modal.z-ask')
  await expect(dialog).toContainText('The quantity exceeds what can still be authorised.')
  // Waits for the backdrop at its full strength, so the sheet behind is dimmed while the dialog
  // asks.
  await expect(dialog.locator('ion-backdrop')).toHaveCSS('opacity', '0.5')
  await tap(dialog, 'OK')
  await expect(dialog).toHaveCount(0)
  await back(page)
  await expect(title).toHaveCount(0)

  await confirm()
  // Counted after the third swipe, so an order sent by a refusal, by the excess quantity or by the
  // swipe itself would show up.
  expect(await orderCount()).toBe(before)
  await tap(page, 'Authorize')
  await answer(page, 'Authorise')
  await expect.poll(orderCount).toBe(before + 1)
  const reports = async () => {
    const log = await page.request.get(`${broker.url}/control/log`)
    return ((await log.json()) as { depository: unknown[] }).depository
  }
  // Two entries for three attempts: the refusal and the approval got to the depository, the excess
  // quantity was stopped before it.
  await expect.poll(reports).toHaveLength(2)
})
