import { beforeEach, expect, test, vi } from 'vitest'
import type { CacheRoute } from '@/core/records'
import { g } from '@/core/state'
import { http } from '@/platform/http'
import { isRefused, replyText } from '.'
import { cartScrip, orderCart } from '../records/carts'
import { sipOrder } from '../records/equity-sips'
import { fundList } from '../records/mutual-funds/fund-lists'
import { orderRow } from '../records/order-book'
import { netPosition } from '../records/positions'
import { FakeServer } from '../testing/fake-server'
import { TransactionService as t } from '../transaction'

let server: FakeServer

beforeEach(() => {
  server = new FakeServer()
  vi.spyOn(http, 'request').mockImplementation(server.request)
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2025-06-27T04:00:00Z') })
  g.cacheRoutes = [{ id: 'ALL', url: 'v1', ttl: 1, unit: 'm', flushId: '1', type: 'memory' } as CacheRoute]
})

test.each([
  [{ status: 'error', message: 'Order is executed' }, true],
  [{ status: 0 }, true],
  [{ status: false }, true],
  [{ status: 'success' }, false],
  [{ status: 'Success' }, false],
  [{ status: 1 }, false],
  [{}, false],
  [null, false],
])('%j is refused: %s', (reply, refused) => expect(isRefused(reply)).toBe(refused))

test.each([
  [{ message: ['No funds', 'Try later'], errorString: 'E1' }, 'No funds'],
  [{ message: '', errorString: 'E1' }, 'E1'],
  [{}, ''],
])('the words of %j are "%s"', (reply, text) => expect(replyText(reply)).toBe(text))

// Lists that are drawn from the kept reply first.

const lists = {
  orders: (reset?: 'true' | 'false') => t.getOrderBook(1, 20, -1, reset),
  holdings: (reset?: 'true' | 'false') => t.getHoldingsDataForWatchList(undefined, undefined, reset),
}

test.each([
  ['orders', ''],
  ['orders', 'k'.repeat(64)],
  ['holdings', ''],
  ['holdings', 'k'.repeat(64)],
] as const)('the kept %s come at once and without a request, with the key "%s"', async (name, key) => {
  const list = lists[name]
  g.encKeyServer = key
  server.answer = { status: 'success', data: [{ order_id: 'A1' }] }
  expect(await list('false')).toEqual({})
  expect(server.asked).toEqual([])

  const fresh = await list('true')
  expect(fresh).toMatchObject({ status: 'success', data: [{ order_id: 'A1' }] })
  expect(await list('false')).toEqual(fresh)
  expect(server.asked).toHaveLength(1)
  expect(server.asked[0]).not.toContain('reset')

  server.answer = { status: 'success', data: [] }
  await list('true')
  expect(await list('false')).toMatchObject({ data: [] })
  expect(server.asked).toHaveLength(2)

  vi.setSystemTime(new Date('2025-06-27T04:02:00Z'))
  expect(await list('false')).toEqual({})
})

test('holdings that come as `result` are read like all others', async () => {
  server.answer = { status: 1, result: [{ ISIN: null, TOTALFREEQUANTITY: '5' }] }
  expect((await lists.holdings()).data).toMatchObject([{ ISIN: '', TOTALFREEQUANTITY: 5 }])
})

test.each([
  ['series', netPosition],
  ['series', orderRow],
  ['series', sipOrder],
  ['_Series', cartScrip],
  ['ordercartName', orderCart],
  ['profile_name', fundList],
])('"NA" is a %s, too', (field, row) => expect(row({ [field]: 'NA' })).toMatchObject({ [field]: 'NA' }))

test('a figure that is an empty text is unknown, not 0', () => {
  const { total_quantity, order_price } = orderRow({ total_quantity: ' ', order_price: '' })
  expect([total_quantity, order_price]).toEqual([undefined, undefined])
})

test.each([[{ status: 'RUNNING' }], [[{ status: 'RUNNING' }]]])(
  'the details of a SIP are read from %j',
  async (data) => {
    server.answer = { status: 'success', data }
    expect((await t.getEQSIPOrderDetails('S1')).data?.status).toBe('RUNNING')
  },
)

test.each([
  ['the state of a single order', () => t.getOrderBookfromOrderId('A1')],
  ['what it was filled at', () => t.getTradeBookFromOrderId('A1')],
  ['the buying power', () => t.getPeridiocityWiseBalanceInfo()],
])('%s is never a kept one', async (_, ask) => {
  await ask()
  await ask()
  expect(server.asked).toHaveLength(2)
})
