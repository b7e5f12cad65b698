import type { Page } from '@playwright/test'
import { expect, logIn, screen, test } from '../app'

const row = (page: Page, name: string) => screen(page).locator('.z-rows li').filter({ hasText: name })
const names = (page: Page) => screen(page).locator('.z-rows .z-name b')
const heading = (page: Page) => screen(page).getByRole('heading', { level: 1 }).first()
const tap = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).last().click()

async function begin(page: Page) {
  await page.goto('/')
  await logIn(page)
  await expect(names(page).first()).toHaveText('RELIANCE')
}
async function show(page: Page, list: string) {
  await heading(page).getByRole('button').click()
  await page.getByRole('radio', { name: list, exact: true }).click()
  await expect(heading(page)).toHaveText(list)
}
const reliance = { exchange: 'NSE_EQ', token: '100' }

test('a price moves; the order that it decides is kept for the list', async ({ page, broker }) => {
  await broker.cause('price', { ...reliance, price: 2900 })
  await begin(page)
  await expect(row(page, 'RELIANCE')).toContainText('2,900.00')
  await broker.cause('price', { ...reliance, price: 2999.5 })
  await expect(row(page, 'RELIANCE')).toContainText('2,999.50')

  await tap(page, 'Sort and filter')
  await page.getByRole('button', { name: 'High to Low' }).first().click()
  await tap(page, 'Apply')
  await expect(names(page).first()).toHaveText('MARUTI')
  await show(page, 'BANKS')
  await expect(names(page).first()).toHaveText('HDFCBANK')
  await page.reload()
  await tap(page, 'Right finger')
  await expect(names(page).first()).toHaveText('MARUTI')
  await tap(page, /^Remove Price/)
  await expect(names(page).first()).toHaveText('RELIANCE')
})

test('while the gateway refuses, a list keeps its name and stays', async ({ page, broker }) => {
  await begin(page)
  await show(page, 'BANKS')
  await broker.cause('fault', { call: 'appsync/watchlist', status: 500, times: 2 })
  const rename = async () => {
    await tap(page, 'More actions')
    await tap(page, 'Rename watchlist')
    await page.getByLabel('Name', { exact: true }).fill('lenders')
    await tap(page, 'Rename')
  }
  const remove = async () => {
    await tap(page, 'More actions')
    await tap(page, 'Delete watchlist')
    await tap(page, 'Confirm')
  }
  await rename()
  await expect(page.getByText('Cannot Rename Watchlist')).toBeVisible()
  await page.keyboard.press('Escape')
  await page.evaluate(() => window.phone!.back())
  await expect(heading(page)).toHaveText('BANKS')
  await remove()
  await expect(page.getByText('Something went wrong, Kindly Try Again')).toBeVisible()
  await expect(heading(page)).toHaveText('BANKS')

  await rename()
  await expect(heading(page)).toHaveText('LENDERS')
  await remove()
  await expect(heading(page)).toHaveText('MY STOCKS')
  await heading(page).getByRole('button').click()
  await expect(page.getByRole('radio', { name: 'TWO HUNDRED' })).toBeVisible()
  await expect(page.getByRole('radio', { name: 'LENDERS' })).toBeHidden()
})

test('a row opens the depth, the depth an order for what it shows', async ({ page }) => {
  await begin(page)
  await row(page, 'TCS').locator('.z-row').click()
  const card = page.getByRole('group').filter({ hasText: 'TCS' })
  await expect(card.getByRole('table', { name: 'Bids' }).locator('tbody tr').first()).toHaveText(/\d/)
  await page.evaluate(() => window.phone!.back())
  await expect(card).toBeHidden()
  await show(page, 'My Holdings')
  await names(page).first().click()
  await expect(screen(page).getByRole('heading', { name: 'My Holdings' })).toBeHidden()
})

test('a screen that has been left listens to no price', async ({ page, broker }) => {
  let received = 0
  page.on('websocket', (socket) => {
    if (socket.url().includes('/broadcast'))
      socket.on('framereceived', ({ payload }) => (received += payload.length))
  })
  const perSecond = async () => {
    received = 0
    await page.waitForTimeout(1000)
    return received
  }
  await broker.cause('feed', { updatesPerSecond: 5 })
  await begin(page)
  await show(page, 'TWO HUNDRED')
  const busy = await perSecond()
  await tap(page, /^Don't Miss/)
  await screen(page).getByRole('button', { name: 'Recommendations' }).click()
  await expect(screen(page).getByRole('heading', { name: 'TWO HUNDRED' })).toBeHidden()
  await page.waitForTimeout(500)
  expect(await perSecond()).toBeLessThan(busy / 50)
  await page.evaluate(() => window.phone!.back())
  await expect(heading(page)).toHaveText('TWO HUNDRED')
  await page.waitForTimeout(500)
  expect(await perSecond()).toBeGreaterThan(busy / 2)
})
