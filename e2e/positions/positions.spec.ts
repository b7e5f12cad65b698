import type { Page } from '@playwright/test'
import { back, begin, beginWithEmptyAccount, expect, holdPrice, screen, sheet, tap, test } from '../app'
import { expectAccessible } from '../app/accessibility'
import { card } from '../portfolio/steps'
import { book, chooseFromMenu, openPositionsPane, openPositionsTab, positions } from './steps'

const position = (page: Page, text: string) => positions(page).filter({ hasText: text })

test('rows and totals follow the price, and both screens share figures and filter', async ({
  page,
  broker,
}) => {
  await book(broker, { symbol: 'TATASTEEL', quantity: 100, price: 140 })
  await book(broker, { symbol: 'WIPRO', quantity: 10, price: 450, product: 'DELIVERY' })
  await holdPrice(broker, 'TATASTEEL', 141)
  await holdPrice(broker, 'WIPRO', 440)
  await beginWithEmptyAccount(page)
  await openPositionsTab(page)
  await expect(position(page, 'TATASTEEL')).toContainText(/\+100\.00.*Buy: 100\s+@.₹140\.00.*\(\+0\.71%\)/s)
  await expect(card(page)).toContainText(/18,500\.00.*Unrealised P\/L₹0\.00/s)
  await holdPrice(broker, 'TATASTEEL', 143)
  await expect(card(page)).toContainText(/Unrealised P\/L₹200\.00/)
  await expectAccessible(page, 'positions')

  await chooseFromMenu(page, 'Filter')
  await expect(page.getByRole('button', { name: 'Clear', exact: true })).toBeInViewport()
  await tap(page, 'Delivery')
  await tap(page, 'Apply')
  await expect(positions(page)).toHaveText([/WIPRO/])
  await expect(card(page)).toContainText(/4,500\.00.*Unrealised P\/L₹200\.00/s)

  await tap(page, 'Search positions')
  await page.getByRole('searchbox').fill('steel')
  await expect(positions(sheet(page))).toHaveText([/TATASTEEL/])
  await back(page)

  const pane = await openPositionsPane(page)
  await expect(pane).toContainText(/Today's P\/L : ₹200\.00/)
  await expect(positions(pane)).toHaveText([/WIPRO/])
  await expectAccessible(page, 'positions pane')
  await tap(pane, 'Remove Product Type : Delivery')
  await expect(positions(pane)).toHaveCount(2)
  await tap(pane, 'Summary Details')
  await expect(sheet(page)).toContainText(/Net Value₹-18500\.00.*Unrealised P\/L₹200\.00/s)
})

test('a refused conversion says why, and an accepted one splits the position', async ({
  signedIn: page,
  broker,
}) => {
  async function convert() {
    await position(page, 'TATASTEEL').click()
    await tap(page, 'Convert Position')
    await page.getByRole('radio', { name: 'Delivery' }).click()
    await tap(page, 'Qty : 100')
    await page.getByLabel('Qty', { exact: true }).fill('35')
    await tap(page, 'Convert Now')
  }
  await openPositionsTab(page)
  const body = { status: 'error', message: 'Conversions are closed' }
  await broker.cause('fault', {
    call: 'v1/portfolio/positions',
    method: 'PUT',
    body,
    status: 200,
    encrypted: true,
    times: 1,
  })
  await convert()
  await expect(page.getByRole('alert')).toContainText('Conversions are closed')
  await tap(page, 'View Status')

  await convert()
  // Both close by themselves, so both are awaited at once.
  const notices = [
    /TATASTEEL \(35 Shares\)\s+to Delivery Order has been submitted/,
    'Position conversion for TATASTEEL is successful.',
  ]
  await Promise.all(notices.map((text) => expect(page.getByText(text)).toBeVisible()))
  await expect(position(page, 'TATASTEEL')).toHaveText([/Buy: 65/, /Buy: 35.*Delivery/s])
})

test('a share on two exchanges is one row, pledged and then converted leg by leg', async ({
  page,
  broker,
}) => {
  await broker.cause('interoperability', { on: true })
  await book(broker, { symbol: 'TATASTEEL', quantity: 50 })
  await book(broker, { symbol: 'TATASTEEL', quantity: 30, exchange: 'BSE_EQ' })
  await beginWithEmptyAccount(page)
  await openPositionsTab(page)
  await expect(positions(page)).toHaveText([/Buy: 80/])
  await positions(page).click()
  await tap(page, 'Convert Position')
  await page.getByRole('radio', { name: 'MTF' }).click()
  await tap(page, 'Qty : 80')
  await page.getByLabel('Qty', { exact: true }).fill('60')
  await expect(sheet(page).getByRole('listitem')).toHaveText(['NSE : 50', 'BSE : 10'])
  await tap(page, 'Convert Now')
  await expect(
    page.frameLocator('iframe[title="In-app browser"]').getByText(/TATASTEEL \(IN.*\): 60/),
  ).toBeVisible()
  await tap(page, 'Close')
  await expect(page.getByText('has been submitted')).toBeVisible()
  const held = (await broker.account('ZOLT02')).positions.filter(({ product }) => product === 'MTF')
  expect(held.map(({ exchange, quantity }) => `${exchange} ${quantity}`).sort()).toEqual([
    'BSE_EQ 10',
    'NSE_EQ 50',
  ])
})

test('a sale is converted to delivery only after the depository has authorised it', async ({
  page,
  broker,
}) => {
  async function convert() {
    await position(page, 'TCS').click()
    await tap(page, 'Convert Position')
    await page.getByRole('radio', { name: 'Delivery' }).click()
    await tap(page, 'Convert Position')
    await expect(page.getByText('1 Scrip(s)')).toBeVisible()
  }
  await broker.cause('client', { userId: 'ZOLT01', powerOfAttorney: false })
  await book(broker, { userId: 'ZOLT01', symbol: 'TCS', side: 'SELL', quantity: 5 })
  await begin(page)
  await openPositionsTab(page)
  await convert()
  await page.locator('.edis').getByRole('button', { name: 'Close' }).click()
  await expect(page.locator('ion-modal.show-modal')).toHaveCount(0)

  await convert()
  await tap(page, 'Authorize')
  await page.frameLocator('iframe[title="In-app browser"]').getByRole('button', { name: 'Authorise' }).click()
  await expect(position(page, 'TCS')).toHaveText([/Sell: 5.*Delivery/s])
})

test('a failed load says so, and no square-off starts from old rows', async ({ page, broker }) => {
  const breakPositions = () => broker.cause('fault', { call: 'v1/portfolio/positions/all', status: 500 })
  await breakPositions()
  await begin(page)
  await openPositionsTab(page)
  await expect(page.getByText('Positions could not be loaded.')).toBeVisible()
  await broker.cause('faults/clear')
  await tap(page, 'Try again')
  await page.getByRole('radio', { name: /^Overall/ }).click()
  await expect(position(page, 'NIFTY').first()).toContainText('Actual P/L')

  await breakPositions()
  await tap(page, 'Square-off')
  await expect(page.getByText('so nothing was squared off')).toBeVisible()
  await expect(page.getByText('may be out of date')).toBeVisible()
  await broker.cause('faults/clear')
  await tap(page, 'Square-off')
  await expect(screen(page).getByRole('heading', { name: 'Square Off', exact: true })).toBeVisible()
})
