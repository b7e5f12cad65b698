import type { Page } from '@playwright/test'
import { expect, holdTimers, screen, sheet, tap, type Broker } from '../app'
import { openSearch } from '../search/steps'

export const legs = (page: Page) => screen(page).getByRole('list', { name: 'Legs' }).getByRole('listitem')
export const line = (page: Page, text: string) =>
  sheet(page).locator('dl > div').filter({ hasText: text }).locator('dd')

/** Contrast cannot be measured while the review fades in. */
export const reviewShown = (page: Page) =>
  expect(sheet(page).locator('.modal-wrapper')).toHaveCSS('opacity', '1')

/** Searches, and opens the ticket of the first hit whose name matches. */
export async function trade(page: Page, text: string, hit: RegExp) {
  await openSearch(page)
  await screen(page).getByRole('searchbox').fill(text)
  await screen(page).getByRole('button', { name: hit }).first().click()
}

export async function openSpread(page: Page, exchange = 'NSE') {
  await trade(page, 'SBIN FUT', new RegExp(`^Trade SBIN [A-Z]{3}-[A-Z]{3} .* ${exchange}$`))
  await expect(legs(page)).toHaveText([/^Sell\s+SBIN/, /^Buy\s+SBIN/])
  await expect(screen(page)).toHaveCount(1)
}

/** Taps the order button of the form, then "Confirm Order". */
export async function send(page: Page, button = 'Place Order') {
  await tap(screen(page), button)
  await tap(page, 'Confirm Order')
}

/** Confirms the order and keeps its result on show. It would close after two seconds, too soon for a busy machine. */
export async function confirmAndHold(page: Page) {
  const restoreTimers = await holdTimers(page, 2000)
  await tap(page, 'Confirm Order')
  await expect(sheet(page)).toContainText('Order ID : ')
  await restoreTimers()
}

/** The broker's spread and multileg orders. */
export const book = async (broker: Broker, userId?: string) => (await broker.account(userId)).multileg
