import type { Page } from '@playwright/test'
import { expect, logIn, screen, test } from '../app'
import { begin, choose, rows, showList, storing, tap } from './steps'

/** By key, until it is there: a key finds nobody while a sheet closes or the screen slides in. */
const moveToTop = (page: Page, name: string) =>
  expect(async () => {
    await screen(page)
      .getByRole('button', { name: `Move ${name}`, exact: true })
      .press('ArrowUp')
    expect(await rows(page).first().textContent()).toBe(name)
  }).toPass({ intervals: [100] })

/** A client without a list: he is helped to make one. */
async function beginWithout(page: Page, broker: { cause(what: string, fields: object): Promise<void> }) {
  await broker.cause('client', { userId: 'ZOLT02', biometrics: true })
  await page.goto('/')
  await logIn(page, 'ZOLT02')
  await expect(screen(page).getByPlaceholder('Name your watchlist')).toBeVisible()
}

test('scrips are taken out and moved; while the gateway refuses, nothing is lost and nothing claimed', async ({
  page,
  browser,
  broker,
}) => {
  test.slow() // two phones start
  await begin(page)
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
  // As the gateway has it.
  await page.close()
  const other = await browser.newPage({ baseURL: broker.url })
  await begin(other)
  await expect(rows(other).first()).toHaveText('HDFCBANK')
  await other.close()
})

test('a ready-made list is taken over; without a network the screen stays and says so', async ({
  page,
  broker,
}) => {
  await beginWithout(page, broker)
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

test('a name waits while its scrips are searched, and the search makes the list', async ({
  page,
  broker,
}) => {
  await beginWithout(page, broker)
  const name = screen(page).getByPlaceholder('Name your watchlist')
  await name.fill('steel 1')
  await tap(page, 'Create')
  await expect(screen(page).getByRole('searchbox')).toBeFocused()
  // The back key does nothing while a screen slides in.
  await expect(screen(page)).toHaveCount(1)
  await page.evaluate(() => window.phone!.back())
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

test('a guest’s lists stay on his phone, whatever the network does', async ({ page }) => {
  await page.goto('/')
  await expect(page.getByLabel('User ID')).toBeVisible()
  // As the registration of guests leaves it.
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
  await tap(page, 'Ok') // the notice that a guest's prices come late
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

test('a scrip goes from the search into a list, or into a new one; a refusal adds nothing', async ({
  page,
  broker,
}) => {
  await begin(page)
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

test('the schemes of one list of funds are never saved as another, and a refusal deletes nothing', async ({
  page,
  broker,
}) => {
  await begin(page)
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

  // Whatever list was saved last is the gateway's default, and can't go.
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
