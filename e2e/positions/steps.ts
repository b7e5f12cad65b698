/*
 * Steps for tests that deal with positions. They reach them through the portfolio tab or through
 * the pane of the orders screen, choose entries of a menu, and make the test broker report trades.
 * The pane that `openPositionsPane` returns can be passed to `positions`, which then finds rows
 * inside that pane alone.
 */
import type { Locator, Page } from '@playwright/test'
import { expect, openTab, screen, type Broker } from '../app'
import { openPortfolio } from '../portfolio/steps'

export const positions = (within: Page | Locator) => within.locator('.z-row.position')

export async function openPositionsTab(page: Page) {
  await openPortfolio(page)
  await page.getByRole('tab', { name: 'Positions' }).click()
}

/** Opens the orders screen and pulls its pane up to full height. */
export async function openPositionsPane(page: Page) {
  await openTab(page, 'Orders')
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

/**
 * `fields` is spread last, so a caller can replace the user or the product too.
 */
export const book = (broker: Broker, fields: object) =>
  broker.cause('trade', { userId: 'ZOLT02', product: 'INTRADAY', ...fields })
