/*
 * Checks what the app shows after its watchlists and the server's have drifted apart. In the first
 * test a second device adds a fund, and the first page has to read the list again to see it. In
 * the other two the broker loses the reply to a creation, so the page reports an error, and the
 * same tap is then repeated. That repetition must lead to the one list, for scrips as for funds.
 */
import type { Page } from '@playwright/test'
import { begin, expect, screen, tap, test } from '../app'
import { drag } from '../ui/drag'
import { rows, showList, storing } from './steps'

const title = (page: Page) => screen(page).getByRole('heading', { level: 1 }).first()

test('pulling down reloads a list of funds that another device has changed', async ({
  signedIn: page,
  newDevice,
}) => {
  test.slow()
  await showList(page, 'MY FUNDS', 'Mutual funds')
  await expect(rows(page)).toHaveCount(5)

  const other = await newDevice()
  await begin(other)
  await showList(other, 'MY FUNDS', 'Mutual funds')
  await tap(screen(other), 'Add')
  await screen(other).getByRole('searchbox').fill('gold')
  await screen(other)
    .getByRole('button', { name: /^Add .*gold/i })
    .first()
    .click()
  await tap(other, 'Done')
  await expect(rows(other)).toHaveCount(6)

  // The sixth fund was added on the other device, so this page has to fetch the list again to show
  // it.
  await drag(page, [180, 200], [180, 560])
  await expect(rows(page)).toHaveCount(6)
})

test('a list whose creation got no response is not created twice', async ({ signedIn: page, broker }) => {
  const created: string[] = []
  // Registered before the first attempt, so that the requests of both taps are counted, including
  // the one whose reply is lost.
  page.on('request', (request) => {
    if (request.method() === 'POST' && request.url().includes(storing)) created.push(request.url())
  })
  await title(page).getByRole('button').click()
  await tap(page, /Create Watchlist/)
  await broker.cause('fault', { call: storing, method: 'POST', loseReply: true, status: 504, times: 1 })
  await tap(screen(page), /NIFTY BANK/)
  await expect(page.getByText('Something went wrong, Kindly Try Again')).toBeVisible()
  await tap(screen(page), /NIFTY BANK/)
  await expect(title(page)).toHaveText('NIFTY BANK')
  await expect(rows(page).first()).toBeVisible()
  // Two taps, one POST: the list now shown stems from the request that seemed to fail.
  expect(created).toHaveLength(1)
})

test('a list of funds whose creation got no response is not created twice', async ({
  signedIn: page,
  broker,
}) => {
  await showList(page, 'MY FUNDS', 'Mutual funds')
  await title(page).getByRole('button').click()
  await tap(page, /Create MF Watchlist \(1\//)
  // A closing sheet takes the focus from the field.
  await expect(page.getByRole('dialog')).toBeHidden()
  await screen(page).getByRole('textbox').fill('GOLDEN')
  await tap(screen(page), 'Create')
  await screen(page).getByRole('searchbox').fill('gold')
  await tap(screen(page), /^Add .*gold/i)
  await broker.cause('fault', { call: 'profile/create', loseReply: true, status: 504, times: 1 })
  await tap(page, 'Done')
  await expect(page.getByText('Something went wrong, Kindly Create Profile Again')).toBeVisible()
  await tap(page, 'Done')
  await expect(title(page)).toHaveText('GOLDEN')
  await expect(rows(page)).toHaveCount(1)
  await title(page).getByRole('button').click()
  // A second creation would show here as a second radio of the same name.
  await expect(page.getByRole('radio', { name: 'GOLDEN', exact: true })).toHaveCount(1)
})
