/*
 * Changes the order preferences, saves them on leaving, and checks that a new ticket starts with
 * them. The screen is reached through a menu entry that the test supplies, and the ticket is
 * opened from the watchlist's card. The market protection is visited twice in between, to see that
 * its value is kept.
 */
import { back, begin, expect, openMenu, screen, sheet, tap, test } from '../app'
import { expectAccessible } from '../app/accessibility'
import { cardButton, field, openCard, pick } from './ticket-steps'

test('saved order preferences start the next order', async ({ page, broker }) => {
  // The broker's side menu can name any screen.
  const entry = { id: 50, displayName: 'Preferences', iconUrl: '', menuUrl: '/order-product-type', isUrl: 0 }
  // A "fault" with status 200 simply replaces the reply. It is set before signing in, so that the
  // menu is already the test's own when it is loaded.
  await broker.cause('fault', { call: 'dynamicmenu.json', status: 200, body: [entry] })
  await begin(page)
  await openMenu(page)
  await page.getByText('Preferences', { exact: true }).click()

  for (const [row, option] of [
    [/^Product Type/, 'MTF'],
    [/^Order Type/, 'MARKET'],
  ] as const) {
    await tap(screen(page), row)
    await pick(page, option)
    await tap(sheet(page), 'Close')
    // The next row lies behind the sheet, so the loop waits until it is gone.
    await expect(sheet(page)).toBeHidden()
  }
  await expectAccessible(page, 'the order preferences')

  await tap(screen(page), 'Market Protection')
  await tap(page, /^More Enter Protection % :/)
  await expect(screen(page)).toHaveCount(1)
  await expectAccessible(page, 'the market protection')
  await back(page)
  await tap(screen(page), 'Market Protection')
  // The raised value must survive leaving the screen, although nothing has been saved yet.
  await expect(field(page, 'Enter Protection % :')).toHaveValue('1.00')
  await expect(screen(page)).toHaveCount(1)
  await back(page)
  // A list of one text also demands that there is exactly one such heading, so no second copy of
  // the screen is left.
  await expect(screen(page).getByRole('heading', { level: 1 })).toHaveText(['Order Preferences'])

  await tap(screen(page), 'Back')
  // Going back with changes brings up the question, and the preferences are stored from there.
  await tap(page.getByRole('alertdialog'), 'Save')
  await expect(page.getByText('Your preferences saved successfully.')).toBeVisible()
  await openCard(page, 'RELIANCE')
  await cardButton(page, 'RELIANCE', 'Buy').click()
  await expect(screen(page).getByRole('tab', { selected: true })).toContainText('MTF')
  await expect(screen(page).getByRole('radio', { name: 'Market', exact: true })).toBeChecked()
})
