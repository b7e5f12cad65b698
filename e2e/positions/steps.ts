import type { Locator, Page } from '@playwright/test'
import { begin, expect, screen, tap, type Broker } from '../app'
import { openPortfolio } from '../portfolio/steps'

export const positions = (within: Page | Locator) => within.locator('.z-row.position')

/** Logs in as the user who has only what the test gave them, and declines the offer of a first watchlist. */
export async function beginWithEmptyAccount(page: Page) {
  await begin(page, 'ZOLT02')
  await expect(page.getByPlaceholder('Name your watchlist')).toBeVisible()
  await tap(page, 'Back')
}

export async function openPositionsTab(page: Page) {
  await openPortfolio(page)
  await page.getByRole('tab', { name: 'Positions' }).click()
}

/** Opens the orders screen and pulls its pane up to full height. */
export async function openPositionsPane(page: Page) {
  await screen(page).getByRole('navigation').getByText('Orders').click()
  await screen(page).locator('#btnNetPosition').click()
  const pane = page.locator('ion-modal.show-modal').first()
  await pane.getByRole('button', { name: 'Expand' }).click()
  await expect(pane.getByRole('button', { name: 'Sort and filter' })).toBeVisible()
  return pane
}

export async function chooseFromMenu(page: Page, item: string) {
  await screen(page).getByRole('button', { name: 'More', exact: true }).click()
  await page.getByRole('menuitem', { name: item, exact: true }).click()
}

export async function hold(broker: Broker, symbol: string, price: number, exchange = 'NSE_EQ') {
  const { nToken: token } = await broker.cause<{ nToken: string }>('scrip', { exchange, symbol })
  await broker.cause('price', { exchange, token, price })
}

export const book = (broker: Broker, fields: object) =>
  broker.cause('trade', { userId: 'ZOLT02', product: 'INTRADAY', ...fields })
