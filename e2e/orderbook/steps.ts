import type { Page } from '@playwright/test'
import { expect, openTab, screen } from '../app'

/** The rows of the order list on show, or those of one symbol. */
export const rows = (page: Page, symbol?: string) =>
  screen(page).locator('ion-content li').filter({ hasText: symbol })

export async function openOrders(page: Page) {
  await openTab(page, 'Orders')
  await expect(screen(page).getByRole('tab', { name: /^All \(/ })).toBeVisible()
}

export const showMode = (page: Page, mode: 'Open' | 'Completed' | 'All') =>
  screen(page).getByRole('tab', { name: mode }).click()

export async function showKind(page: Page, name: string) {
  await screen(page).locator('#btnOrderDrpdwn').click()
  const radio = page.getByRole('radio', { name })
  await radio.click()
  await expect(radio).toBeHidden()
}
