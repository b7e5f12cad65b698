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
