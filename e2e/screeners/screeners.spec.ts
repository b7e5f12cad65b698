/*
 * Drives the screeners and the market statistics through the real screens, with answers that the
 * test broker is told to give. Each test enters through `openHome`, which replaces the side menu,
 * starts the app and waits for the empty first tab. From there the tests switch tabs and open
 * lists, and go back to the tabs before they open the next list.
 */
import type { Page } from '@playwright/test'
import { back, begin, expect, openMenu, screen, sheet, tap, test, type Broker } from '../app'
import { expectAccessible } from '../app/accessibility'

const tab = (page: Page, name: string) => screen(page).getByRole('tab', { name, exact: true }).click()

/** The broker's side menu can name any screen. */
async function openHome(page: Page, broker: Broker) {
  const entry = { id: 50, displayName: 'Screeners', iconUrl: '', menuUrl: '/screener-main', isUrl: 0 }
  // A fault with status 200 serves as a canned answer: the menu then holds just this entry. It has
  // to be set before `begin`, so that it is in place when the app starts.
  await broker.cause('fault', { call: 'dynamicmenu.json', status: 200, body: [entry] })
  await begin(page)
  await openMenu(page)
  await page.getByText('Screeners', { exact: true }).click()
  await expect(screen(page).getByText('No information available')).toBeVisible()
}

test('a scan keeps its filter, and a row opens the ticket', async ({ page, broker }) => {
  await openHome(page, broker)
  await tab(page, 'Price Based')
  await expectAccessible(page, 'the screeners')
  await tap(page, /^Top Gainers/)
  await tap(page, 'Favourite')

  await tap(page, 'Sort & Filter')
  await tap(sheet(page), /^Segment/)
  await expect(sheet(page)).toContainText('Currency')
  // The key closes the options and the sheet below them.
  await back(page)
  await expect(sheet(page)).toHaveCount(0)

  await tap(page, 'Sort & Filter')
  // The segment is chosen before the instrument, and each pass opens a row and picks one option
  // from it.
  for (const [row, option] of [
    [/^Segment/, 'Derivative'],
    [/^Instrument/, 'Futures'],
  ] as const) {
    await tap(page, row)
    await page.getByRole('radio', { name: option }).click()
    // The options open as a modal above the sheet. Waiting until one modal is left makes sure that
    // the options are gone before the next row, or Apply, is tapped.
    await expect(page.locator('ion-modal.show-modal')).toHaveCount(1)
  }
  await tap(page, 'Apply')
  await expect(sheet(page)).toBeHidden()
  await expect(screen(page).getByRole('button', { name: 'NEAR MONTH' })).toBeVisible()
  await expectAccessible(page, 'the results of a scan')

  await back(page)
  await tab(page, 'My Favourites')
  await tap(page, /^Top Gainers/)
  // The filter was applied after the scan had become a favourite, and yet opening it from the
  // favourites has to show Futures.
  await expect(screen(page).getByRole('button', { name: 'Futures' })).toBeVisible()
  await tap(page, 'Favourite')
  await expect(screen(page).getByRole('button', { name: 'Favourite' })).toHaveAttribute(
    'aria-pressed',
    'false',
  )
  await screen(page)
    .getByRole('button', { name: /^Trade / })
    .first()
    .click()
  // The results have a Favourite button and the ticket has none, so a count of zero shows that the
  // results have left.
  await expect(screen(page).getByRole('button', { name: 'Favourite' })).toHaveCount(0)
  // Both screens are in view while the ticket slides in.
  await expect(screen(page).last()).toContainText(/buy/i)
})

test('the market statistics, and one that fails', async ({ page, broker }) => {
  await openHome(page, broker)
  await tab(page, 'Market Diary')
  // With `times: 1` the first request fails and the one sent by Try again gets the normal answer.
  await broker.cause('fault', { call: 'GetBulkBlockDealData', status: 500, times: 1 })
  await tap(page, /^BULK/)
  await tap(page, 'Try again')
  await expect(
    screen(page)
      .getByText(/^Transacted By/)
      .first(),
  ).toBeVisible()
  await expectAccessible(page, 'the deals')
  await back(page)

  await tap(page, /^MERGER/)
  await expect(screen(page).getByText('From Company').first()).toBeVisible()
  await expectAccessible(page, 'the mergers')
  await back(page)

  await tap(page, /^FII/)
  await tab(page, 'Mutual Funds')
  await expect(screen(page).getByText('Net Purchase Sales').first()).toBeVisible()
  await expectAccessible(page, 'the institutions')
  await back(page)

  await tap(page, /^PREMIUM/)
  await tab(page, 'Discount')
  await screen(page)
    .getByRole('button', { name: /Discount$/ })
    .first()
    .click()
  await expect(screen(page).getByText('PREMIUM / DISCOUNT')).toHaveCount(0)
})

test('days without a date are shown once each, also after scrolling', async ({ page, broker }) => {
  // Only every third entry has a date: entries 0, 3 and 6 get 2010, 2013 and 2016, while 1, 2, 4
  // and 5 get null. The purchase is `i + 1` and thus unique, so it identifies an entry even where
  // the date cannot.
  const resultset = Array.from({ length: 40 }, (_, i) => ({
    FIIDate: i % 3 ? null : `05-Jan-20${10 + i}`,
    EquityGrossPurchase: i + 1,
  }))
  const body = { ResponseObject: { type: 'success', recordcount: 40, resultset } }
  await openHome(page, broker)
  await broker.cause('fault', { call: 'GetFIIDIIMFData', status: 200, body })
  await tab(page, 'Market Diary')
  await tap(page, /^FII/)
  const purchases = screen(page).locator('tbody tr:first-child td:nth-child(2)')
  await expect(purchases.first()).toHaveText('1.00')
  // The later entries are not drawn at once, so scrolling to the last drawn one is repeated until
  // entry 16, and then 24, appears. The exact count of 1 also rejects a value that is drawn twice.
  for (const drawn of [16, 24]) {
    await expect(async () => {
      await purchases.last().scrollIntoViewIfNeeded()
      await expect(purchases.filter({ hasText: `${drawn}.00` })).toHaveCount(1, { timeout: 500 })
    }).toPass()
    const texts = await purchases.allTextContents()
    // A set drops duplicates, so its size equals the number of texts only if no entry was drawn
    // twice.
    expect(new Set(texts).size).toBe(texts.length)
  }
})
