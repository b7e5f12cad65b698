/*
 * Takes one phone-sized page through sign-in, watchlist, side menu, search and M-PIN, and runs the
 * accessibility check on each. Before a check the test waits for something that belongs to that
 * screen, so a half-loaded page is not what gets judged.
 */
import { expect, logIn, openMenu, screen, tap, test } from '../app'
import { expectAccessible } from '../app/accessibility'

test.use({ viewport: { width: 360, height: 740 } })

test('the logins, the watchlist, the search and the side menu are accessible', async ({ page }) => {
  const view = screen(page)
  await page.goto('/')
  await expect(view.getByRole('button', { name: 'Exchange Timings' })).toBeVisible()
  await expectAccessible(page, 'sign-in')

  await logIn(page)
  await expect(view.getByText('RELIANCE').first()).toBeVisible()
  await expectAccessible(page, 'watchlist')

  await openMenu(page)
  await expect(page.getByRole('button', { name: 'Sign out' })).toBeVisible()
  await expectAccessible(page, 'side menu')
  await tap(page.locator('ion-menu'), 'Close')

  await tap(view, /^Search/)
  await expect(view).toHaveCount(1)
  await view.locator('input').fill('reliance')
  await expect(view.getByText('RELIANCE').first()).toBeVisible()
  await expectAccessible(page, 'search')

  await page.reload()
  // The reload ends the session but the user stays remembered, so a prompt has to be cancelled
  // before the M-PIN screen is checked.
  await tap(page, 'Cancel')
  await expect(view.getByRole('heading', { name: 'Enter M-Pin' })).toBeVisible()
  await expect(view.getByRole('button', { name: 'Exchange Timings' })).toBeVisible()
  await expectAccessible(page, 'M-PIN')
})
