import { beforeEach, expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { future, scrip } from '@/core/database/testing/sample-rows'
import { toastservice } from '@/core/dialogs'
import type { clsScripObject, GatewayRow } from '@/core/records'
import { make, Screen } from '@/core/screen'
import { g } from '@/core/state'
import { nonTransactionService } from '@/services'
import { leaveCollection } from '../public/scrip-collection'
import { CartPicks } from './cart-picks'

const { ask, back } = vi.hoisted(() => ({
  ask: vi.fn(async (): Promise<boolean | undefined> => undefined),
  back: vi.fn(),
}))
vi.mock('@/core/dialogs/question', () => ({ askToGoOn: ask }))
vi.mock('@/ui/stack', async (real) => ({ ...(await real<object>()), back }))
const said = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})

class Search extends Screen {
  cartScrip?: clsScripObject
  readonly cart = new CartPicks(this)
}

beforeEach(() => vi.clearAllMocks())

function openCart(orders: GatewayRow[] = []) {
  g.User.ordercartItem = { ordercartName: '', orders }
  const search = make(Search)
  search.lifespan.enter()
  search.cart.reload()
  return search
}

test.each([
  [
    scrip({ sSeries: 'SM' }),
    'SM scrips and Spread orders are not allowed to add in cart. Please choose another order.',
  ],
  [
    future(5, { nSpread: 1 }),
    'SM scrips and Spread orders are not allowed to add in cart. Please choose another order.',
  ],
  [
    scrip({ nMarketSegmentId: 512 }),
    'Currency and Commodity orders are not allowed to add in cart. Please choose another order.',
  ],
])('a cart refuses what it cannot place (%#)', async (row, reason) => {
  const search = openCart()
  await search.cart.add(row)
  expect(said).toHaveBeenCalledWith(reason)
  expect(search.cart.count).toBe(0)
})

test('a cart takes one lot at the market price, once, and a look at a quote keeps it; leaving changes nothing', async () => {
  const orders: GatewayRow[] = []
  const search = openCart(orders)
  await search.cart.add(future(5))
  await search.cart.add(future(5))
  expect(said).toHaveBeenCalledWith('Order already exist in ordercart. Please choose another order.')
  expect(search.cart.selectCartScrips).toMatchObject([
    {
      scripDetail: {
        symbol: 'SBIN',
        OrderType: c.C_S_ORDER_REGULARLOT_MARKET_TEXT,
        Quantity: 1500,
        Price: '0.00',
        TransactionType: 'BUY',
        ProductType: 'DELIVERY',
        validity: 'DAY',
        is_amo: false,
      },
    },
  ])
  search.cart.reload()
  expect(search.cart.count).toBe(1)
  await leaveCollection(search, search.cart)
  expect(ask).toHaveBeenLastCalledWith('Save scrip(s) ?', 'Do you want to save scrip(s) in Order Cart?', [
    'Yes',
    'No',
  ])
  expect([orders, back.mock.calls]).toEqual([[], []])
  ask.mockResolvedValueOnce(false)
  await leaveCollection(search, search.cart)
  expect(back).toHaveBeenCalledOnce()
})

test('an order that is taken out and put back keeps its terms', async () => {
  const sale = {
    scripDetail: { scripDet: { _MktSegId: 1, token: 3045 }, TransactionType: 'SELL', Quantity: 500 },
  }
  const search = openCart([sale])
  search.cart.remove(scrip())
  expect(search.cart.count).toBe(0)
  await search.cart.add(scrip())
  expect(search.cart.selectCartScrips).toEqual([sale])
})

test('an answer that comes after the screen was left saves nothing and closes no other screen', async () => {
  const search = openCart()
  await search.cart.add(future(5))
  for (const answer of [true, false]) {
    ask.mockImplementationOnce(async () => {
      search.lifespan.leave()
      return answer
    })
    await leaveCollection(search, search.cart)
  }
  expect([back.mock.calls, g.User.ordercartItem.orders]).toEqual([[], []])
})

test('a banned contract leaves the cart when the person says no', async () => {
  g.BannedScriptStatusFlag = true
  vi.spyOn(nonTransactionService, 'getBanOfScrip').mockResolvedValue({ status: true, result: [{ '': 1 }] })
  const search = openCart()
  await search.cart.add(future(5))
  expect(search.cart.count).toBe(1)
  ask.mockResolvedValueOnce(false)
  await search.cart.add(future(6))
  expect(search.cart.count).toBe(1)
})
