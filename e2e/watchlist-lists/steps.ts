/*
 * Shared steps that find the rows of the list on screen, choose one of its actions and switch to
 * another list.
 */
import type { Page } from '@playwright/test'
import { screen, tap } from '../app'

export const rows = (page: Page) => screen(page).locator('.z-rows .z-name b')
/** The address at which lists of scrips are saved. */
export const storing = 'appsync/watchlist'

export async function choose(page: Page, action: string) {
  await screen(page).getByRole('button', { name: 'More actions' }).click()
  await tap(page, action)
}

/**
 * Without `kind` the chooser stays on the kind it opens with.
 */
export async function showList(page: Page, name: string, kind?: 'Mutual funds') {
  await screen(page).getByRole('heading', { level: 1 }).getByRole('button').first().click()
  if (kind) await page.getByRole('radio', { name: kind }).click()
  await page.getByRole('radio', { name, exact: true }).click()
}
