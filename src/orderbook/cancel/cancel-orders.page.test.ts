// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { changesOf } from '@/account/changes'
import { Kind } from '@/account/order-rows'
import { toastservice } from '@/core/dialogs'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import type { OrderMessage } from '@/feed'
import { multilegOrder, normalOrder, orderRow } from '@/orderactions/testing/rows'
import { TransactionService } from '@/services'
import { noChoices } from '../filter/narrow-orders'
import { cancelOrdersScreen, type CancelOrdersParam } from '../orderbook.routes'
import { OrderGateway } from '../testing/order-gateway'
import { CancelOrdersPage } from './cancel-orders.page'

const { back } = vi.hoisted(() => ({ back: vi.fn() }))
vi.mock('@/ui/stack', async (original) => ({ ...(await original<object>()), back }))
vi.spyOn(console, 'error').mockImplementation(() => {})
vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})
const refusal = vi.spyOn(toastservice, 'showWithButton').mockImplementation(() => undefined)
const { askToGoOn } = vi.hoisted(() => ({ askToGoOn: vi.fn() }))
vi.mock('@/core/dialogs/question', () => ({ askToGoOn }))
const cancel = vi.spyOn(TransactionService, 'cancelOrders')

let gateway: OrderGateway
const sell = { transaction_type: 'SELL' } as const
const sent = () =>
  cancel.mock.calls.map(([orders, flag]) => `${orders.map((one) => one.order_id).join()} flag ${flag}`)

async function open(param: Partial<CancelOrdersParam> = {}) {
  const orders = [normalOrder('1', sell), normalOrder('2', sell)]
  cancelOrdersScreen.put({
    kind: Kind.normal,
    orders,
    choices: noChoices(),
    count: 7,
    pageNo: 1,
    hasMore: false,
    ...param,
  })
  const page = make(CancelOrdersPage)
  await page.onCreate()
  page.lifespan.enter()
  return page
}
async function confirmAll(param?: Partial<CancelOrdersParam>) {
  const page = await open(param)
  void page.selectAllOrders(true)
  await page.confirm()
  return page
}

beforeEach(() => {
  vi.clearAllMocks()
  cancel.mockResolvedValue({ status: 'success' })
  gateway = new OrderGateway(2)
  gateway.rows = [
    ...['1', '2', '2'].map((id) => orderRow(id, sell)),
    orderRow('stop', { ...sell, product_type: 'COVER' }),
    orderRow('buy'),
    orderRow('leg', { ...sell, product_type: 'BRACKET' }),
    orderRow('3', { ...sell, status: 'AMO_ACCEPTED' }),
  ]
})

test('select all takes in the remaining pages, through the same filter, without cover and bracket orders', async () => {
  const choices = { ...noChoices(), ordersFilterObject: { transactionType: 'SELL' as const } }
  const page = await confirmAll({ hasMore: true, choices })
  expect([page.orderbookcount, page.cancelOrderCheckCount]).toEqual([3, 3])
  const before = changesOf(['balances'])
  await Promise.all([page.cancelAllOrders(), page.cancelAllOrders()])
  expect([sent(), changesOf(['balances']) > before, back.mock.calls.length]).toEqual([
    ['1,2,3 flag 1'],
    true,
    1,
  ])
})

test('an order that is unticked after select all is spared', async () => {
  const page = await open()
  await page.selectAllOrders(true)
  page.checkUncheckOrder(page.cancelOrderData[0]!)
  expect([page.isIndeterminate, page.cancelOrderCheckCount]).toEqual([true, 1])
  await page.cancelAllOrders()
  expect(sent(), 'nothing is sent without the confirmation').toEqual([])
  await page.confirm()
  await page.cancelAllOrders()
  expect(sent()).toEqual(['2 flag 1'])
})

test('a good-till-date order is cancelled for today only, and only with a further "Yes"', async () => {
  gateway.rows = ['1', '2'].map((id) => orderRow(id, { ...sell, validity_days: id === '2' ? 3 : 0 }))
  const orders = gateway.rows.map((_, at) => normalOrder(String(at + 1), { ...sell, validity_days: at * 3 }))
  askToGoOn.mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  const page = await confirmAll({ orders })
  await page.cancelAllOrders()
  expect([sent(), page.showCancelOrdersPopup]).toEqual([[], true])
  await Promise.all([page.cancelAllOrders(), page.cancelAllOrders()])
  expect(sent()).toEqual(['1,2 flag 1'])
  expect(askToGoOn.mock.lastCall![1]).toBe(
    'GTD order shall be Cancelled only for the current day. Do you wish to continue?',
  )
})

test('"all" is not confirmed while a page is missing', async () => {
  gateway.before = (page) => page === 3 && Promise.reject(new Error('503'))
  const page = await confirmAll({ hasMore: true })
  expect([page.showCancelOrdersPopup, page.isPreparing, page.pages.failed]).toEqual([false, false, 'next'])
})

test('a refusal keeps the ticks, and does not stand over the next try', async () => {
  cancel.mockResolvedValueOnce({ status: 'error', message: 'None is open' })
  const page = await confirmAll()
  await page.cancelAllOrders()
  expect(refusal).toHaveBeenCalledWith('None is open')
  expect([page.cancelOrderCheckCount, page.isCancelOrderClick, back.mock.calls]).toEqual([2, false, []])
  const withdraw = vi.spyOn(toastservice, 'withdraw')
  await page.confirm()
  await page.cancelAllOrders()
  expect(withdraw).toHaveBeenCalledExactlyOnceWith('None is open')
  expect(back).toHaveBeenCalledOnce()
})

test('without a reply the outcome is unknown, and the way on leads to the list', async () => {
  cancel.mockRejectedValue(new Error('broken'))
  const page = await confirmAll()
  await page.cancelAllOrders()
  await page.cancelAllOrders()
  expect([page.unknownOutcome?.state, sent().length]).toEqual(['unknown', 1])
  page.closeCancelOrderPopup()
  page.closeCancelOrderPopup()
  expect(back).toHaveBeenCalledOnce()
})

test.each([
  [Kind.spread, 'spread', 'spread'],
  [Kind.multileg, '2L', 'multileg'],
] as const)('orders of kind %i are named by number and time', async (kind, leg_indicator, status) => {
  const cancelLegs = vi
    .spyOn(TransactionService, 'cancelAllMultilegOrders')
    .mockResolvedValue({ status: 'success' })
  const page = await confirmAll({ kind, orders: [multilegOrder('s', { leg_indicator })] })
  await page.cancelAllOrders()
  expect(cancelLegs).toHaveBeenCalledWith(
    [{ gateway_order_no: 's', ordertime: '2025-06-27 09:15:03' }],
    1,
    status,
  )
})

test('the rows and the confirmation follow fills, and an order that comes later is not sent', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const happen = (rows: object[]) => {
    gateway.rows = rows
    g.pubsub.publish('ONLINE_TRANS_MESSAGE', { MessageType: 'ORDER' } as OrderMessage)
    return vi.advanceTimersByTimeAsync(2000)
  }
  gateway.rows = [orderRow('1'), orderRow('2')]
  const page = await confirmAll()
  await page.onDidEnter()
  const partlyFilled = orderRow('2', { traded_quantity: 4, pending_quantity: 6 })
  await happen([orderRow('new'), orderRow('newer'), partlyFilled])
  expect(page.toCancel).toMatchObject([{ id: '2', pending_quantity: 6 }])

  cancel.mockResolvedValue({ status: 'error' })
  await page.cancelAllOrders()
  expect(sent()).toEqual(['2 flag 1'])

  await page.confirm()
  await happen([])
  expect([page.showCancelOrdersPopup, page.cancelOrderCheckCount]).toEqual([false, 0])
  page.lifespan.finish()
  vi.useRealTimers()
})

test('select all finds the order that has moved up to a page already handed over', async () => {
  gateway.rows = ['2', '3', '4'].map((id) => orderRow(id))
  const page = await open({ hasMore: true })
  void page.onDidEnter()
  await page.selectAllOrders(true)
  await page.confirm()
  await page.cancelAllOrders()
  expect(sent()).toEqual(['2,3,4 flag 1'])
  page.lifespan.finish()
})

test('select all finds the order that moves up while the pages are read', async () => {
  gateway.rows = ['2', '3', '4', '5'].map((id) => orderRow(id))
  const page = await open({ hasMore: true })
  await page.selectAllOrders(true)
  await page.confirm()
  await page.cancelAllOrders()
  expect(sent()).toEqual(['2,3,4,5 flag 1'])
  page.lifespan.finish()
})

test.each([
  ['after a fill', '1 2 3 4 5', '2 3 4 5'],
  ['from a page that new orders have begun', 'new newer 1 2 3 4 5', 'newer 1 2 3 4 5'],
])('while orders change all the time, "all" lacks none that moves up %s', async (_, before, after) => {
  const listed = (ids: string) => ids.split(' ').map((id) => orderRow(id))
  gateway.rows = listed('1 2 3 4 5')
  const page = await open({ hasMore: true })
  await page.selectAllOrders(true)
  gateway.rows = listed(before)
  gateway.before = async () => {
    await new Promise((resolve) => setTimeout(resolve))
    gateway.rows = listed(after)
    void page.onDidEnter()
  }
  await page.confirm()
  expect(page.toCancel.map(({ id }) => id)).toEqual(expect.arrayContaining(after.split(' ')))
  page.lifespan.finish()
})

test('the confirmation of "all" keeps the order that new ones push to a further page during a fill', async () => {
  const listed = (ids: string) => ids.split(' ').map((id) => orderRow(id))
  gateway.rows = listed('1 2 3 4 5')
  const page = await confirmAll({ hasMore: true })
  gateway.rows = listed('new newer 1 2 3 4 5')
  gateway.before = async () => {
    await new Promise((resolve) => setTimeout(resolve))
    gateway.rows = listed('newer 1 2 3 4 5')
  }
  await page.onDidEnter()
  await nextTick()
  expect(page.toCancel.map(({ id }) => id)).toEqual(['1', '2', '3', '4', '5'])
  page.lifespan.finish()
})

test('"all" is not confirmed when its pages could not be read again', async () => {
  gateway.rows = ['1', '2', '3'].map((id) => orderRow(id))
  const page = await open({ hasMore: true })
  await page.selectAllOrders(true)
  gateway.before = () => Promise.reject(new Error('503'))
  await page.confirm()
  expect(page.showCancelOrdersPopup).toBe(false)
  gateway.before = () => {}
  await page.confirm()
  expect(page.toCancel).toHaveLength(3)
  page.lifespan.finish()
})

test('a page that arrives after a reload makes the list skip none', async () => {
  gateway.rows = ['1', '2', '3', '4', '5', '6'].map((id) => orderRow(id))
  const page = await open({ hasMore: true })
  let arrive = () => {}
  gateway.before = () => new Promise<void>((resolve) => (arrive = resolve))
  const selecting = page.selectAllOrders(true)
  gateway.before = () => {}
  await page.onDidEnter()
  arrive()
  await selecting
  expect(page.cancelOrderData.map(({ id }) => id)).toEqual(['1', '2', '3', '4', '5', '6'])
  page.lifespan.finish()
})
