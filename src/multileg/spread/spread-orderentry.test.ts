import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import type { ScripRow } from '@/core/database'
import { future } from '@/core/database/testing/sample-rows'
import { AlertService, toastservice } from '@/core/dialogs'
import { clsOrderEntryFormDetl, clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { clsExchManager } from '@/exchange'
import { legOfRow, type SpreadLegDetail } from '@/exchange/orders/spread-leg'
import { clsBestFiveResponse, clsTouchlineResponse } from '@/feed/records'
import { legRow, multilegRow } from '@/orderactions/testing/rows'
import { orderTicket } from '@/orderentry/orderentry.routes'
import { feedKeyOfLeg } from '@/orderentry/public/legs/leg-facts'
import { http } from '@/platform/http'
import { TransactionService, type MultilegRowLeg } from '@/services'
import { FakeServer } from '@/services/testing/fake-server'
import { multilegRequestOf } from '../confirmation/multileg-request'
import { spreadTicket } from '../multileg.routes'
import { openConfirmation, type SpreadConfirmInput } from '../public/open-confirmation'
import { SpreadOrderentryPage } from './spread-orderentry.page'

vi.mock('../public/open-confirmation')
vi.mock('@/services/scrips/look-up', () => ({ lookUpScrips: async () => [] }))
const confirmation = vi.mocked(openConfirmation)
const said = vi.spyOn(toastservice, 'showWithButton').mockImplementation(() => undefined)
const margin = vi.spyOn(TransactionService, 'getOrderMarginInfo')
const spreadLegs = vi.spyOn(TransactionService, 'getScripFromSpreadSymbol')
const settle = () => new Promise((resolve) => setTimeout(resolve))

const sbin = { nRegularLot: 750 }
const dollar = {
  nMarketSegmentId: c.C_V_MAPPED_NSX_DERIVATIVES,
  sInstrumentName: 'FUTCUR',
  nRegularLot: 1000,
  nPriceBdAttribute: '10000000',
  nPriceTick: 25000,
}
const rowsOf = (kind: Partial<ScripRow>) => [future(5, kind), future(35, kind)]

let page: SpreadOrderentryPage
beforeEach(() => {
  vi.clearAllMocks()
  vi.spyOn(http, 'request').mockImplementation(new FakeServer().request)
  g.User = Object.assign(new clsUser(), { userId: 'A', loginAllowed: -1 })
  g.ExchManager = new clsExchManager()
  const result = { ApproxMargin: 300000, AvailableMargin: 50000, ShortFall: 250000 }
  margin.mockResolvedValue({ data: { status: '200', result } } as never)
})
afterEach(() => page.lifespan.finish())

/** Opens the ticket to buy the spread, unless `fields` say otherwise. */
async function open(kind: Partial<ScripRow> = sbin, fields: Partial<clsOrderEntryFormDetl> = {}) {
  spreadLegs.mockResolvedValue({ status: 'SUCCESS', data: rowsOf(kind) } as never)
  const scripDetl = CommonMethods.getScripObject(future(5, { ...kind, nToken: 9, nSpread: 1 })).scripDetail
  spreadTicket.put(
    Object.assign(new clsOrderEntryFormDetl(), { scripDetl, buySell: c.C_V_ORDER_SELL }, fields),
  )
  page = make(SpreadOrderentryPage)
  page.onCreate()
  page.lifespan.enter()
  await settle()
}

async function quoteLegs(...prices: string[]) {
  prices.forEach((LTP, index) => {
    const Scrip = feedKeyOfLeg(page.legs[index]!)
    page.receiveTouchlineResponse(Object.assign(new clsTouchlineResponse(), { Scrip, LTP }))
  })
  await settle()
}

function quoteSpread(sBid: string, sAsk: string) {
  page.receiveBestFiveResponse(Object.assign(new clsBestFiveResponse(), { BestFiveData: [{ sBid, sAsk }] }))
}

const limit = (limitprice: string, totalLot = '1') =>
  Object.assign(page, { segmenttoggle: 'LIMIT', limitprice, totalLot })
const marginLegs = () => margin.mock.lastCall![0].LegDetails
const reviewed = () => confirmation.mock.lastCall![0]

const pending = (kind: Partial<ScripRow>, fields: Partial<clsOrderEntryFormDetl>) => ({
  gwOrderNo: 'G1',
  orderTime: '2025-03-01 09:15:00',
  validity: 'DAY',
  spreadPriceDiff: '0.12',
  spreadDetails: rowsOf(kind).map((row, far) =>
    legOfRow(row, { legprice: '0.12', legbuysell: far ? 'SELL' : 'BUY' }),
  ),
  ...fields,
})

test('a buyer sells the near leg and sees the best offer; after a swap the best bid', async () => {
  await open()
  quoteSpread('3.10', '3.20')
  expect([page.legs.map((leg) => leg.legbuysell), page.legLTP]).toEqual([['SELL', 'BUY'], '3.20'])
  page.buysellchange()
  expect([page.legs.map((leg) => leg.legbuysell), page.legLTP]).toEqual([['BUY', 'SELL'], '3.10'])
})

test('the margin waits for both legs, prices the far one by the limit, and goes stale with an edit', async () => {
  await open()
  limit('-1.50')
  await quoteLegs('640.00')
  expect(margin).not.toHaveBeenCalled()
  await quoteLegs('640.00', '643.00')
  expect(marginLegs()).toMatchObject([
    { Price: 64000, Quantity: 750, BuyOrSell: 2, MktFlag: 1, OldQuantity: 0, ProductType: 'D' },
    { Price: 63850, Quantity: 750, BuyOrSell: 1 },
  ])
  expect([page.margin.fundFlag, page.margin.shortFall]).toEqual([true, '2,50,000.00'])

  await quoteLegs('650.00', '653.00')
  expect(page.margin.isStale).toBe(false)
  page.totalLot = '10'
  await page.openSpreadConfirm()
  expect(margin).toHaveBeenCalledOnce()
  expect([reviewed().margin.isStale, reviewed().margin.approximateMargin]).toEqual([true, '3,00,000.00'])
})

test('money that another device spends is no longer shown as available', async () => {
  await open()
  await quoteLegs('640.00', '643.00')
  margin.mockResolvedValue({
    data: { status: '200', result: { ApproxMargin: 1, AvailableMargin: 70 } },
  } as never)
  vi.useFakeTimers()
  g.pubsub.publish('ONLINE_TRANS_MESSAGE', { MessageType: c.VEDI_MESSAGETYPE_TRADE } as never)
  await vi.advanceTimersByTimeAsync(1000)
  vi.useRealTimers()
  expect(page.margin.availableMargin).toBe('70.00')
})

test.each([
  [
    'a modification',
    dollar,
    { spreadQty: 2, qtyOrlot: 'Lot' },
    '2',
    { Quantity: 2, OldQuantity: 2, OldPrice: 1200000 },
  ],
  [
    'a modification',
    sbin,
    { spreadQty: 2250, qtyOrlot: 'Qty' },
    '3',
    { Quantity: 2250, OldQuantity: 2250, OldPrice: 12 },
  ],
  [
    'a re-order',
    sbin,
    { spreadQty: 750, qtyOrlot: 'QTY', reorderFlag: true },
    '1',
    { OldQuantity: 0, OldPrice: 0 },
  ],
])('%s asks for its margin at the prices of the legs', async (_, kind, fields, lots, leg) => {
  await open(kind, pending(kind, fields))
  expect([page.totalLot, page.side]).toEqual([lots, 'SELL'])
  expect(margin).not.toHaveBeenCalled()
  await quoteLegs('80', '81')
  expect(marginLegs()[0]).toMatchObject({ ...leg, Price: 80 * page.legs[0]!.legDecimalLocator })
})

test.each([true, false])(
  'only a modification names the pending order and keeps its sides (%s)',
  async (modifies) => {
    await open(dollar, pending(dollar, { spreadQty: 1, qtyOrlot: 'Lot', reorderFlag: !modifies }))
    page.buysellchange()
    page.setValidity('IOC')
    await page.openSpreadConfirm()
    expect(reviewed()).toMatchObject(
      modifies
        ? { validity: 'DAY', modify: { gatewayNo: 'G1', ordertime: '2025-03-01 09:15:00' } }
        : { validity: 'IOC', modify: undefined },
    )
    expect(page.side).toBe(modifies ? 'SELL' : 'BUY')
  },
)

test.each([
  [sbin, '', '1', 'Price must be provided'],
  [sbin, '0.00', '1', 'Price cannot be Zero for Limit'],
  [sbin, '3.10', '', 'Lot must be provided'],
  [sbin, '3.10', '00', 'Lot cannot be Zero'],
  [sbin, '3.12', '1', '0.05'],
  [dollar, '0.1020', '1', '0.0025'],
])('an incomplete order is not reviewed: %#', async (kind, price, lots, objection) => {
  await open(kind)
  limit(price, lots)
  await page.openSpreadConfirm()
  expect(said).toHaveBeenCalledWith(expect.stringContaining(objection))
  expect(confirmation).not.toHaveBeenCalled()
})

test.each([
  [sbin, '-4.35', 1500, -4.35],
  [dollar, '0.1025', 2, 0.1025],
  [sbin, undefined, 1500, 0],
])(
  'two lots go out as the segment counts, with the limit in the first leg: %#',
  async (kind, price, quantity, sent) => {
    await open(kind)
    quoteSpread('3.10', '3.20')
    if (price) limit(price)
    page.totalLot = '2'
    await Promise.all([page.openSpreadConfirm(), page.openSpreadConfirm()])
    expect(confirmation).toHaveBeenCalledOnce()
    expect(multilegRequestOf(reviewed())).toMatchObject({
      type: 'SPREAD',
      leg_details: [
        { transaction_type: 'SELL', quantity, price: sent },
        { transaction_type: 'BUY', quantity, price: 0 },
      ],
    })
  },
)

test.each([
  ['3', 1500, '2', 0],
  ['5', 1500, '4', 0],
  ['3', 0, '3', 1],
])('of 3 lots, %s typed, %i are open: the ticket goes on with %s', async (typed, left, lots, closed) => {
  const close = vi.spyOn(SpreadOrderentryPage.prototype, 'closePopUp').mockImplementation(() => {})
  await open(sbin, pending(sbin, { spreadQty: 2250, qtyOrlot: 'Qty', spreadPriceDiff: '0.10' }))
  page.totalLot = typed
  confirmation.mockImplementationOnce(async (order) => {
    const { sameOrder } = (order as SpreadConfirmInput).modify!
    sameOrder.changed = { open: left, traded: 2250 - left }
    return 'Outdated'
  })
  await page.openSpreadConfirm()
  expect([page.totalLot, close.mock.calls.length, page.openSpread]).toEqual([lots, closed, false])
  close.mockRestore()
})

test('a spread of which more has traded can be changed once the client knows', async () => {
  const near = { pending_quantity: 1500, traded_quantity: 750, order_price: '0.10' }
  const data = [multilegRow('G1', { leg_no_1: legRow(near) })]
  vi.spyOn(TransactionService, 'getMultilegOrderBook').mockResolvedValue({ status: 'success', data })
  await open(sbin, pending(sbin, { spreadQty: 2250, qtyOrlot: 'Qty', spreadPriceDiff: '0.10' }))
  const notices: string[] = []
  confirmation.mockImplementation(async (order) => {
    const { sameOrder } = (order as SpreadConfirmInput).modify!
    notices.push(await sameOrder.recheck())
    return sameOrder.changed && 'Outdated'
  })
  await page.openSpreadConfirm()
  await page.openSpreadConfirm()
  expect(notices).toEqual([expect.stringContaining('now 2 Lot, not 3 Lot'), ''])
})

test.each([
  ['0.10', '0.10', '0.20', 'LIMIT 0.20'],
  ['0.10', '0.15', '0.20', 'LIMIT 0.15'],
  ['0.10', '0.10', '0.00', 'MARKET '],
  ['0.00', '', '0.20', 'LIMIT 0.20'],
])('a price of %s, typed "%s", is %s on another device: goes on as %s', async (was, typed, now, shown) => {
  await open(sbin, pending(sbin, { spreadQty: 750, qtyOrlot: 'Qty', spreadPriceDiff: was }))
  page.limitprice = typed
  confirmation.mockImplementationOnce(async (order) => {
    const row = { order_price: now } as MultilegRowLeg
    ;(order as SpreadConfirmInput).modify!.sameOrder.changed = { open: 750, traded: 0, row }
    return 'Outdated'
  })
  await page.openSpreadConfirm()
  expect(`${page.segmenttoggle} ${page.limitprice}`).toBe(shown)
})

test.each([
  ['-0.15', 'LIMIT', '-0.15'],
  ['0.00', 'MARKET', ''],
  ['undefined', 'LIMIT', ''],
])('an order with the price %s is repeated as %s "%s"', async (spreadPriceDiff, type, price) => {
  await open(sbin, pending(sbin, { spreadQty: 750, qtyOrlot: 'Qty', spreadPriceDiff, reorderFlag: true }))
  expect([page.segmenttoggle, page.limitprice]).toEqual([type, price])
})

test('a spread whose near leg has expired is not repeated', async () => {
  const told = vi.spyOn(AlertService, 'showAlert').mockResolvedValue()
  const order = pending(sbin, { spreadQty: 750, qtyOrlot: 'Qty', reorderFlag: true })
  order.spreadDetails![0]!.legexpiryDate = '25JAN2024'
  await open(sbin, order)
  page.scrip.ExpiryDate = ''
  await page.openSpreadConfirm()
  expect(told).toHaveBeenCalledWith(expect.stringContaining('expired'), expect.anything())
  expect(confirmation).not.toHaveBeenCalled()
})

test('a price tapped in the depth becomes the limit, without its commas', async () => {
  await open()
  page.priceSelected('3.20')
  expect(page.limitprice).toBe('')
  limit('')
  page.priceSelected('1,204.50')
  page.priceSelected('-')
  expect(page.limitprice).toBe('1204.50')
})

test('a conversion hands over copies of the legs', async () => {
  const go = vi.spyOn(orderTicket, 'go').mockImplementation(() => {})
  await open()
  page.openMultiLeg()
  const handed = go.mock.lastCall![0].spread as SpreadLegDetail[]
  expect(handed.map((leg) => leg.legbuysell)).toEqual(['SELL', 'BUY'])
  handed[0]!.legbuysell = 'BUY'
  expect(page.legs[0]!.legbuysell).toBe('SELL')
})

test('legs that failed to load can be requested again', async () => {
  spreadLegs.mockRejectedValueOnce(new Error('offline'))
  await open()
  await page.openSpreadConfirm()
  expect([page.legsFailed, confirmation.mock.calls]).toEqual([true, []])
  await page.getSpreadSymbol()
  expect([page.legsFailed, page.legs.length]).toEqual([false, 2])
})
