/*
 * Replaces the side menu with two links, a page of the broker and a `javascript:` address, and
 * opens them one after the other. The first must load in the frame with its address unchanged; the
 * second must leave the frame without any address and show a message instead.
 */
import { begin, expect, openMenu, screen, tap, test } from '../app'

const link = (id: number, displayName: string, menuUrl: string) => ({
  id,
  displayName,
  menuUrl,
  iconUrl: 'link-outline',
  isUrl: 1,
  openMode: 0,
  guestMode: 1,
})

test('a menu link opens in the frame, and a script address opens nothing', async ({ page, broker }) => {
  // The query and the fragment are there to show that the address reaches the frame whole.
  const address = `${broker.url}/pages/disclaimer?a=1&b=2#end`
  const body = [link(60, 'Terms', address), link(61, 'Trap', 'javascript:top.document.title="taken"')]
  await broker.cause('fault', { call: 'dynamicmenu.json', status: 200, body })
  await begin(page)
  const frame = screen(page).locator('iframe')

  await openMenu(page)
  await page.locator('ion-menu').getByText('Terms').click()
  await expect(screen(page).getByRole('heading', { name: 'Terms' })).toBeVisible()
  await expect(frame.contentFrame().getByText('Prices here are made up')).toBeVisible()
  await expect(frame).toHaveAttribute('src', address)
  await tap(screen(page), 'Back')
  await expect(page.locator('iframe')).toHaveCount(0)

  await openMenu(page)
  await page.locator('ion-menu').getByText('Trap').click()
  await expect(screen(page).getByRole('heading', { name: 'Trap' })).toBeVisible()
  await expect(frame).not.toHaveAttribute('src')
  await expect(screen(page).getByText('This page could not be opened.')).toBeVisible()
  // Had the script run, the title would now be "taken".
  await expect(page).toHaveTitle('Zolt')
})
