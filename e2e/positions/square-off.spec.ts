import type { Page } from '@playwright/test'
import {
  back,
  begin,
  beginWithEmptyAccount,
  doubleTap,
  expect,
  holdPrice,
  screen,
  sheet,
  tap,
  test,
  type Broker,
} from '../app'
import { expectAccessible } from '../app/accessibility'
import { rows } from '../orderbook/steps'
import { field } from '../orderentry/ticket-steps'
import { book, openPositionsPane, openPositionsTab, positions } from './steps'

const ticks = (page: Page) => screen(page).getByRole('checkbox').filter({ hasText: '@' })

const openPositions = async (broker: Broker, userId = 'ZOLT02') =>
  (await broker.account(userId)).positions
    .filter(({ quantity }) => quantity)
    .map(({ symbol, exchange, quantity }) => `${symbol} ${exchange} ${quantity}`)

test('two of five positions are closed despite the back key, and not offered again', async ({
  page,
  broker,
}) => {
  await holdPrice(broker, 'TATASTEEL', 150)
  await begin(page)
  const before = await openPositions(broker, 'ZOLT01')
  async function openSquareOff() {
    await page.getByRole('radio', { name: /^Overall/ }).click()
    await tap(page, 'Square-off')
  }
  await openPositionsPane(page)
  await openSquareOff()
  await expect(ticks(page)).toHaveCount(5)
  await expect(page.getByRole('button', { name: 'Done' })).toBeDisabled()
  const steel = ticks(page).filter({ hasText: 'TATASTEEL' })
  await expect(steel).toContainText(/Sell :\s+100 Qty @.₹.Market\s*P\/L :\s+₹-?[\d,.]+ \(.*%\)/)
  await steel.click()
  await ticks(page).filter({ hasText: 'WIPRO' }).click()
  await expect(page.getByRole('checkbox', { name: 'Selected (2)' })).toHaveAttribute('aria-checked', 'mixed')
  await expectAccessible(page, 'bulk square-off')

  // The request is held until the back key has been pressed.
  await page.route(/bulkOrders/, async (route) => {
    await back(page)
    await route.continue()
  })
  await tap(page, 'Done')
  await expect(sheet(page).getByRole('listitem')).toHaveCount(2)
  await tap(page, 'Square Off Orders')
  await expect(page.getByText('Square Off order has been submitted.')).toBeVisible()
  expect(await openPositions(broker, 'ZOLT01')).toEqual(before.filter((one) => !/TATASTEEL|WIPRO/.test(one)))
  // The result closes by itself. A back key here could come after that.
  await expect(ticks(page)).toHaveCount(0, { timeout: 20_000 })
  await openPositionsPane(page)
  await openSquareOff()
  await expect(ticks(page)).toHaveCount(3)
})

test('a position over the freeze quantity is refused by name, and goes in slices when they are on', async ({
  page,
  broker,
}) => {
  await broker.cause('client', { userId: 'ZOLT02', cash: 1e8 })
  await book(broker, { exchange: 'NSE_FO', symbol: 'NIFTY', quantity: 4000 })
  await book(broker, { symbol: 'WIPRO', quantity: 10, side: 'SELL' })
  await beginWithEmptyAccount(page)
  await openPositionsTab(page)
  await tap(page, 'Square-off')
  await page.getByRole('checkbox', { name: 'Select All' }).click()
  await tap(page, 'Done')
  await tap(page, 'Square Off Orders')
  await expect(sheet(page).getByRole('alert')).toHaveText('Only 1 of 2 accepted')
  await expect(sheet(page).getByRole('listitem')).toHaveText([
    /NIFTY.*SELL 4000 QtyRefused.*freeze/i,
    /WIPRO.*Accepted/,
  ])
  await tap(page, 'Close')

  await page.evaluate(() => localStorage.setItem('zolt.orderSlicing_ZOLT02', '{"NSE_FO":true}'))
  await tap(page, 'Square-off')
  await tap(page, 'Done')
  await expect(sheet(page)).toContainText(
    '2 order(s) with 1800 quantity1 order with 400 quantity will be placed.',
  )
  await tap(page, 'Square Off Orders')
  await tap(page, 'View Order Status')
  await expect(screen(page).getByRole('heading', { name: 'Orders' })).toBeVisible()
  expect(await openPositions(broker)).toEqual([])
  const { orders } = await broker.account('ZOLT02')
  const sales = orders.filter(
    ({ symbol, transaction_type }) => symbol === 'NIFTY' && transaction_type === 'SELL',
  )
  expect(sales.map((order) => order.total_quantity)).toEqual([4000, 1800, 1800, 400])
})

test('a position that is closed while the confirmation is open is not sold again', async ({
  page,
  broker,
}) => {
  await book(broker, { symbol: 'WIPRO', quantity: 10 })
  await beginWithEmptyAccount(page)
  await openPositionsTab(page)
  await tap(page, 'Square-off')
  await tap(page, 'Done')
  await broker.cause('fault', { call: 'v1/portfolio/positions/all', status: 500 })
  await tap(page, 'Square Off Orders')
  await expect(page.getByText('could not be checked, so nothing was sent')).toBeVisible()
  await tap(page, 'OK')

  await broker.cause('faults/clear')
  await book(broker, { symbol: 'WIPRO', quantity: 10, side: 'SELL' })
  await tap(page, 'Square Off Orders')
  await expect(page.getByText('Your position in WIPRO NSE has changed')).toBeVisible()
  await tap(page, 'OK')
  await expect(positions(screen(page))).toHaveCount(1)
  expect(await openPositions(broker)).toEqual([])
})

test('the ticket closes one leg at the market and half of the other at a limit', async ({ page, broker }) => {
  await broker.cause('interoperability', { on: true })
  await book(broker, { symbol: 'TATASTEEL', quantity: 50 })
  await book(broker, { symbol: 'TATASTEEL', quantity: 30, exchange: 'BSE_EQ' })
  // In the middle of where the day's limits wander.
  await holdPrice(broker, 'TATASTEEL', 135)
  await beginWithEmptyAccount(page)
  await openPositionsTab(page)
  await positions(page).click()
  await tap(page, 'Square Off')
  await expect(ticks(page)).toHaveText([/NSE.*50 Qty @.MARKET.*DAY/s, /BSE.*30 Qty @.MARKET.*EOSESS/s])

  await tap(page, 'Edit NSE order')
  await page.getByRole('radio', { name: 'Limit' }).click()
  await expect(screen(page)).toContainText(/Range: \d/)
  await field(page, 'Quantity').fill('60')
  await field(page, 'Price').fill('150.02')
  await expect(field(page, 'Quantity')).toHaveValue('50')
  await field(page, 'Quantity').fill('25')
  await tap(page, 'Apply')
  await expect(page.getByText(/multiple of.*0\.05/)).toBeVisible()
  await expectAccessible(page, 'square-off ticket')
  await field(page, 'Price').fill('126')
  await tap(page, 'Apply')
  await expect(page.getByText('Price Band Validation')).toBeVisible()
  await tap(page, 'Back')
  await field(page, 'Price').fill('138')
  await tap(page, 'Apply')
  await expect(ticks(page).first()).toContainText(/25 Qty @.138\.00/)

  await tap(page, 'Square Off')
  await expect(sheet(page).getByRole('listitem')).toHaveText([/Execute : 25\/50 Qty/, /Execute : 30\/30 Qty/])
  await broker.cause('fault', { call: 'v1/orders/bulkOrders', loseReply: true, status: 504, times: 1 })
  await tap(page, 'Square Off Orders')
  await expect(page.getByText('The outcome is unknown')).toBeVisible()
  await tap(page, 'View Order Status')
  await expect(ticks(page)).toHaveCount(0)
  await expect(rows(page)).toHaveText([/TATASTEEL.*25 Qty @.*138\.00/s])
  expect(await openPositions(broker)).toEqual(['TATASTEEL NSE_EQ 50'])
})

test('a stop-loss for a part of a currency position, typed in units, goes out in lots', async ({
  page,
  broker,
}) => {
  await book(broker, { exchange: 'NSE_CUR', symbol: 'USDINR', quantity: 5 })
  await beginWithEmptyAccount(page)
  await openPositionsTab(page)
  await positions(page).click()
  await tap(page, 'Square Off')
  await tap(page, /^Edit/)
  await field(page, 'Lot').fill('2')
  await tap(page, 'Choose unit')
  await page.getByRole('radio', { name: 'Quantity' }).click()
  await expect(field(page, 'Quantity')).toHaveValue('2000')
  await tap(page, /^Validity/)
  await page.getByRole('radio', { name: 'DAY' }).click()
  await page.getByRole('radio', { name: 'SL-M' }).click()
  const last = Number(await screen(page).locator('.quote .z-price').innerText())
  await field(page, 'Trigger').fill((last - 0.5).toFixed(2))
  await tap(page, 'Apply')
  await tap(page, 'Square Off')
  await tap(page, 'Square Off Orders')
  await expect(page.getByText('Square Off order has been submitted.')).toBeVisible()
  const { orders } = await broker.account('ZOLT02')
  expect(orders.at(-1)).toMatchObject({ order_type: 'SL-MKT', transaction_type: 'SELL', pending_quantity: 2 })
})

test('a double tap on "Done" only asks', async ({ page, broker }) => {
  await book(broker, { symbol: 'WIPRO', quantity: 10 })
  await beginWithEmptyAccount(page)
  await openPositionsTab(page)
  await tap(page, 'Square-off')
  await doubleTap(page.getByRole('button', { name: 'Done' }))
  await expect(sheet(page).getByRole('button', { name: 'Square Off Orders' })).toBeEnabled()
  expect(await openPositions(broker)).toEqual(['WIPRO NSE_EQ 10'])
})
