import type { Page } from '@playwright/test'
import { expect, openTab, screen } from '../app'

export const rows = (page: Page) => screen(page).locator('.z-rows .z-row')
export const names = (page: Page) => rows(page).locator('.z-name b')
export const card = (page: Page) => screen(page).getByRole('region', { name: 'Summary' })

export async function openPortfolio(page: Page) {
  await openTab(page, 'Portfolio')
  await expect(page.getByRole('tab', { name: 'Holdings' })).toBeVisible()
}
