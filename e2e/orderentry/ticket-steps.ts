import type { Page } from '@playwright/test'
import { expect, screen } from '../app'
import { heading, row } from '../watchlist/steps'

export const field = (page: Page, label: string) => screen(page).getByLabel(label, { exact: true })

/** Picks a side, a price tab, or an option of the open sheet. */
export const pick = (page: Page, name: string | RegExp) =>
  page.getByRole('radio', { name, exact: true }).last().click()

/** The "Buy" or "Sell" button on the card that a tap on the watchlist's row opens. */
export const cardButton = (page: Page, symbol: string, side: 'Buy' | 'Sell') =>
  page.getByRole('group').filter({ hasText: symbol }).first().getByRole('button', { name: side })

export const openCard = (page: Page, symbol: string) => row(page, symbol).first().locator('.z-row').click()

/** Opens the ticket for a scrip of the watchlist in view, and waits for its first price. */
export async function openTicket(page: Page, symbol: string, side: 'Buy' | 'Sell' = 'Buy') {
  await openCard(page, symbol)
  await cardButton(page, symbol, side).click()
  await expect(screen(page)).toHaveCount(1)
  await expect(heading(page)).toContainText(`${side} ${symbol}`)
  await expect(field(page, 'Limit')).toHaveValue(/\d/)
}
