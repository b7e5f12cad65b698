// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import type { ScripMasterRow } from '@/core/records'
import { g } from '@/core/state'
import { orderRow } from '@/orderactions/testing/rows'
import { scripStore, TransactionService } from '@/services'
import { tell } from '@/ui/overlays'
import type { PositionsHost } from '../public/net-positions'
import { gateway, opened, pass, reads, toasts } from '../testing/host'
import { legOf, onTwoExchanges, row } from '../testing/positions'
import { allot } from './conversion-legs'

const { checkDepository, pledge } = vi.hoisted(() => ({ checkDepository: vi.fn(), pledge: vi.fn() }))
vi.mock('@/orderentry/public/pledge', () => ({ pledgeForMarginFunding: pledge, pledgesFirst: () => true }))
vi.mock('@/depository/public/depository-check', () => ({ checkDepository }))
vi.mock('@/ui/overlays', async (load) => ({ ...(await load<object>()), tell: vi.fn() }))
const put = vi.spyOn(TransactionService, 'positionConversion')
const scrip = { nMarketSegmentId: 1, nToken: 'A', sSymbol: 'A', sInstrumentName: 'EQUITIES', sSeries: 'EQ' }
vi.spyOn(scripStore, 'getScrips').mockResolvedValue([scrip as ScripMasterRow])

beforeEach(() => {
  put.mockResolvedValue({ status: 'success' })
  checkDepository.mockResolvedValue({ goOn: true })
  g.isSocketIOConnected = g.isRedisConnected = true
})

const sent = () => put.mock.calls.map((call) => call.slice(0, 6).join(' '))

/** Opens the chooser for the first position. */
async function choosing(rows: Parameters<typeof opened>[0], options?: Partial<PositionsHost>) {
  const { actions, conversion, shownRows } = await opened(rows, options)
  actions.showPositionDetailsPopup(shownRows.daily[0]!)
  conversion.showPositionConverstionPopup()
  reads.mockClear()
  return conversion
}

test.each([
  ['NSE_EQ', 70, [60, 10]],
  ['BSE_EQ', 70, [30, 40]],
  ['BSE_EQ', 10, [0, 10]],
  ['MCX_FO', 10, [10, 0]],
  ['NSE_EQ', 101, [0, 0]],
  ['NSE_EQ', 0, [0, 0]],
])('of 60 and 40 with %s preferred, %i are converted as %j', (preferred_exchange, quantity, expected) => {
  const legs = onTwoExchanges(60, 40).ordinary.map((leg) => legOf({ ...leg, preferred_exchange }))
  expect(allot(legs, quantity).map((leg) => leg.modified_quantity)).toEqual(expected)
})

test('the other plain products are offered, and each button converts the quantity beside it, once', async () => {
  const conversion = await choosing([row('A', -40)])
  expect(conversion.productTypesByExchange).toEqual(['DELIVERY', 'MTF'])
  conversion.showPositionConversionEditPopup()
  conversion.selectedQtyforPositionConversion = '41'
  expect(conversion.quantityError).toBe('Qty should be less than Net Qty')
  await conversion.convertPosition()
  conversion.selectedQtyforPositionConversion = '10'
  conversion.isPositionConversionQtyEdit = false
  await Promise.all([conversion.convertPosition(), conversion.convertPosition()])
  expect(sent()).toEqual(['NSE_EQ A SELL 40 INTRADAY DELIVERY'])
  expect(conversion.result?.message).toBe(
    'Your Position conversion request of Intraday  Order for A (40 Shares)  to Delivery Order has been submitted.',
  )
})

test('what is left of a position that has shrunk is converted once it is confirmed anew', async () => {
  const conversion = await choosing([row('A', 40)])
  conversion.showPositionConversionEditPopup()
  gateway.ordinary = [row('A', 30)]
  await conversion.convertPosition()
  expect([sent(), conversion.selectedQtyforPositionConversion]).toEqual([[], '30'])
  expect(tell).toHaveBeenCalledWith(expect.stringContaining('has changed'), 'Convert Position')
  await conversion.convertPosition()
  expect(sent()).toEqual(['NSE_EQ A BUY 30 INTRADAY DELIVERY'])
})

test('a part goes out as long as enough is left for it', async () => {
  const conversion = await choosing([row('A', 40)])
  conversion.showPositionConversionEditPopup()
  conversion.selectedQtyforPositionConversion = '10'
  gateway.ordinary = [row('A', 10)]
  await conversion.convertPosition()
  expect(sent()).toEqual(['NSE_EQ A BUY 10 INTRADAY DELIVERY'])
})

test('no lot is split, because no part of one can be closed', async () => {
  const future = { exchange: 'NSE_FO', instrument: 'FUTIDX', market_lot: 50 }
  const conversion = await choosing([row('NIFTY', 150, 22_000, future)])
  conversion.showPositionConversionEditPopup()
  for (const quantity of ['30', '100']) {
    conversion.selectedQtyforPositionConversion = quantity
    await conversion.convertPosition()
  }
  expect(sent()).toEqual(['NSE_FO NIFTY BUY 100 INTRADAY CARRYFORWARD'])
})

test('the result does not call lots shares', async () => {
  const conversion = await choosing([row('GOLDM', 3, 62_000, { exchange: 'MCX_FO', instrument: 'FUTCOM' })])
  await conversion.convertPosition()
  expect(conversion.result?.message).toContain('(3 Lot)')
})

test('a sale that the depository check stops is not sent', async () => {
  checkDepository.mockResolvedValue({ goOn: false })
  const conversion = await choosing([row('A', -40)])
  await conversion.convertPosition()
  expect(checkDepository.mock.calls).toMatchObject([
    [{ side: 'SELL', productType: 'DELIVERY', quantity: 40 }],
  ])
  expect([sent(), conversion.showPositionConversition, conversion.isPositionConversionClick]).toEqual([
    [],
    false,
    false,
  ])
})

test('all buy legs are pledged before they are converted to MTF; without the page nothing is sent', async () => {
  const conversion = await choosing(onTwoExchanges(50, 30))
  conversion.selProductType = 'MTF'
  pledge.mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  await conversion.convertPosition()
  expect([sent(), conversion.showPositionConversition]).toEqual([[], true])
  await conversion.convertPosition()
  expect([pledge.mock.lastCall![1], sent().length]).toEqual([80, 2])
})

test('without legs nothing is sent or reported as submitted', async () => {
  const conversion = await choosing(onTwoExchanges(50, 30, 100))
  await conversion.convertPosition()
  expect([sent(), conversion.showConfirmDialog]).toEqual([[], false])
  expect(toasts.mock.calls).toEqual([['No combined token records found']])
})

test.each([
  ['refused', 'partial', () => Promise.resolve({ status: 'error', message: 'Margin short' })],
  ['unknown', 'unknown', () => Promise.reject(new Error('lost'))],
])(
  'a leg that is %s is named, the result stays, and the positions are reloaded',
  async (state, whole, reply) => {
    const conversion = await choosing(onTwoExchanges(50, 30))
    put.mockImplementationOnce(reply)
    await conversion.convertPosition()
    await pass(10_000)
    expect(sent()).toEqual(['NSE_EQ TWO BUY 50 INTRADAY DELIVERY', 'BSE_EQ TWO-B BUY 30 INTRADAY DELIVERY'])
    expect(conversion.result?.outcome).toMatchObject({
      state: whole,
      entries: [{ name: 'NSE : 50', state }, { state: 'accepted' }],
    })
    expect([conversion.showConfirmDialog, reads.mock.calls.length > 0]).toEqual([true, true])
  },
)

test.each<[PositionsHost['host'], boolean, number]>([
  ['portfolio', true, 0],
  ['portfolio', false, 1],
  ['orders', true, 1],
])('%s, socket up: %s: the result closes by itself and %i reload follows', async (host, isUp, reloads) => {
  g.isRedisConnected = isUp
  const conversion = await choosing([row('A', 40)], { host })
  await conversion.convertPosition()
  await pass(4000)
  reads.mockClear()
  await pass(3000)
  expect(conversion.showConfirmDialog).toBe(false)
  expect(reads).toHaveBeenCalledTimes(reloads)
})

test("a bracket order's position is converted whole, under the order's id", async () => {
  const positions = await opened([], { host: 'orders' })
  const onDone = vi.fn()
  const order = {
    order_id: 'O1',
    gateway_order_id: 'G1',
    leg_indicator_num: 1,
    exchange: 'NSE_EQ',
    scrip_token: 'A',
    symbol: 'A',
    product_type: 'BRACKET',
    main_leg_transaction_type: 'BUY',
    remaining_quantity: 7,
    netposition_display_prod: 'DELIVERY',
  } as const
  const booked = vi.spyOn(TransactionService, 'getOrderBookfromOrderId')
  const remains = (remaining_quantity: number) =>
    booked.mockResolvedValue({ status: 'success', data: [orderRow('O1', { remaining_quantity })] })
  remains(3)
  positions.convertBracketOrderPosition(order, onDone)
  await positions.conversion.confirmBracketOrder()
  expect([put.mock.calls, onDone.mock.lastCall![0].reason]).toEqual([
    [],
    expect.stringContaining('has changed'),
  ])
  onDone.mockClear()

  remains(7)
  positions.convertBracketOrderPosition(order, onDone)
  await positions.conversion.confirmBracketOrder()
  await positions.conversion.confirmBracketOrder()
  expect(put.mock.calls).toEqual([['NSE_EQ', 'A', 'BUY', 7, 'BRACKET', 'DELIVERY', 'O1', 1, 'G1']])
  expect(onDone.mock.calls).toMatchObject([[{ state: 'accepted' }]])
})
