import type { Page } from '@playwright/test'
import { expect, holdTimers, screen, sheet, tap } from '../app'
import { heading, row } from '../watchlist/steps'

export const field = (page: Page, label: string) => screen(page).getByLabel(label, { exact: true })

/** Picks a side, a price tab, or an option of the open sheet. */
export const pick = (page: Page, name: string | RegExp) =>
  page.getByRole('radio', { name, exact: true }).last().click()

/** The "Buy" or "Sell" button on the card that a tap on the watchlist's row opens. */
export const cardButton = (page: Page, symbol: string | RegExp, side: 'Buy' | 'Sell') =>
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

/** Taps the ticket's order button and waits for the confirmation. */
export async function confirm(page: Page, button: string) {
  await tap(screen(page), button)
  await expect(sheet(page).getByRole('heading')).toContainText('Confirm your')
}

/** Drags the confirmation's knob to the far end. */
export async function swipe(page: Page) {
  const track = page.getByRole('button', { name: /^Swipe to/ })
  await track.hover({ position: { x: 24, y: 24 } })
  const { x, y, width } = (await track.boundingBox())!
  await page.mouse.down()
  await page.mouse.move(x + width, y + 24, { steps: 4 })
  await page.mouse.up()
}

/** Keeps the result of new orders from closing after its five seconds, which a slow machine would miss. */
export const keepResult = (page: Page) => holdTimers(page, 5000)

export async function swipeAndKeepResult(page: Page) {
  await keepResult(page)
  await swipe(page)
}
