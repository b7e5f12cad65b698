// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { Kind, legsOf, type MultilegOrder, type NormalOrder } from '@/account/order-rows'
import { g } from '@/core/state'
import { legRow, multilegRow, orderRow, tradeRow } from '@/orderactions/testing/rows'
import { TransactionService, type OrderCart } from '@/services'
import { OrderGateway } from '../testing/order-gateway'
import { OrderList } from './order-list'

vi.spyOn(console, 'error').mockImplementation(() => {})

let gateway: OrderGateway
let list: OrderList
let inUse: string[]
const ids = () => list.orders.map(({ id }) => id).join(' ')
const first = () => list.orders[0] as NormalOrder
const settle = () => new Promise((resolve) => setTimeout(resolve))
async function open(rows: object[], kind: 1 | 2 = Kind.normal, mode: 'all' | 'open' = 'all') {
  gateway.rows = rows
  await list.open({ kind, mode })
  await settle()
}

beforeEach(() => {
  gateway = new OrderGateway(2)
  inUse = []
  list = new OrderList({ narrow: (orders) => orders, inUse: () => inUse })
})

const bracket = (id: string, bo_order_status = 'PENDING') =>
  orderRow(id, { product_type: 'BRACKET', status: 'EXECUTED', bracket_details: { bo_order_status } })
const leg = (id: string, leg_indicator: 'Profit Leg' | 'Stop Loss Leg') =>
  orderRow(id, { product_type: 'BRACKET', bracket_details: { parent_order_id: 'b', leg_indicator } })

test("the cached page shows first, and the server's reply replaces it", async () => {
  gateway.cached = [orderRow('1'), orderRow('gone')]
  gateway.before = () => expect([ids(), first().status]).toEqual(['1 gone', 'PENDING'])
  await open([orderRow('1', { status: 'EXECUTED' })])
  expect([ids(), first().status, list.pages.hasMore, list.pages.failed]).toEqual([
    '1',
    'EXECUTED',
    false,
    undefined,
  ])
})

test('a refused list is a failure, not an empty one', async () => {
  gateway.status = 'error'
  await open([])
  expect([list.pages.failed, list.pages.isEmpty]).toEqual(['first', false])
})

test('spreads whose numbers the gateway leaves out are all listed, and no trades are asked for', async () => {
  const leg_no_1 = legRow({ traded_quantity: 50 })
  await open(
    ['NIFTY', 'BANKNIFTY'].map((symbol) => multilegRow('', { symbol, leg_no_1 })),
    Kind.spread,
  )
  expect([list.orders.length, gateway.tradeRequests]).toEqual([2, 0])
})

test('a late reply for another list is dropped', async () => {
  let release = () => {}
  gateway.rows = [orderRow('late'), orderRow('later')]
  gateway.before = () => new Promise<void>((resolve) => (release = resolve))
  const late = list.open({ kind: Kind.normal, mode: 'all' })
  await settle()
  gateway.before = () => {}
  await open([multilegRow('s')], Kind.spread)
  release()
  await late
  await settle()
  expect([ids(), list.counts?.all_records]).toEqual(['s', 1])
})

test('legs that come a page before their bracket order are attached to it, and are never rows', async () => {
  await open([leg('p', 'Profit Leg'), leg('s', 'Stop Loss Leg'), bracket('b'), orderRow('1')])
  expect([ids(), first()['Profit Leg']?.id, first()['Stop Loss Leg']?.id]).toEqual(['b 1', 'p', 's'])
  expect(first().displayStatus).toBe('PENDING')
})

test('the open list drops what has ended, without taking that page for the last', async () => {
  const cover = orderRow('c', { product_type: 'COVER', status: 'EXECUTED' })
  await open(
    [bracket('b', 'COMPLETED'), cover, bracket('v', 'CONVERTED'), orderRow('1')],
    Kind.normal,
    'open',
  )
  expect([ids(), list.pages.hasMore]).toEqual(['1', true])
})

test('an open bracket order keeps a leg that has ended', async () => {
  await open([{ ...leg('p', 'Profit Leg'), status: 'COMPLETED' }, bracket('b')], Kind.normal, 'open')
  expect(first()['Profit Leg']?.id).toBe('p')
})

const numbers = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, at) => orderRow(String(from + at)))
/** Reads the first 20 of 40 open orders, two a page. */
async function openHalf() {
  await open(numbers(1, 40), Kind.normal, 'open')
  while (list.orders.length < 20) await list.pages.more()
  gateway.asked = []
}

test('a reload reads again all that was loaded, in order, and a restart only the first page', async () => {
  await openHalf()
  gateway.rows = numbers(1, 40).map((row) => ({ ...row, traded_quantity: 5 }))
  await list.reload()
  expect(gateway.asked).toEqual(Array.from({ length: 10 }, (_, at) => `orders ${at + 1} 1`))
  expect(list.orders.map((order) => (order as NormalOrder).traded_quantity)).toEqual(Array(20).fill(5))
  gateway.asked = []
  await list.restart()
  expect([ids(), gateway.asked]).toEqual(['1 2', ['orders 1 1']])
})

test.each([
  ['new orders have pushed it back', [...numbers(51, 55), ...numbers(1, 40)], / 18 19 20 21$/, 13],
  ['it has left', [...numbers(1, 19), ...numbers(21, 40)], / 18 19 21$/, 10],
  ['all have left', numbers(21, 60), / 49 50$/, 15],
  ['the list has become short', numbers(20, 20), /^20$/, 4],
  ['the gateway repeats a page', Array(20).fill(numbers(1, 2)).flat(), /^1 2$/, 15],
])(
  'a reload goes on for an order in view only as far as needed when %s',
  async (_, rows, found, requests) => {
    await openHalf()
    gateway.rows = rows
    inUse = ['20']
    await list.reload()
    expect(ids()).toMatch(found)
    expect(gateway.asked).toHaveLength(requests)
  },
)

test('an order in view stays when more are new than were loaded', async () => {
  await open(numbers(1, 9))
  gateway.rows = [...numbers(11, 15), ...numbers(1, 9)]
  inUse = ['2']
  await list.reload()
  expect(ids()).toBe('11 12 13 14 15 1 2 3')
})

test('a reload goes on for the leg of a bracket order in view, too', async () => {
  await open([bracket('b'), leg('p', 'Profit Leg'), orderRow('1')])
  gateway.rows = [orderRow('new'), ...gateway.rows]
  inUse = ['b']
  await list.reload()
  expect(list.orders[1]).toMatchObject({ id: 'b', 'Profit Leg': { id: 'p' } })
})

test('no order is lost when a fill moves it to another page during the reload', async () => {
  await openHalf()
  gateway.before = async (page) => {
    await settle()
    if (page === 9) gateway.rows = numbers(2, 40)
  }
  await list.reload()
  expect(ids()).toMatch(/ 15 16 17 18 19 20$/)
})

test('after a list that could not be opened a reload begins with its first page', async () => {
  await openHalf()
  gateway.before = () => Promise.reject(new Error('offline'))
  await list.open({ kind: Kind.gtd, mode: 'all' })
  gateway.before = () => {}
  gateway.asked = []
  await list.reload()
  expect(gateway.asked).toEqual(['gtd 1 -1'])
})

test('orders that left are gone and all others stay, also when the next pages are unknown', async () => {
  await openHalf()
  gateway.rows = [...numbers(1, 1), ...numbers(9, 40)]
  await list.reload()
  await list.pages.more()
  expect(ids()).toBe(['1', ...Array.from({ length: 21 }, (_, at) => at + 9)].join(' '))
})

test.each([
  ['shares', 'NSE_EQ', [tradeRow('1', 5, '100.10'), tradeRow('1', 5, '100.20')], '100.15'],
  ['a currency, with its four decimals', 'NSE_CUR', [tradeRow('1', 10, '83.0625')], '83.0625'],
  ['more trades than the order tells of yet', 'NSE_EQ', [tradeRow('1', 12, '100.10')], '100.10'],
  ['trades that do not add up', 'NSE_EQ', [tradeRow('1', 4, '100.10')], 0],
  ['no trades', 'NSE_EQ', [], 0],
])('the average price of %s', async (_, exchange, trades, average) => {
  gateway.trades = trades
  await open([orderRow('1', { exchange, traded_quantity: 10, total_quantity: 20 })])
  expect([first().average_trade_price, first().status]).toEqual([average, 'PARTIALLYCOMPLETED'])
})

/** An order's trades of one share each, the latest first. */
const fills = (id: string, count: number, price = '101') =>
  Array.from({ length: count }, (_, at) => tradeRow(id, 1, price, { trade_no: String(count - at) }))
const averages = () => (list.orders as NormalOrder[]).map((order) => order.average_trade_price)

test('trades beyond the hundredth come on further pages, and known ones are not asked for again', async () => {
  gateway.trades = [...fills('1', 250), ...fills('2', 5, '102')]
  const rows = [orderRow('1', { traded_quantity: 250 }), orderRow('2', { traded_quantity: 5 })]
  await open(rows)
  await list.reload()
  expect([averages(), first().trades.length, gateway.tradeRequests]).toEqual([['101.00', '102.00'], 250, 3])

  gateway.trades = fills('1', 251)
  gateway.rows = [orderRow('1', { traded_quantity: 251 }), rows[1]!]
  await list.reload()
  await settle()
  const numbers = first().trades.map(({ trade_no }) => Number(trade_no))
  expect([averages()[0], numbers, gateway.tradeRequests]).toEqual([
    '101.00',
    Array.from({ length: 251 }, (_, at) => 251 - at),
    4,
  ])
})

test.each([
  ['fails', () => Promise.reject(new Error('offline'))],
  ['repeats the first', async () => ({ status: true, data: gateway.trades.slice(0, 100) })],
])('a page of trades that %s leaves the average unknown until the next load', async (_, reply) => {
  gateway.trades = fills('1', 200)
  const ask = vi.mocked(TransactionService.getTradeBookFromOrderId).mockClear()
  const served = ask.getMockImplementation()!
  ask.mockImplementation((...asked) => (asked[2] === 2 ? reply() : served(...asked)))
  await open([orderRow('1', { traded_quantity: 200 })])
  expect([averages(), first().trades.length, ask.mock.calls.length]).toEqual([[0], 100, 2])

  ask.mockImplementation(served)
  await list.reload()
  await settle()
  expect([averages(), first().trades.length]).toEqual([['101.00'], 200])
})

test.each([
  ['contract', { scrip_token: 1 }, { scrip_token: '2' }],
  ['side', {}, {}],
])('each leg of a spread gets the average of its own trades, by their %s', async (_, near, far) => {
  gateway.trades = [
    tradeRow('s', 50, '22000', { ...near, transaction_type: 'SELL' }),
    tradeRow('s', 50, '22120', far),
  ]
  const leg_no_2 = legRow({ scrip_token: 2, transaction_type: 'BUY', traded_quantity: 50 })
  await open([multilegRow('s', { leg_no_1: legRow({ traded_quantity: 50 }), leg_no_2 })], Kind.spread)
  const averages = legsOf(list.orders[0] as MultilegOrder).map((one) => one.average_trade_price)
  expect([averages, gateway.tradeRequests]).toEqual([['22000.00', '22120.00'], 1])
})

test("saved and recommended carts name their orders, and the user's list holds only the saved ones", async () => {
  const saved = [
    { ordercartId: 12, ordercartName: 'WEEKLYPICKS2024' },
    { ordercartId: 1, ordercartName: 'OTHER' },
  ] as OrderCart[]
  vi.spyOn(TransactionService, 'getAllOrdercarts').mockResolvedValue({ status: true, data: saved })
  g.globalRecoData = [
    { sRecoDetails: '<R><RecoChild sRecoGroup="X1D" sRecoId="RC" sFormattedReco="Banks" /></R>' },
    { sRecoDetails: '<R><RecoChild sRecoGroup="2" sRecoId="RS" sFormattedReco="Single" /></R>' },
  ] as typeof g.globalRecoData
  await open(['12', 'RC-a', 'RS'].map((order_identifier) => orderRow(order_identifier, { order_identifier })))
  await list.pages.more()
  expect(list.orders.map((order) => order.ordercartName)).toEqual(['WEEKLYPICK...', 'Banks', undefined])
  expect(g.User.allOrdercartList).toEqual(saved)
})
