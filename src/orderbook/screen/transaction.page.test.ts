// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Kind } from '@/account/order-rows'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { SocketIoServiceService, type OrderMessage } from '@/feed'
import { orderRow, sipRow } from '@/orderactions/testing/rows'
import { scripStore } from '@/services'
import { cancelOrdersScreen, ordersScreen, type OrdersPageParam } from '../orderbook.routes'
import { OrderGateway } from '../testing/order-gateway'
import { TransactionPage } from './transaction.page'

vi.mock('@/positions/public/net-positions', () => ({
  NetPositions: class {
    netpositionSelection = 'expiry'
    getNetPositionData = async () => {}
  },
}))
vi.spyOn(console, 'error').mockImplementation(() => {})
vi.spyOn(scripStore, 'getScrips').mockResolvedValue([] as never)
const reconnect = vi.spyOn(SocketIoServiceService, 'reconnect').mockImplementation(() => {})
const handOver = vi.spyOn(cancelOrdersScreen, 'go').mockImplementation(() => {})

let gateway: OrderGateway
let page: TransactionPage
const wait = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)
const send = (MessageType: string) =>
  g.pubsub.publish('ONLINE_TRANS_MESSAGE', { MessageType } as OrderMessage)

async function enter(param?: OrdersPageParam) {
  if (param !== undefined) ordersScreen.put(param)
  page.lifespan.enter()
  await page.onWillEnter()
}
function leave() {
  page.onWillLeave()
  page.lifespan.leave()
}
function create(param?: OrdersPageParam) {
  page?.lifespan.finish()
  page = make(TransactionPage)
  page.onCreate()
  return enter(param)
}

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  await LocalStorageService.clearStorage()
  gateway = new OrderGateway()
  handOver.mockClear()
})
afterEach(() => {
  page.lifespan.finish()
  vi.useRealTimers()
})

test.each<[OrdersPageParam | undefined, string[]]>([
  [undefined, ['orders 1 -1']],
  ['stop', ['orders 1 -1']],
  [{ mode: 'open', type: 'squareOffAll' }, ['orders 1 1']],
  [{ mode: 'all', type: 'SIP' }, ['sips 1 -1']],
  [{ mode: 'open', reqBody: { type: 'SPREAD' } }, ['spread 1 1']],
  [{ mode: 'completed', reqBody: { type: '3L' } }, ['multileg 1 2']],
  [{ type: 'mutualfund' }, []],
])('opened with %j it requests %j', async (param, asked) => {
  await create(param)
  expect(gateway.asked).toEqual(asked)
})

test('the mode is remembered for each kind, and a handed one wins', async () => {
  await create('')
  await page.segmentChanged('open')
  await page.onOrderTypeChange(Kind.gtd)
  await page.onOrderTypeChange(Kind.gtd)
  await create('')
  await create({ mode: 'all' })
  expect(gateway.asked).toEqual(['orders 1 -1', 'orders 1 1', 'gtd 1 -1', 'orders 1 1', 'orders 1 -1'])
})

test('mutual funds are offered as soon as they are allowed', async () => {
  await create()
  const before = page.ordersType.length
  g.mfAllowed = true
  expect(page.ordersType.slice(before)).toEqual([{ value: 6, text: 'Mutual Fund Orders' }])
})

test('a return reloads and keeps the filter, and events are heard again; a new mode clears the filter', async () => {
  await create({ mode: 'open' })
  page.filter.setOrdersFilter('transactionType', 'SELL')
  page.filter.applySortFilter()
  send('ORDER')
  leave()
  send('ORDER')
  await wait(5000)
  expect(gateway.asked).toHaveLength(1)

  await enter()
  send('ORDER')
  await wait(2000)
  expect([gateway.asked, page.filter.isFilterApply]).toEqual([Array(3).fill('orders 1 1'), true])
  await page.segmentChanged('all')
  expect(page.filter.isFilterApply).toBe(false)
})

test.each([
  ['ORDER', 1, 2000],
  ['GTD_ORDER', 200, 2000],
  ['TRADE', 1, 5000],
])('%s × %i causes one reload after %i ms, whatever else is loaded meanwhile', async (type, count, delay) => {
  gateway.rows = Array.from({ length: 30 }, (_, id) => orderRow(String(id)))
  await create()
  for (let i = 0; i < count; i++) send(type)
  await page.list.pages.more()
  gateway.asked = []
  await wait(delay - 1)
  expect(gateway.asked).toEqual([])
  await wait(20_000)
  expect(gateway.asked).toEqual(['orders 1 -1', 'orders 2 -1'])
  expect(page.list.orders).toHaveLength(30)
})

test('a slow reply is shown although events keep coming, and one more reload follows it', async () => {
  await create()
  gateway.rows = [orderRow('1')]
  gateway.before = () => new Promise((resolve) => setTimeout(resolve, 3000))
  send('ORDER')
  await wait(2100)
  send('ORDER')
  await wait(3000)
  expect([page.filterOrderBookData.length, gateway.asked.length]).toEqual([1, 3])
})

test('further pages come although orders fill all the time, and each reload takes long', async () => {
  gateway.rows = Array.from({ length: 100 }, (_, id) => orderRow(String(id)))
  await create()
  while (page.list.orders.length < 60) await page.list.pages.more()
  gateway.before = () => new Promise((resolve) => setTimeout(resolve, 1000))
  for (let second = 0; second < 20; second++) {
    send('ORDER')
    await wait(1000)
    if (second === 3) void page.list.pages.more()
  }
  expect(page.list.orders.length).toBeGreaterThan(60)
})

test('a further page that hangs holds up a reload for no more than 5 s', async () => {
  gateway.rows = Array.from({ length: 30 }, (_, id) => orderRow(String(id)))
  await create()
  gateway.before = (page) => page === 2 && new Promise(() => {})
  void page.list.pages.more()
  gateway.rows = [orderRow('1')]
  send('ORDER')
  await wait(7100)
  expect(page.list.orders).toHaveLength(1)
})

test('the selected order follows a fill under an open filter sheet, and is let go when it leaves the list', async () => {
  gateway.rows = [orderRow('1')]
  await create()
  page.selection.viewOrderDetails(page.filterOrderBookData[0]!)
  page.showOrderFilterPopup()
  gateway.rows = [orderRow('1', { traded_quantity: 4, pending_quantity: 6 })]
  send('ORDER')
  await wait(2000)
  expect(page.selection.order).toMatchObject({ pending_quantity: 6 })
  expect(page.filter.showFilterPopup).toBe(true)

  for (gateway.rows of [[], [orderRow('1')]]) await page.reload()
  expect(page.selection.order).toBeUndefined()
})

test('a fill far back shows under a filter that other orders match already', async () => {
  const executed = (id: number) => orderRow(String(id), { status: 'EXECUTED' })
  gateway.rows = Array.from({ length: 60 }, (_, id) => (id % 59 ? orderRow(String(id)) : executed(id)))
  await create()
  page.filter.setOrdersFilter('orderStatus', 'EXECUTED')
  page.filter.applySortFilter()
  await page.list.pages.more()
  page.visibleIds = ['0', '59']
  gateway.rows[30] = executed(30)
  await page.reload()
  expect(page.filterOrderBookData.map(({ id }) => id)).toEqual(['0', '30', '59'])
})

test('a socket that is down is announced, and its return reloads once', async () => {
  await create()
  g.isSocketIOConnected = false
  await wait(3000)
  expect([page.isNotLive, gateway.asked.length]).toEqual([true, 1])
  g.isSocketIOConnected = true
  await wait(20_000)
  expect([page.isNotLive, gateway.asked.length]).toEqual([false, 2])

  reconnect.mockClear()
  await page.doRefresh()
  expect(reconnect).toHaveBeenCalledOnce()
})

test('"Cancel Order" hands over the plain open orders on show, and is not offered for other lists', async () => {
  gateway.rows = [
    orderRow('sell', { transaction_type: 'SELL', status: 'AMO_ACCEPTED' }),
    orderRow('buy'),
    orderRow('stop', { transaction_type: 'SELL', product_type: 'COVER' }),
  ]
  await create({ mode: 'open' })
  page.filter.setOrdersFilter('transactionType', 'SELL')
  page.filter.applySortFilter()
  page.cancelAllOrders()
  expect([page.cancelCount, handOver.mock.lastCall![0].orders.map(({ id }) => id)]).toEqual([1, ['sell']])

  await page.segmentChanged('all')
  expect(page.cancelCount).toBe(0)
  for (const [kind, row] of [
    [Kind.gtd, orderRow('1')] as const,
    [Kind.sip, sipRow('1', { status: 'PENDING' })] as const,
  ]) {
    gateway.rows = [row]
    await page.onOrderTypeChange(kind)
    await page.segmentChanged('open')
    expect([page.filterOrderBookData.length, page.cancelCount]).toEqual([1, 0])
  }
})
