import type { Page } from '@playwright/test'
import { expect, screen } from '../app'

export const installedBuild = (page: Page) =>
  page.evaluate(() => localStorage.getItem('zolt.SCRIP_ONBOARD_BUILD'))

/** Waits until the scrip master is installed and indexed. Needs `test.use({ scripMaster: true })`. */
export const masterInstalled = (page: Page) =>
  expect.poll(() => installedBuild(page), { timeout: 90_000 }).not.toBeNull()

/** Opens the search of the tab bar. */
export async function openSearch(page: Page) {
  await screen(page).getByRole('button', { name: 'Search' }).last().click()
  await expect(screen(page).getByRole('searchbox')).toBeFocused()
}
