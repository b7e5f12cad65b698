import type { Page } from '@playwright/test'
import { expect, screen } from '../app'

/** The rows of the chain on show that are drawn. */
export const contracts = (page: Page) => screen(page).locator('.z-chain-list li')
export const spot = (page: Page) =>
  screen(page)
    .getByRole('button', { name: /^Spot Price: \d/ })
    .last()

/** Opens the nearest expiry of NIFTY from the search that is on show. */
export async function openChain(page: Page) {
  const view = screen(page)
  await view.getByRole('searchbox').fill('nifty opt')
  await view.getByRole('tab', { name: 'Options' }).click()
  await view
    .locator('li', { has: page.getByText('NIFTY', { exact: true }) })
    .getByRole('button', { name: 'Option Chain' })
    .first()
    .click()
  await expect(spot(page)).toBeVisible()
}

export async function openChainFromTabBar(page: Page) {
  await screen(page).getByRole('button', { name: 'Search' }).last().click()
  await openChain(page)
}
