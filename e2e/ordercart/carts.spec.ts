import type { Page } from '@playwright/test'
import { back, begin, doubleTap, expect, screen, tap, test, type Broker } from '../app'
import { expectAccessible } from '../app/accessibility'
import { confirm, field, keepResult, pick, swipe } from '../orderentry/ticket-steps'
import { heading, show } from '../watchlist/steps'
import { addFromSearch, editCart, expectScreen, fromMenu, nameCart, openCartList, rows } from './steps'

const confirmation = 'Confirm your Order'
const ids = (page: Page) => screen(page).getByText(/^Order ID : \d+$/)

/** Presses the back key until the result is gone: a trade notice, which may come at any moment, takes one press. */
const backFromResult = (page: Page) =>
  page.waitForFunction(() => !document.querySelector('main > .result') || void window.phone!.back(), null, {
    polling: 200,
  })

async function cartNamed(broker: Broker, name: string, userId?: string) {
  const cart = (await broker.account(userId)).carts.find((one) => one.name === name)
  const orders = (cart?.orders ?? []) as { scripDetail: { symbol: string } }[]
  return { id: cart?.id, orders: orders.map(({ scripDetail }) => scripDetail) }
}

async function ordersOfCart(broker: Broker, name: string, userId?: string) {
  const { id } = await cartNamed(broker, name, userId)
  return (await broker.account(userId)).orders.filter((order) => order.order_identifier === id)
}

test('a watchlist becomes a cart, which is named, placed and found among the orders', async ({
  signedIn: page,
  broker,
}) => {
  await show(page, 'BANKS')
  await tap(page, 'Convert to Order Cart')
  await expectScreen(page, /Choose Scrips for/)
  const count = (await rows(page).count()) - 2
  for (const index of [0, 1]) await rows(page).nth(index).getByRole('checkbox').click()
  await expect(screen(page).getByText(`Selected (${count}/${count + 2})`)).toBeVisible()
  await expectAccessible(page, 'cart chooser')
  await tap(page, 'Next')
  await expect(screen(page).getByText(/Approx Margin ₹[1-9]/)).toBeVisible()
  await expectAccessible(page, 'cart editor')

  await tap(page, 'Save & Place Order')
  await nameCart(page, 'banks')
  await expect(page.getByText('Looks like this cart name is already exists.')).toBeVisible()
  // The orders must wait for the cart's id.
  await broker.cause('fault', { call: 'v1/ordercart', method: 'POST', delay: 1500, times: 1 })
  await nameCart(page, 'my picks')
  await expectScreen(page, confirmation)
  await keepResult(page)
  await screen(page).getByRole('button', { name: 'Confirm Order' }).dblclick()
  await expect(ids(page)).toHaveCount(count)
  expect(await ordersOfCart(broker, 'MYPICKS')).toHaveLength(count)
  await expect(page.getByText(confirmation)).toHaveCount(0)
  await tap(page, 'View Order Status')
  await expect(screen(page).getByText('MYPICKS').first()).toBeVisible()
})

test('a saved cart is changed through search, ticket and chooser, and one step back is the list', async ({
  signedIn: page,
  broker,
}) => {
  await openCartList(page)
  await expectAccessible(page, 'cart list')
  await editCart(page, 'BANKS')
  await expect(rows(page, 'SBIN').locator('.z-price')).toHaveText(/\d/)

  await tap(page, 'Edit SBIN')
  await pick(page, 'Limit')
  await expect(field(page, 'Limit')).toHaveValue(/\d/)
  const limit = `${Math.round(Number(await field(page, 'Limit').inputValue()) * 0.99)}.00`
  await field(page, 'Limit').fill(limit)
  await confirm(page, 'Update Order Cart')
  await swipe(page)
  await expect(rows(page, 'SBIN')).toContainText(`Delivery @ ${limit}`)
  await expectScreen(page, 'BANKS')
  await back(page)
  await expect(page.getByText('Cart not saved. Do you want to continue?')).toBeVisible()
  await tap(page, 'No')

  await tap(page, 'Add Scrips')
  await addFromSearch(page, 'NIFTY FUT', /^NIFTY.*FUT/)
  await screen(page).locator('.z-foot .z-btn').click()
  await expectScreen(page, 'BANKS')
  await expect(rows(page, 'NIFTY')).toContainText('Carryforward @ MKT')
  await fromMenu(page, 'Remove Scrip')
  await expectScreen(page, /Choose Scrips from/)
  await rows(page, 'ICICIBANK').getByRole('checkbox').click()
  await tap(page, 'Next')
  await expectScreen(page, 'BANKS')

  await tap(page, 'Save & Place Order')
  await expectScreen(page, confirmation)
  await expect(page.getByRole('button', { name: 'Confirm Order' })).toBeEnabled()
  await expectAccessible(page, 'cart confirmation')
  await expect
    .poll(async () => (await cartNamed(broker, 'BANKS')).orders)
    .toMatchObject([
      { symbol: 'HDFCBANK', OrderType: 'RL-MKT' },
      { symbol: 'SBIN', OrderType: 'RL', Price: limit, Quantity: 5 },
      { symbol: 'NIFTY', _InstrumentName: 'FUTIDX', expiryInMilliSec: expect.any(Number) },
    ])
  await tap(screen(page), 'Back')
  await expectScreen(page, 'BANKS')
  await expect(page.getByRole('button', { name: 'Place Order', exact: true })).toBeVisible()
  await tap(screen(page), 'Back')
  await expect(rows(page, 'BANKS')).toContainText('Total Scrips: 3')
})

test('without animations, a double tap on "Place Order" only asks', async ({ page }) => {
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await begin(page)
  await openCartList(page)
  await editCart(page, 'BANKS')
  await doubleTap(screen(page).getByRole('button', { name: 'Place Order', exact: true }))
  await expectScreen(page, confirmation)
  await expect(screen(page).getByRole('button', { name: 'Confirm Order' })).toBeEnabled()
})

test('a cart from the search with one order too dear shows one id and one refusal', async ({
  page,
  broker,
}) => {
  await begin(page, 'ZOLT02')
  // A user without a watchlist is asked to make one.
  await tap(screen(page), 'Skip')
  await expect(page.getByText('Create your watchlist')).toHaveCount(0)
  await openCartList(page)
  await expect(screen(page).getByText('No Order Cart available.')).toBeVisible()
  await tap(page, 'Create New Order Cart')
  await addFromSearch(page, 'SBIN EQ', 'SBIN')
  await tap(page, 'Create New Order Cart (0)')
  await tap(page, 'Add Scrips')
  await addFromSearch(page, 'TCS EQ', 'TCS')
  await screen(page).locator('.z-foot .z-btn').click()
  await page.getByLabel('Quantity of TCS', { exact: true }).fill('900')
  await tap(page, 'Save & Place Order')
  await nameCart(page, 'dear')
  await tap(page, 'Confirm Order')

  await expect(screen(page).getByRole('heading', { name: 'Only 1 of 2 accepted' })).toBeVisible()
  await expect(ids(page)).toHaveCount(1)
  await expect(screen(page).getByRole('listitem').first()).toContainText(/BUY TCS\s*Refused\s*\S+/)
  await expectAccessible(page, 'cart result')
  const traded = (await ordersOfCart(broker, 'DEAR', 'ZOLT02')).filter((order) => order.traded_quantity)
  expect(traded).toMatchObject([{ symbol: 'SBIN', traded_quantity: 1 }])

  // The cart would offer the accepted order a second time.
  await backFromResult(page)
  await expect(heading(page)).not.toHaveText('DEAR')
  await openCartList(page)
  await editCart(page, 'DEAR')
  await fromMenu(page, 'Delete Cart')
  await tap(page, 'Confirm')
  await expect(screen(page).getByText('No Order Cart available.')).toBeVisible()
  await expect(page.locator('h1', { hasText: /^(Order Cart|DEAR)$/ })).toHaveCount(1)
})

test('a sell above the holding is left out but stays saved, and a held one goes through the depository', async ({
  page,
  broker,
}) => {
  await broker.cause('client', { userId: 'ZOLT01', powerOfAttorney: false, cash: 1e7 })
  await broker.cause('scenario', { userId: 'ZOLT01', name: 'carts' })
  await begin(page)
  await openCartList(page)
  await editCart(page, 'MIXED')
  const quantity = page.getByLabel('Quantity of ITC', { exact: true })
  await quantity.fill('99999')
  await tap(page, 'Save & Place Order')
  await expect(page.getByText('Holding quantity is not available for scrip(s): ITC.')).toBeVisible()
  await tap(page, 'Place Order')
  await expect(screen(page).locator('tbody b')).toHaveText(['NIFTY', 'INFY'])
  await expectScreen(page, confirmation)
  await tap(screen(page), 'Back')
  await expect(rows(page)).toHaveCount(3)
  expect((await cartNamed(broker, 'MIXED')).orders[1]).toMatchObject({ symbol: 'ITC', Quantity: 99999 })

  // The digits after a refused point must not make it 205.
  await quantity.fill('')
  await quantity.pressSequentially('20.5')
  await expect(quantity).toHaveValue('20')
  await tap(page, 'Save & Place Order')
  await tap(page, 'Confirm Order')
  await expect(page.getByText('1 Scrip(s)')).toBeVisible()
  await back(page)
  await expect(page.getByRole('heading', { name: 'eDIS Permission' })).toHaveCount(0)
  await tap(page, 'Confirm Order')
  await expect(page.getByText('1 Scrip(s)')).toBeVisible()
  expect(await ordersOfCart(broker, 'MIXED')).toEqual([])
  await keepResult(page)
  await tap(page, 'Authorize')
  await page.frameLocator('iframe[title="In-app browser"]').getByRole('button', { name: 'Authorise' }).click()
  await expect(ids(page)).toHaveCount(3)
  expect(await ordersOfCart(broker, 'MIXED')).toEqual(
    expect.arrayContaining([
      expect.objectContaining({ symbol: 'ITC', transaction_type: 'SELL', traded_quantity: 20 }),
      expect.objectContaining({ symbol: 'INFY', total_quantity: 7, traded_quantity: 0 }),
    ]),
  )
  await tap(screen(page), 'Close')
  await expect(heading(page).getByRole('button')).toBeVisible()
})

test('a broken save and a broken placement each say so, and the changes stay', async ({
  signedIn: page,
  broker,
}) => {
  await openCartList(page)
  await editCart(page, 'BANKS')
  await tap(page, 'More Quantity of SBIN')
  await broker.cause('fault', { call: 'v1/ordercart', method: 'PUT', status: 0, times: 9 })
  await broker.cause('fault', { call: 'placecartorders', status: 400, times: 1 })
  // The toast may be gone before a slow tap has returned.
  const failure = expect(page.getByText('Unable to update ordercart, please try again later.')).toBeVisible()
  await tap(page, 'Save & Place Order')
  await failure
  await tap(page, 'Confirm Order')
  await expect(page.getByText('Unable to place order, please try again later.')).toBeVisible()
  await tap(screen(page), 'Back')
  await expectScreen(page, 'BANKS')
  await expect(page.getByLabel('Quantity of SBIN', { exact: true })).toHaveValue('6')

  await broker.cause('fault', { call: 'placecartorders', status: 504, loseReply: true, times: 1 })
  await tap(page, 'Save & Place Order')
  await tap(page, 'Confirm Order')
  await expect(screen(page).getByRole('heading', { name: 'The outcome is unknown' })).toBeVisible()
  expect(await ordersOfCart(broker, 'BANKS')).toHaveLength(3)
})
