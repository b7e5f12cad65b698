import type { Page } from '@playwright/test'
import { begin, expect, screen, tap, test } from '../app'
import { openChainFromTabBar } from '../derivatives/steps'
import { openOrders, rows as orders, showMode } from '../orderbook/steps'
import { openCard } from '../orderentry/ticket-steps'
import { openPortfolio } from '../portfolio/steps'

async function picture(page: Page, name: string) {
  // Transitions end, prices and small charts arrive.
  await page.waitForTimeout(3000)
  await page.screenshot({ path: `docs/pictures/${name}.png` })
}

const openTab = (page: Page, name: string) => screen(page).getByRole('navigation').getByText(name).click()

test.use({ scripMaster: true })

test('pictures', async ({ page }) => {
  test.setTimeout(90_000)
  await begin(page)
  await picture(page, 'watchlist')
  await openOrders(page)
  await showMode(page, 'All')
  await expect(orders(page).first()).toBeVisible()
  await picture(page, 'orders')
  await openTab(page, 'Market')
  await picture(page, 'markets')
  await openPortfolio(page)
  await page.getByRole('tab', { name: 'Positions' }).click()
  await picture(page, 'positions')

  await page.evaluate(() => document.body.classList.add('dark'))
  await openTab(page, 'Watchlist')
  await picture(page, 'watchlist-dark')
  await openChainFromTabBar(page)
  await picture(page, 'option-chain')
})

test('pictures of a share', async ({ signedIn: page }) => {
  await openCard(page, 'RELIANCE')
  await page.getByRole('button', { name: 'Scrip details' }).first().click()
  await picture(page, 'quote')
  await tap(page, 'Buy')
  await picture(page, 'ticket')
})
