import type { Page } from '@playwright/test'
import { expect, logIn, screen } from '../app'

export const row = (page: Page, name: string) => screen(page).locator('.z-rows li').filter({ hasText: name })
export const names = (page: Page) => screen(page).locator('.z-rows .z-name b')
export const heading = (page: Page) => screen(page).getByRole('heading', { level: 1 }).first()
export const tap = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).last().click()
export const back = (page: Page) => page.evaluate(() => window.phone!.back())

/** From the start of the app to the practice client's first list. */
export async function begin(page: Page) {
  await page.goto('/')
  await logIn(page)
  await expect(names(page).first()).toHaveText('RELIANCE')
}

export async function show(page: Page, list: string) {
  await heading(page).getByRole('button').click()
  await page.getByRole('radio', { name: list, exact: true }).click()
  await expect(heading(page)).toHaveText(list)
}
