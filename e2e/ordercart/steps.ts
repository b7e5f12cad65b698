import type { Page } from '@playwright/test'
import { expect, openMenu, screen, tap } from '../app'
import { heading } from '../watchlist/steps'

export const rows = (page: Page, text?: string) =>
  screen(page).locator('.z-rows li').filter({ hasText: text })

/** Waits until the screen with that title is the only one in view. */
export async function expectScreen(page: Page, title: string | RegExp) {
  await expect(heading(page)).toHaveText(title)
  await expect(screen(page)).toHaveCount(1)
}

export async function openCartList(page: Page) {
  // A screen that is still coming into view closes the menu again.
  await expect(async () => {
    await openMenu(page)
    await page.locator('ion-menu').getByText('Order carts').click({ timeout: 2000 })
  }).toPass()
  await expectScreen(page, 'Order Cart')
}

export async function editCart(page: Page, name: string) {
  await tap(page, `Edit ${name}`)
  await expectScreen(page, name)
}

export async function fromMenu(page: Page, entry: string) {
  await tap(page, 'Cart actions')
  await tap(page, entry)
}

export async function nameCart(page: Page, name: string) {
  await page.getByLabel('Cart name').fill(name)
  await tap(page, 'Save')
}

/** In the search: adds the first hit whose row has that text. */
export async function addFromSearch(page: Page, text: string, hit: string | RegExp) {
  await screen(page).getByPlaceholder('Search eg: infy eq').fill(text)
  await screen(page)
    .getByRole('listitem')
    .filter({ hasText: hit })
    .first()
    .getByRole('button', { name: /^Add/ })
    .click()
}
