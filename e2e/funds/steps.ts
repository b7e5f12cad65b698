import type { Page } from '@playwright/test'
import { expect, openMenu, screen, tap } from '../app'

export const menuEntry = (page: Page) => page.locator('ion-menu').getByRole('button', { name: /^Funds/ })

export async function openFunds(page: Page) {
  await openMenu(page)
  await menuEntry(page).click()
  await expect(available(page)).toBeVisible()
}

export const available = (page: Page) => screen(page).locator('#btnfundChart strong')

export const amount = (page: Page) => screen(page).getByLabel('Amount', { exact: true })

/** Runs an entry of the funds home's menu. */
export async function act(page: Page, name: string) {
  await tap(page, 'Funds actions')
  await tap(page.locator('ion-modal'), name)
}

/** Holds a request back until the returned function is called. */
export async function hold(page: Page, address: RegExp) {
  let release!: () => void
  const held = new Promise<void>((resolve) => (release = resolve))
  await page.route(address, (route) => held.then(() => route.continue()))
  return release
}
