// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { holdings } from '@/account/holdings'
import { CommonMethods } from '@/core/common'
import { scrip } from '@/core/database/testing/sample-rows'
import { toastservice } from '@/core/dialogs'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { nonTransactionService, TransactionService } from '@/services'
import { openCart } from '../cart/cart'
import { saveCart } from '../cart/saved-carts'
import { cartOf } from '../public/default-order'
import { ConfirmOrdercartPage } from './confirm-ordercart.page'

vi.mock('@/ui/stack', async (original) => ({ ...(await original<object>()), go: vi.fn(), replace: vi.fn() }))
vi.mock('@/orderentry/public/open-order', () => ({ checkMayTrade: () => true }))
const said = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})
vi.spyOn(toastservice, 'showWithButton').mockImplementation(() => {})
const place = vi.spyOn(TransactionService, 'placeCartOrders')

/** How the creation of a cart ends, by the cart's name. */
let answers: Map<string, (ordercartId: string) => void>

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  answers = new Map()
  g.dConfigMaster.Clear()
  g.User = Object.assign(new clsUser(), { sessionId: 'token' })
  place.mockResolvedValue({ status: 'success', data: [{ data: { orderId: '7' } }] } as never)
  vi.spyOn(TransactionService, 'getAllOrdercarts').mockResolvedValue({ status: 'success', data: [] })
  vi.spyOn(TransactionService, 'createOrdercart').mockImplementation(
    ({ ordercartName }) =>
      new Promise((resolve) =>
        answers.set(ordercartName!, (ordercartId) => resolve({ status: 'success', data: [{ ordercartId }] })),
      ),
  )
})

/** The confirmation of a new cart that is still being saved. */
async function confirmationOf(name: string) {
  g.User.ordercartItem = cartOf([CommonMethods.getScripObject(scrip())])
  void saveCart(openCart(), name)
  const page = make(ConfirmOrdercartPage)
  page.lifespan.enter()
  await page.check()
  return page
}
const placed = () => place.mock.calls.map(([{ ordercartId, orders }]) => [ordercartId, orders.length])

test("orders wait for the save of their own cart, and don't go out once that has taken too long", async () => {
  const first = await confirmationOf('first')
  void first.placeCartOrders()
  await vi.advanceTimersByTimeAsync(10_000)
  expect([first.stage, said.mock.calls]).toEqual(['ready', [[expect.stringMatching(/confirm again/)]]])

  const second = await confirmationOf('second')
  void second.placeCartOrders()
  await vi.advanceTimersByTimeAsync(1000)
  answers.get('SECOND')!('2')
  await vi.advanceTimersByTimeAsync(1000)
  expect([second.stage, placed()]).toEqual(['placed', [['2', 1]]])

  answers.get('FIRST')!('1')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(placed()).toEqual([['2', 1]])
  await first.placeCartOrders()
  expect(placed()).toEqual([
    ['2', 1],
    ['1', 1],
  ])
})

test("orders don't go out when the phone has slept during the save of their cart", async () => {
  const page = await confirmationOf('slept')
  void page.placeCartOrders()
  await vi.advanceTimersByTimeAsync(1000)
  vi.setSystemTime(Date.now() + 60_000)
  answers.get('SLEPT')!('3')
  await vi.advanceTimersByTimeAsync(1000)
  expect([page.stage, placed()]).toEqual(['ready', []])
})

const later = <T>(ms: number, value: T) => new Promise<T>((resolve) => setTimeout(resolve, ms, value))

test.each([
  ['whose holdings cannot be read keeps its marks when the markets answer', 0, undefined, 'OPEN', []],
  ['goes out as soon as both checks have an answer', 16_000, [], 'AMO', [['4', 1]]],
])('an after-market cart %s', async (_, delay, held, marketStatus, sent) => {
  const page = await confirmationOf('marked')
  answers.get('MARKED')!('4')
  Object.assign(g.User, { POAStatus: true, HoldingHash: new Map([['', { TOTALFREEQUANTITY: 1000 }]]) })
  g.dConfigMaster.Add('APP_AMO_MODE', 'true')
  const sale = { is_amo: true, TransactionType: 'SELL', ProductType: 'DELIVERY' } as const
  const order = Object.assign(page.cartScripList[0]!.scripDetail, sale)
  vi.spyOn(holdings, 'read').mockImplementation(() => later(delay, held))
  const data = [{ exchangeSegment: 'NSE_EQ', marketStatus }]
  vi.spyOn(nonTransactionService, 'marketStatus').mockImplementation(() =>
    later(16_000, { status: 'SUCCESS', data }),
  )
  void page.placeCartOrders()
  await vi.advanceTimersByTimeAsync(16_000)
  expect([order.is_amo, placed()]).toEqual([true, sent])
})
