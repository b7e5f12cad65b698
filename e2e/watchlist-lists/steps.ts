import type { Page } from '@playwright/test'
import { logIn, screen } from '../app'

export const tap = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).last().click()
export const rows = (page: Page) => screen(page).locator('.z-rows .z-name b')
/** The call by which lists of scrips are stored. */
export const storing = 'appsync/watchlist'

export async function begin(page: Page) {
  // The tour may begin under the phone's share sheet, where nobody can end it.
  await page.addInitScript(() => {
    const seen = JSON.stringify(JSON.stringify(['watchlist']))
    for (const client of ['ZOLT01', 'ZOLT02']) localStorage.setItem(`zolt.toursSeen_${client}`, seen)
  })
  await page.goto('/')
  await logIn(page)
}

export async function choose(page: Page, action: string) {
  await screen(page).getByRole('button', { name: 'More actions' }).click()
  await tap(page, action)
}

export async function showList(page: Page, name: string, kind?: 'Mutual funds') {
  await screen(page).getByRole('heading', { level: 1 }).getByRole('button').first().click()
  if (kind) await page.getByRole('radio', { name: kind }).click()
  await page.getByRole('radio', { name, exact: true }).click()
}
