/*
 * Checks the quote screen of a share against prices that the test sets at the broker. `openQuote`
 * goes from the share's card to its details and returns only when the depth holds figures, so the
 * tests can tap a bid or change tabs straight away. The second test walks through the remaining
 * tabs and ends with an alert whose removal fails once.
 */
import type { Page } from '@playwright/test'
import { back, begin, expect, screen, tap, test } from '../app'
import { openCard } from '../orderentry/ticket-steps'
import { heading } from '../watchlist/steps'

const reliance = { exchange: 'NSE_EQ', token: '100' }
const bids = (page: Page) => screen(page).getByRole('table', { name: 'Bids' })
const tab = (page: Page, name: string) => screen(page).getByRole('tab', { name }).click()

async function openQuote(page: Page, symbol: string) {
  await openCard(page, symbol)
  await page.getByRole('button', { name: 'Scrip details' }).first().click()
  await expect(heading(page)).toContainText(symbol)
  // The table can be there before its figures, so a digit is awaited rather than the table itself.
  await expect(bids(page)).toContainText(/\d/)
}

test('a live quote with its depth; a tapped bid sells at its price; the other exchange and back', async ({
  page,
  broker,
}) => {
  await broker.cause('price', { ...reliance, price: 2900 })
  await begin(page)
  await openQuote(page, 'RELIANCE')
  await expect(screen(page).getByLabel('Last price')).toContainText('2,900.00')
  // The price changes while the quote is open, and nothing is tapped or reloaded before the new
  // one is expected.
  await broker.cause('price', { ...reliance, price: 2910.5 })
  await expect(screen(page).getByLabel('Last price')).toContainText('2,910.50')
  await expect(screen(page).getByText(/^[\d,.]+ Cr$/)).toBeVisible()

  // The name is matched as a part of the cell's text, so '2,910' finds a bid shown as 2,910.50.
  // The first match is taken because more than one cell may contain it.
  await bids(page).getByRole('cell', { name: '2,910', exact: false }).first().click()
  await expect(heading(page)).toContainText('Sell RELIANCE')
  await back(page)
  await expect(screen(page)).toHaveCount(1)
  await screen(page).getByRole('radio', { name: 'BSE', exact: true }).click()
  await expect(heading(page)).toContainText('BSE')
  await screen(page).getByRole('radio', { name: 'NSE', exact: true }).click()
  await expect(heading(page)).toContainText('NSE')
  // After the detour to the other exchange the price must again be the one last set for NSE.
  await expect(screen(page).getByLabel('Last price')).toContainText('2,910.50')
})

test('events and company information; an alert stays while its removal fails', async ({
  signedIn: page,
  broker,
}) => {
  await openQuote(page, 'RELIANCE')
  await tab(page, 'Events')
  await screen(page).getByRole('group', { name: 'Corporate Action' }).getByText('Dividend').click()
  await screen(page).locator('.z-rows').getByRole('button', { name: /Final/ }).first().click()
  await expect(page.getByText('Announcement Date')).toBeVisible()
  await back(page)

  await tab(page, 'Company Information')
  await expect(screen(page).getByText('Price Tick (Rs.)')).toBeVisible()
  await expect(screen(page).getByText('NSE,BSE')).toBeAttached()

  await tab(page, 'Alerts')
  // Only the first removal fails. The second tap on 'Remove Alert' sends the request again without
  // starting over from the list, and that one succeeds.
  await broker.cause('fault', { call: 'deleteScripAlert', status: 500, times: 1 })
  await tap(page, 'Remove alert')
  await tap(page, 'Remove Alert')
  await expect(page.getByText('Alert has been not deleted')).toBeVisible()
  await tap(page, 'Remove Alert')
  await expect(page.getByText('Alert deleted successfully')).toBeVisible()
  await expect(screen(page).getByText('No Alerts found')).toBeVisible()
})
