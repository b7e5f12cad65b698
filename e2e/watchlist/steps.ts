/*
 * Locators for the list on screen, and a step that switches lists and waits for the new heading.
 */
import type { Page } from '@playwright/test'
import { expect, screen } from '../app'

/**
 * `hasText` also matches part of a name, in any case.
 */
export const row = (page: Page, name: string) => screen(page).locator('.z-rows li').filter({ hasText: name })
export const names = (page: Page) => screen(page).locator('.z-rows .z-name b')
export const heading = (page: Page) => screen(page).getByRole('heading', { level: 1 }).first()

export async function show(page: Page, list: string) {
  await heading(page).getByRole('button').click()
  await page.getByRole('radio', { name: list, exact: true }).click()
  await expect(heading(page)).toHaveText(list)
}
