import type { Page } from '@playwright/test'
import { back, begin, expect, holdPrice, screen, tap, test } from '../app'
import { drag } from '../ui/drag'
import { choose, rows, showList, storing } from './steps'

/** Repeats the key press, which is lost while a sheet closes or the screen slides in. */
const moveToTop = (page: Page, name: string) =>
  expect(async () => {
    await screen(page)
      .getByRole('button', { name: `Move ${name}`, exact: true })
      .press('ArrowUp')
    expect(await rows(page).first().textContent()).toBe(name)
  }).toPass({ intervals: [100] })

/** Logs in as the user without a list, who lands on the screen that creates one. */
async function beginWithoutList(page: Page) {
  await begin(page, 'ZOLT02')
  await expect(screen(page).getByPlaceholder('Name your watchlist')).toBeVisible()
}

test('scrips are removed and reordered; a failed save keeps the changes and shows an error', async ({
  signedIn: page,
  newDevice,
  broker,
}) => {
  test.slow() // two devices
  await expect(rows(page).first()).toHaveText('RELIANCE')
  await broker.cause('fault', { call: storing, method: 'PUT', status: 500, times: 1 })
  await choose(page, 'Reorder scrips')
  await screen(page).getByRole('button', { name: 'Remove TCS' }).click()
  await moveToTop(page, 'HDFCBANK')
  await tap(page, 'Done')
  await tap(page, 'Yes')
  await expect(page.getByText('Something went wrong, Kindly Try Again')).toBeVisible()
  await expect(screen(page).getByRole('button', { name: 'Keep TCS', exact: true })).toBeVisible()

  await tap(page, 'Done')
  await tap(page, 'Yes')
  await expect(screen(page).getByText('MY STOCKS')).toBeVisible()
  await expect(rows(page)).toHaveText([/^HDFCBANK/, /^RELIANCE/, /^INFY/, ...Array<RegExp>(6).fill(/./)])
  // A second device shows what the gateway has stored.
  await page.close()
  const other = await newDevice()
  await begin(other)
  await expect(rows(other).first()).toHaveText('HDFCBANK')
})

test('a predefined list is copied; without a network the screen stays and shows an error', async ({
  page,
}) => {
  await beginWithoutList(page)
  await tap(page, 'Back')
  await screen(page).getByRole('heading', { level: 1 }).getByRole('button').first().click()
  await tap(page, 'Create Watchlist (0/10)')
  await expect(screen(page).getByText('Choose from these top picks')).toBeVisible()
  await screen(page)
    .getByRole('button', { name: /^NIFTY BANK/ })
    .click()
  await expect(screen(page).getByText('12 Scrips')).toBeVisible()
  await page.evaluate(() => window.phone!.offline())
  await tap(page, 'Done')
  await expect(page.getByText('Something went wrong, Kindly Try Again')).toBeVisible()
  await expect(screen(page).getByText('12 Scrips')).toBeVisible()

  await page.evaluate(() => window.phone!.online())
  await tap(page, 'Done')
  await expect(screen(page).getByRole('button', { name: 'NIFTY BANK', exact: true })).toBeVisible()
  await expect(rows(page)).toHaveCount(12)
})

test('a new list keeps its name during the search, and is created from the picks', async ({ page }) => {
  await beginWithoutList(page)
  const name = screen(page).getByPlaceholder('Name your watchlist')
  await name.fill('steel 1')
  await tap(page, 'Create')
  await expect(screen(page).getByRole('searchbox')).toBeFocused()
  // The back key does nothing while a screen slides in.
  await expect(screen(page)).toHaveCount(1)
  await back(page)
  await expect(page.getByRole('searchbox')).toHaveCount(0)
  await expect(name).toHaveValue('steel1')
  await expect(screen(page).getByText('Top Picks')).toBeVisible()

  await tap(page, 'Create')
  await screen(page).getByRole('searchbox').fill('tatasteel')
  await screen(page).getByRole('button', { name: 'Add TATASTEEL' }).first().click()
  await tap(page, 'Done')
  await expect(screen(page).getByRole('button', { name: 'STEEL1' })).toBeVisible()
  await expect(rows(page)).toHaveText(['TATASTEEL'])
})

test('a guest’s lists are stored on the device, and get new prices when they are pulled down', async ({
  page,
  broker,
}) => {
  await page.goto('/')
  await expect(page.getByLabel('User ID')).toBeVisible()
  // The record that a guest's registration stores.
  await page.evaluate(() => {
    const guest = { guestMode: true, userId: '9000000001', access_token: 'G.1', isGuestUser: true }
    localStorage.setItem('zolt.savedUser', JSON.stringify(JSON.stringify(guest)))
  })
  await page.reload()
  await screen(page)
    .getByRole('button', { name: /^NIFTY BANK/ })
    .click()
  await expect(screen(page).getByRole('button', { name: 'NIFTY BANK', exact: true })).toBeVisible()
  await expect(rows(page)).toHaveCount(12)
  await tap(page, 'Ok') // the notice that a guest's prices are delayed
  await holdPrice(broker, 'HDFCBANK', 1234.5)
  await drag(page, [180, 200], [180, 560])
  await expect(screen(page).getByText('1,234.50')).toBeVisible()
  const second = await rows(page).nth(1).innerText()
  await choose(page, 'Remove scrip')
  await screen(page)
    .getByRole('button', { name: /^Remove/ })
    .first()
    .click()
  await tap(page, 'Done')
  await tap(page, 'Yes')
  await expect(rows(page)).toHaveCount(11)
  await page.reload()
  await expect(rows(page).first()).toHaveText(second)
  await tap(page, 'Ok')
  await choose(page, 'Share watchlist')
  await expect(page.getByRole('button', { name: 'Pdf' })).toBeVisible()
  await expect(page.getByRole('button', { name: 'Zolt', exact: true })).toHaveCount(0)
})

test('a scrip goes from the search into a list, or into a new one; a failed save adds nothing', async ({
  signedIn: page,
  broker,
}) => {
  const add = async () => {
    await tap(page, 'Search')
    await screen(page).getByRole('searchbox').fill('tatasteel')
    await screen(page).getByRole('button', { name: 'Add TATASTEEL' }).first().click()
  }
  await add()
  await broker.cause('fault', { call: storing, method: 'PUT', status: 500, times: 1 })
  await tap(page, 'MY STOCKS')
  await expect(page.getByText('Something went wrong, Kindly Try Again')).toBeVisible()
  await tap(page, 'MY STOCKS')
  await expect(page.getByText('Add to watchlist', { exact: true })).toBeHidden()
  await tap(page, 'Back')
  await expect(rows(page)).toHaveCount(11)

  await add()
  await tap(page, 'MY STOCKS Added')
  await expect(page.getByText('Scrip already exist in watchlist.')).toBeVisible()
  await tap(page, 'Create Watchlist (5/10)')
  await screen(page).getByPlaceholder('Name your watchlist').fill('steel')
  await expect(screen(page).getByText('Top Picks')).toHaveCount(0)
  await screen(page).getByRole('button', { name: 'Create' }).dblclick()
  await expect(screen(page).getByRole('button', { name: 'STEEL', exact: true })).toBeVisible()
  await expect(rows(page)).toHaveText(['TATASTEEL'])

  // The scrip was for that list alone.
  await tap(page, 'STEEL')
  await tap(page, 'Create Watchlist (6/10)')
  await expect(screen(page).getByText('Top Picks')).toBeVisible()
})

test('the schemes of one list of funds are never saved as another, and a failed delete keeps the list', async ({
  signedIn: page,
  broker,
}) => {
  await showList(page, 'TOP FUNDS', 'Mutual funds')
  await expect(rows(page)).toHaveCount(6)
  await broker.cause('fault', { call: 'profile/details', delay: 1500, times: 1 })
  await showList(page, 'MY FUNDS')
  await choose(page, 'Reorder schemes')
  await expect(screen(page).getByText('5 Schemes')).toBeVisible()
  await expect(screen(page).getByRole('button', { name: /^Move/ })).toHaveCount(5)
  const last = (await rows(page).last().textContent())!
  await moveToTop(page, last)
  await tap(page, 'Done')
  await expect(screen(page).getByRole('button', { name: 'MY FUNDS' })).toBeVisible()
  await expect(rows(page).first()).toHaveText(last, { ignoreCase: true })

  // The list saved last is the gateway's default, which cannot be deleted.
  await showList(page, 'TOP FUNDS')
  await choose(page, 'Mark this default')
  await showList(page, 'MY FUNDS')
  await broker.cause('fault', { call: 'profile/delete', status: 500, times: 1 })
  await choose(page, 'Delete MF watchlist')
  await tap(page, 'Confirm')
  await expect(page.getByText('Something went wrong, Kindly Try Again')).toBeVisible()
  await expect(rows(page)).toHaveCount(5)
  await choose(page, 'Delete MF watchlist')
  await tap(page, 'Confirm')
  await expect(screen(page).getByRole('button', { name: 'TOP FUNDS' })).toBeVisible()
})
