import type { Page } from '@playwright/test'
import type { Instrument } from '../../sandbox/market/instrument'
import {
  back,
  beginWithEmptyAccount,
  expect,
  holdPrice,
  holdTimers,
  logIn,
  openMenu,
  screen,
  sheet,
  tap,
  test,
  typeOtp,
  type Broker,
} from '../app'
import { openChainFromTabBar } from '../derivatives/steps'
import { act, amount, available, openFunds } from '../funds/steps'
import { openOrders, rows as orders } from '../orderbook/steps'
import { addFromSearch, nameCart, openCartList } from '../ordercart/steps'
import { confirm, field, pick, swipe } from '../orderentry/ticket-steps'
import { card, rows as holdings, openPortfolio } from '../portfolio/steps'
import { positions } from '../positions/steps'
import { openSearch } from '../search/steps'
import { heading } from '../watchlist/steps'

const userId = 'ZOLT02'
const outsidePage = (page: Page) => page.frameLocator('iframe[title="In-app browser"]')

// A Wednesday. On this day and the next no option expires.
test.use({ day: '2025-06-25 10:00' })

const money = (value: number) =>
  value.toLocaleString('en-IN', { minimumFractionDigits: 2, maximumFractionDigits: 2 })
const gain = (value: number) => (value > 0 ? '+' : '') + money(value)
const capitalised = (word: string) => word[0] + word.slice(1).toLowerCase()

/** Texts that have to follow each other. An amount is not found inside a longer one. */
const inOrder = (...texts: (string | number)[]) =>
  new RegExp(
    texts
      .map((text) => String(text).replace(/[+.()]/g, '\\$&'))
      .map((text) => (/^[-\\\d]/.test(text) ? `(?<![\\d.,+-])${text}` : text))
      .join('.*'),
    's',
  )

type Ledger = Awaited<ReturnType<Broker['account']>>

async function expectOrders(page: Page, ledger: Ledger) {
  await openOrders(page)
  const rows = ledger.orders.map((order) =>
    inOrder(
      order.symbol,
      `${order.traded_quantity} / ${order.total_quantity} Qty`,
      `${capitalised(order.transaction_type)} : ${order.total_quantity} Qty @ `,
      order.order_type === 'RL' ? order.order_price : 'Market',
      order.status === 'EXECUTED' ? 'Completed' : 'Open',
      capitalised(order.product_type),
      order.traded_quantity ? `: ${order.traded_quantity} Qty @ ₹${money(order.average)}` : '',
    ),
  )
  await expect(orders(page)).toHaveText(rows.reverse())
}

async function expectHoldings(page: Page, ledger: Ledger) {
  await openPortfolio(page)
  await page.getByRole('tab', { name: 'Holdings' }).click()
  // Shares that were sold today stay in the ledger until the end of the day.
  const sold = (token: unknown) =>
    ledger.positions.find((one) => one.scrip_token === token && one.quantity < 0)?.quantity ?? 0
  await expect(holdings(page)).toHaveText(
    ledger.holdings.map((one) => {
      const quantity = one.quantity + sold(one.scrip_token)
      // The gateway sends an average in whole paise.
      const invested = quantity * Number(one.average.toFixed(2))
      return inOrder(one.symbol, `Qty: ${quantity} @ ${money(one.average)}`, money(invested))
    }),
  )
}

async function expectPositions(page: Page, ledger: Ledger) {
  const sum = (part: 'booked' | 'open') =>
    gain(ledger.positions.reduce((total, position) => total + position[part], 0) || 0)
  await page.getByRole('tab', { name: 'Positions' }).click()
  await expect(positions(screen(page))).toHaveText(
    ledger.positions
      // A position that was converted whole is gone.
      .filter(({ quantity, booked }) => quantity || booked)
      .map(({ symbol, quantity, average, booked, open, product }) =>
        inOrder(
          symbol,
          gain(booked + open),
          quantity ? `: ${Math.abs(quantity)} ` : '0 (Closed)',
          quantity ? `₹${money(average)}` : '',
          capitalised(product),
        ),
      ),
  )
  await expect(card(page)).toContainText(
    inOrder('Realised P/L', sum('booked'), 'Unrealised P/L', sum('open')),
  )
}

async function expectFunds(page: Page, { funds }: Ledger) {
  await openFunds(page)
  await expect(available(page)).toHaveText(inOrder(money(funds.available)))
  for (const [name, value] of [
    ['Available Balance', funds.available],
    ['Margin Used', funds.used],
    ['MTM Profit/Loss', funds.open],
  ] as const)
    await expect(screen(page).getByRole('button', { name })).toHaveText(inOrder(name, money(value)))
  await tap(screen(page), 'Back')
}

/** Compares the four screens with the broker's own view, and ends on the positions. */
async function expectLedger(page: Page, broker: Broker) {
  const ledger = await broker.account(userId)
  await test.step('orders', () => expectOrders(page, ledger))
  await test.step('holdings', () => expectHoldings(page, ledger))
  await test.step('positions', () => expectPositions(page, ledger))
  await test.step('funds', () => expectFunds(page, ledger))
}

/** Does what leads to a result, keeps that from closing by itself, and leaves it by the button. */
async function leaveResult(page: Page, button: string, send: () => Promise<void>, closesAfter = 5000) {
  const restoreTimers = await holdTimers(page, closesAfter)
  await send()
  await tap(page, button)
  await restoreTimers()
}

/** Sends the order of the ticket in view. */
async function place(page: Page, button: string) {
  await confirm(page, button)
  await leaveResult(page, 'View Order Status', () => swipe(page))
}

test('a trading day: every step agrees with the ledger, and the share is sold the next day', async ({
  page,
  broker,
}) => {
  test.slow()
  const stage = (name: string, run: () => Promise<void>) =>
    test.step(name, async () => {
      await run()
      await expectLedger(page, broker)
    })
  await broker.cause('client', { userId, powerOfAttorney: false })
  const steel = await holdPrice(broker, 'TATASTEEL', 150)
  for (const [symbol, price] of [
    ['SBIN', 630],
    ['ITC', 480],
  ] as const)
    await holdPrice(broker, symbol, price)
  const call = await broker.cause<Instrument>('scrip', { exchange: 'NSE_FO', symbol: 'NIFTY', option: 'CE' })
  await broker.cause('price', { exchange: 'NSE_FO', token: call.nToken, price: 100 })
  const notice = page.locator('ion-toast').filter({ hasNotText: 'Alert' }).getByRole('button').last()
  await page.addLocatorHandler(notice, () => notice.click({ timeout: 1000 }).catch(() => {}), {
    noWaitAfter: true,
  })

  await stage('signs in', () => beginWithEmptyAccount(page))

  await stage('adds funds', async () => {
    await openMenu(page)
    await page.getByLabel('Amount').fill('25000')
    await tap(page, 'Add Funds')
    await expect(amount(page)).toHaveValue('25000')
    await tap(screen(page), 'Add Funds')
    await outsidePage(page).getByRole('button', { name: 'Pay' }).click()
    await expect(screen(page).getByText('SUCCESS: Rs. 25000.00')).toBeVisible()
    await tap(page, 'Back to Fund Management')
    await tap(screen(page), 'Back')
  })

  await test.step('finds a share, reads its quote and sets an alert', async () => {
    await openSearch(page)
    await screen(page).getByRole('searchbox').fill('tata steel')
    await screen(page)
      .getByRole('button', { name: /^TATASTEEL EQ/ })
      .click()
    await expect(screen(page).getByText('150.00', { exact: true }).first()).toBeVisible()
    await tap(page, 'Set alert')
    await tap(page, />= /)
    await pick(page, /^<= /)
    await tap(page, 'Previous Close')
    await pick(page, 'Use Value')
    await field(page, 'Amount').fill('148')
    await tap(page, 'Set Alert')
    await expect(screen(page).getByText('Alert Set Successfully.')).toBeVisible()
    await tap(page, 'Back')
    await expect(screen(page).getByRole('button', { name: 'Set alert, one is set' })).toBeVisible()
  })

  await stage('buys at a limit', async () => {
    await tap(page, 'Buy')
    await page.getByRole('tab', { name: /^Intraday/ }).click()
    await field(page, 'Quantity').fill('100')
    await field(page, 'Limit').fill('147.50')
    await place(page, 'Buy')
  })

  await stage('modifies the order', async () => {
    await openOrders(page)
    await orders(page, 'TATASTEEL').getByRole('button').click()
    await tap(sheet(page), 'Modify')
    await field(page, 'Quantity').fill('120')
    await field(page, 'Limit').fill('148.00')
    await confirm(page, 'Modify Order')
    const modify = async () => {
      await swipe(page)
      // The confirmation has a "Close" too.
      await expect(sheet(page)).toContainText('modification request for TATASTEEL has been submitted')
    }
    await leaveResult(page, 'Close', modify, 3000)
    await expect(orders(page, 'TATASTEEL')).toContainText('0 / 120 Qty')
  })

  await stage('sees it fill, and the alert fire', async () => {
    await openOrders(page)
    const restoreTimers = await holdTimers(page, 5000)
    await broker.cause('price', { exchange: 'NSE_EQ', token: steel, price: 147.9 })
    await expect(orders(page, 'TATASTEEL')).toContainText('Completed')
    const alerts = page.locator('ion-toast').filter({ hasText: 'Alert Triggered' })
    await alerts.getByRole('button', { name: 'Dismiss' }).click()
    await expect(alerts).toHaveCount(0)
    await restoreTimers()
  })

  await stage('converts the position', async () => {
    await positions(page).click()
    await tap(page, 'Convert Position')
    await pick(page, 'Delivery')
    await leaveResult(page, 'View Status', () => tap(page, 'Convert Position'))
    await expect(positions(screen(page))).toContainText('Delivery')
  })

  await stage('buys an option from the chain', async () => {
    await openChainFromTabBar(page)
    await screen(page)
      .getByRole('button', { name: new RegExp(`^${Number(call.nStrikePrice1)} CE`) })
      .click()
    await tap(sheet(page), 'Buy')
    await pick(page, 'Market')
    await place(page, 'Buy')
    await expect(orders(page, 'NIFTY')).toContainText('Completed')
  })

  await stage('places a cart', async () => {
    await openCartList(page)
    await tap(page, 'Create New Order Cart')
    await addFromSearch(page, 'SBIN EQ', 'SBIN')
    await tap(page, 'Create New Order Cart (0)')
    await tap(page, 'Add Scrips')
    await addFromSearch(page, 'ITC EQ', 'ITC')
    await tap(screen(page), 'Done')
    await tap(page, 'Save & Place Order')
    await nameCart(page, 'two')
    await leaveResult(page, 'View Order Status', () => tap(page, 'Confirm Order'))
    for (const symbol of ['SBIN', 'ITC']) await expect(orders(page, symbol)).toContainText('Completed')
  })

  await stage('squares off', async () => {
    await tap(page, 'Square-off')
    for (const symbol of ['NIFTY', 'SBIN'])
      await screen(page).getByRole('checkbox').filter({ hasText: symbol }).click()
    await tap(page, 'Done')
    await leaveResult(page, 'View Order Status', () => tap(page, 'Square Off Orders'))
    await expect(orders(page).filter({ hasText: /Sell.*Completed/s })).toHaveCount(2)
  })

  await stage('withdraws', async () => {
    await openFunds(page)
    await act(page, 'Withdraw Funds')
    await amount(page).fill('6000')
    await tap(page, 'Request for Withdrawal')
    await expect(screen(page).getByText('Request Submitted!')).toBeVisible()
    await tap(page, 'Back to Fund Management')
    await tap(screen(page), 'Back')
  })

  await stage('finds the share among the holdings the next day', async () => {
    await broker.cause('clock', { time: '2025-06-26 10:00:00' })
    await page.clock.setSystemTime('2025-06-26T10:00:00+05:30')
    await page.reload()
    // The first login of a day is a full one.
    await logIn(page, userId)
    await typeOtp(page)
    await tap(screen(page), 'Skip')
  })

  await stage('sells it through the depository', async () => {
    await page.getByRole('tab', { name: 'Holdings' }).click()
    await holdings(page).filter({ hasText: 'TATASTEEL' }).click()
    await tap(page, 'Sell')
    await expect(page.getByRole('heading', { name: 'Select Exchange' })).toBeVisible()
    await back(page)
    await expect(heading(page)).toHaveText('Sell TATASTEEL')
    await confirm(page, 'Sell')
    await swipe(page)
    await tap(page, 'Authorize')
    await leaveResult(page, 'View Order Status', () =>
      outsidePage(page).getByRole('button', { name: 'Authorise' }).click(),
    )
    await expect(orders(page, 'TATASTEEL')).toContainText('Completed')
  })
})
