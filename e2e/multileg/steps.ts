import type { Page } from '@playwright/test'
import { expect, screen, tap, type Broker } from '../app'
import { openSearch } from '../search/steps'

export const legs = (page: Page) => screen(page).getByRole('list', { name: 'Legs' }).getByRole('listitem')
export const review = (page: Page) => page.locator('ion-modal.show-modal').last()
export const line = (page: Page, text: string) =>
  review(page).locator('dl > div').filter({ hasText: text }).locator('dd')

/** Contrast cannot be measured while the review fades in. */
export const reviewShown = (page: Page) =>
  expect(review(page).locator('.modal-wrapper')).toHaveCSS('opacity', '1')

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
  const original = await page.evaluateHandle(() => {
    const start = window.setTimeout
    const held = (run: () => void, delay?: number) => start(run, delay === 2000 ? 1e9 : delay)
    Object.assign(window, { setTimeout: held })
    return start
  })
  await tap(page, 'Confirm Order')
  await expect(review(page)).toContainText('Order ID : ')
  await original.evaluate((setTimeout) => void Object.assign(window, { setTimeout }))
}

/** The broker's spread and multileg orders. */
export const book = async (broker: Broker, userId?: string) => (await broker.account(userId)).multileg
