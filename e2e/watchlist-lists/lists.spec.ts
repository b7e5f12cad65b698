import type { Page } from '@playwright/test'
import { expect, logIn, screen, test } from '../app'

const tap = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last().click()
const rows = (page: Page) => screen(page).locator('.z-rows .z-name b')
const storing = 'appsync/watchlist'

async function begin(page: Page) {
  await page.goto('/')
  await logIn(page)
}

/** A client without a list: he is helped to make one. */
async function beginWithout(page: Page, broker: { cause(what: string, fields: object): Promise<void> }) {
  await broker.cause('client', { userId: 'ZOLT02', biometrics: true })
  await page.goto('/')
  await logIn(page, 'ZOLT02')
  await expect(screen(page).getByPlaceholder('Name your watchlist')).toBeVisible()
}

async function choose(page: Page, action: string) {
  await screen(page).getByRole('button', { name: 'More actions' }).click()
  await tap(page, action)
}

test('scrips are taken out and moved; while the gateway refuses, nothing is lost and nothing claimed', async ({
  page,
  browser,
  broker,
}) => {
  await begin(page)
  await expect(rows(page).first()).toHaveText('RELIANCE')
  await broker.cause('fault', { call: storing, method: 'PUT', status: 500, times: 1 })
  await choose(page, 'Reorder scrips')
  await screen(page).getByRole('button', { name: 'Remove TCS' }).click()
  await screen(page).getByRole('button', { name: 'Move HDFCBANK', exact: true }).press('ArrowUp')
  await screen(page).getByRole('button', { name: 'Move HDFCBANK', exact: true }).press('ArrowUp')
  await tap(page, 'Done')
  await tap(page, 'Yes')
  await expect(page.getByText('Something went wrong, Kindly Try Again')).toBeVisible()
  await expect(screen(page).getByRole('button', { name: 'Keep TCS', exact: true })).toBeVisible()

  await tap(page, 'Done')
  await tap(page, 'Yes')
  await expect(screen(page).getByText('MY STOCKS')).toBeVisible()
  await expect(rows(page)).toHaveText([/^HDFCBANK/, /^RELIANCE/, /^INFY/, ...Array<RegExp>(6).fill(/./)])
  // As the gateway has it.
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
  await page.evaluate(() => window.phone!.back())
  await expect(page.getByRole('searchbox')).toHaveCount(0)
  await expect(name).toHaveValue('steel1')
  await expect(screen(page).getByText('Choose from these top picks')).toBeVisible()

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

test('a list travels as a link into the app of another client', async ({ page, browser, broker }) => {
  await begin(page)
  await choose(page, 'Share watchlist')
  await tap(page, 'Zolt')
  const link = await page.getByText('?data=').innerText()
  const url = /http\S+/.exec(link.replace(/\n/g, ' '))![0]

  const other = await browser.newPage({ baseURL: broker.url })
  await beginWithout(other, broker)
  await other.evaluate((address) => window.phone!.link(address), url)
  await expect(screen(other).getByText('10 Scrips')).toBeVisible()
  await screen(other).getByRole('button', { name: 'Leave out TCS' }).click()
  await tap(other, 'Done')
  await expect(screen(other).getByRole('button', { name: 'ASHA RAO' })).toBeVisible()
  await expect(rows(other)).toHaveCount(9)
  await other.close()
})

test('the schemes of one list of funds are never saved as another', async ({ page, broker }) => {
  await begin(page)
  const chooseList = async (name: string) => {
    await screen(page)
      .getByRole('button', { name: /STOCKS|FUNDS/ })
      .first()
      .click()
    const funds = page.getByRole('radio', { name: 'Mutual funds' })
    if ((await funds.getAttribute('aria-checked')) !== 'true') await funds.click()
    await page.getByRole('radio', { name, exact: true }).click()
  }
  await chooseList('TOP FUNDS')
  const first = await rows(page).first().innerText()
  await broker.cause('fault', { call: 'profile/details', delay: 1500, times: 1 })
  await chooseList('MY FUNDS')
  await choose(page, 'Reorder schemes')
  await expect(screen(page).getByText('5 Schemes')).toBeVisible()
  const move = screen(page).getByRole('button', { name: /^Move/ })
  await expect(move).toHaveCount(5)
  const last = (await rows(page).last().textContent())!
  for (let step = 0; step < 4; step++)
    await screen(page)
      .getByRole('button', { name: `Move ${last}`, exact: true })
      .press('ArrowUp')
  await tap(page, 'Done')
  await expect(screen(page).getByRole('button', { name: 'MY FUNDS' })).toBeVisible()
  await expect(rows(page).first()).toHaveText(last, { ignoreCase: true })
  expect(first).not.toBe(last)
})
