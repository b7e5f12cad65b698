import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { clsConstants as c, type PriceTab } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { clsScripDetail, clsScripKey } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { validitiesOf } from '@/exchange/offered-orders'
import * as prices from '@/exchange/orders/prices'
import { clsTradingMethod } from '@/market'
import { ordersScreen } from '@/orderbook/orderbook.routes'
import { writeFavouriteUnit } from '@/orderentry/public/favourite-unit'
import { confirmPriceBand } from '@/orderentry/public/price-band-question'
import { writeSlicingSwitch } from '@/orderentry/public/slicing-switches'
import { TransactionService, type NetPositionRow } from '@/services'
import { tell } from '@/ui/overlays'
import { back } from '@/ui/stack'
import { squareOffOrders, squareOffTicket } from '../positions.routes'
import { legsOf } from '../rows/legs'
import { buildPositions } from '../rows/position'
import { scripOf } from '../rows/scrip-of'
import { onTwoExchanges, position, publishQuote, row, signIn } from '../testing/positions'
import { IntropOrderentryPage } from './introp-orderentry.page'
import type { SquareOffScreen } from './square-off-screen'
import { SquareoffOrdersPage } from './squareoff-orders.page'

vi.mock('@/core/dialogs')
vi.mock('@/orderentry/public/price-band-question')
vi.mock('../rows/scrip-of')
vi.mock('@/ui/overlays/dialogs')
vi.mock('@/ui/stack', async (original) => ({ ...(await original<object>()), back: vi.fn() }))
vi.spyOn(console, 'error').mockImplementation(() => {})

const bulk = vi.spyOn(TransactionService, 'bulkOrderEntry')
const reads = vi.spyOn(TransactionService, 'getNetPositionAll')
const toast = vi.mocked(toastservice.showAtBottom)
const toastWithButton = vi.mocked(toastservice.showWithButton)
const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)
const accepted = { status: 'success', data: { orderId: '1' } }
const refused = { status: 'error', message: 'Over the freeze quantity' }
const reply = (...data: object[]) => ({ status: 'success', data }) as never

const future = (quantity: number, changes: Partial<NetPositionRow> = {}) =>
  row('future', quantity, 100, {
    exchange: 'NSE_FO',
    instrument: 'FUTIDX',
    market_lot: 75,
    max_single_transaction_qty: 1800,
    ...changes,
  })
const dollar = (lots: number) => row('dollar', lots, 83, { exchange: 'BSE_CUR', instrument: 'FUTCUR' })
const gold = (lots: number) => row('gold', lots, 62_000, { exchange: 'MCX_FO', instrument: 'FUTCOM' })

const contracts: Record<string, Partial<clsScripDetail>> = {
  future: { ExchangeName: 'NSE', InstrumentName: 'FUTIDX', MarketLot: 75 },
  dollar: { InstrumentName: 'FUTCUR', MarketLot: 1000 },
  gold: { InstrumentName: 'FUTCOM', MarketLot: 100 },
}

function gatewayHas({ ordinary, interop = [] }: { ordinary: NetPositionRow[]; interop?: NetPositionRow[] }) {
  reads.mockImplementation(async (view) => ({ status: 'success', data: view ? interop : ordinary }))
}

const pages: SquareOffScreen[] = []
function open<Page extends SquareoffOrdersPage | IntropOrderentryPage>(
  cls: new () => Page,
  rows: NetPositionRow[],
  legs = rows.map(position),
) {
  gatewayHas({ ordinary: rows })
  for (const handover of [squareOffOrders, squareOffTicket]) handover.put(legs)
  const page = make(cls)
  page.onCreate()
  page.lifespan.enter()
  pages.push(page)
  return page
}

async function send(page: SquareOffScreen) {
  await page.confirm()
  await page.squareOffAllOrders()
  return bulk.mock.lastCall?.[0] ?? []
}

beforeEach(async () => {
  vi.clearAllMocks()
  signIn()
  vi.spyOn(g.ExchManager, 'populateValidity').mockImplementation((_, segment) => validitiesOf(segment))
  g.User.ClientFacilityTemplate.Add('ORDERSLICING', '1')
  await writeSlicingSwitch(c.C_V_NSE_DERIVATIVES, true)
  await LocalStorageService.setObject(c.LOCAL_STORAGE_PREFERRED_ORDER_SELECTION, {})
  vi.useFakeTimers()
  bulk.mockImplementation(async (orders) => reply(...orders.map(() => accepted)))
  vi.mocked(scripOf).mockImplementation(async ({ exchange, token }) => {
    const scripDet = new clsScripKey(clsTradingMethod.getMktSegFromApiExchangeName(exchange), token)
    return Object.assign(
      new clsScripDetail(),
      { scripDet, InstrumentName: 'EQUITIES', PriceTick: 5 },
      contracts[token],
    )
  })
})

afterEach(async () => {
  for (const page of pages.splice(0)) page.lifespan.finish()
  await vi.runOnlyPendingTimersAsync()
  vi.useRealTimers()
})

describe('the bulk screen', () => {
  function allOf(...rows: NetPositionRow[]) {
    const page = open(SquareoffOrdersPage, rows)
    page.selectAllOrders(true)
    return page
  }

  test('ticks a single position by itself, and none of several', async () => {
    expect(open(SquareoffOrdersPage, [gold(1)]).selectAll).toBe(true)
    const page = open(SquareoffOrdersPage, [gold(1), dollar(1)])
    expect(await send(page)).toEqual([])
    expect(toast).toHaveBeenCalledWith('You need to select orders for square off')
    page.checkUncheckOrder(page.netPositionData[1]!)
    expect([page.selectAll, page.isIndeterminate]).toEqual([false, true])
  })

  test('sends the opposite side at the market, with quantities as held', async () => {
    const page = allOf(
      row('bse', 50, 100, { exchange: 'BSE_EQ' }),
      dollar(-5),
      future(-75, { product_type: 'DELIVERY' }),
    )
    expect(page.live.valuationOf(page.netPositionData[0]!.position)).toBeUndefined()
    publishQuote('bse', '0.00', 'BSE_EQ', '99.50')
    await pass(100)
    const [share, ...others] = await send(page)
    expect(share).toEqual({
      scrip_info: {
        exchange: 'BSE_EQ',
        scrip_token: 'bse',
        symbol: 'bse',
        series: 'EQ',
        expiry_date: '',
        strike_price: '',
        option_type: '',
      },
      transaction_type: 'SELL',
      product_type: 'INTRADAY',
      order_type: 'RL-MKT',
      quantity: 50,
      price: '99.50',
      trigger_price: 0,
      disclosed_quantity: 0,
      validity: 'DAY',
      is_amo: false,
      order_identifier: '',
      order_source: c.C_V_ORDER_IDENTIFICATION_FROM_NETPOSITION,
    })
    expect(others).toMatchObject([
      { transaction_type: 'BUY', quantity: 5 },
      { transaction_type: 'BUY', quantity: 75, product_type: 'DELIVERY' },
    ])
  })

  test.each([
    [
      future(-4000),
      [1800, 1800, 400],
      ['2 order(s) with 1800 quantity', '1 order with 400 quantity will be placed.'],
    ],
    [
      future(3600, { product_type: 'CARRYFORWARD' }),
      [1800, 1800],
      ['2 order(s) with 1800 quantity will be placed.'],
    ],
    [future(1800), [1800], []],
    [future(4000, { max_single_transaction_qty: undefined }), [4000], []],
    [future(4000, { exchange: 'BSE_FO' }), [4000], []],
    [future(4000, { product_type: 'MARGIN' }), [4000], []],
    [row('nse', 40_000), [40_000], []],
  ])('slicing, case %#', async (held, quantities, lines) => {
    const page = allOf(held)
    expect((await send(page)).map(({ quantity }) => quantity)).toEqual(quantities)
    expect(page.plan[0]!.orderSlicingInfo).toEqual(lines)
  })

  test('sends nothing before the plan is ready, and no slice of a row that was unticked', async () => {
    const page = allOf(future(4000), gold(2))
    await page.confirm()
    page.closeSquareOffOrderPopup()
    page.checkUncheckOrder(page.netPositionData[0]!)
    await Promise.all([page.confirm(), page.squareOffAllOrders()])
    expect(bulk).not.toHaveBeenCalled()
    await Promise.all([page.squareOffAllOrders(), page.squareOffAllOrders()])
    await send(page)
    expect(bulk.mock.calls).toMatchObject([[[{ quantity: 2 }]]])
  })

  test.each([
    ['accepted', reply(accepted, accepted), 1],
    ['partial', reply(refused, accepted), 0],
    ['refused', reply(refused, refused), 0],
    ['unknown', reply(accepted), 0],
  ])('a reply that is %s is shown so, and only success closes by itself', async (state, answer, backs) => {
    bulk.mockResolvedValue(answer)
    g.User.totalBuyingPower = 1
    const page = allOf(future(75), gold(2))
    await send(page)
    expect([page.stage, page.outcome?.state]).toEqual(['result', state])
    expect(g.User.totalBuyingPower).toBe(state === 'refused' ? 1 : undefined)
    await pass(5000)
    expect(back).toHaveBeenCalledTimes(backs)
    page.closeSquareOffOrderPopup()
    await send(page)
    expect([bulk.mock.calls.length, vi.mocked(back).mock.calls.length]).toEqual([1, 1])
  })

  test('a refusal without a reason is a toast, and leaves the screen', async () => {
    bulk.mockResolvedValue({ status: 'error' })
    await send(allOf(gold(2)))
    expect(toast).toHaveBeenCalledWith('Failed to submit Square-off orders request')
    expect(back).toHaveBeenCalledOnce()
  })

  test('the back key waits for the reply, and a screen that is gone still tells it', async () => {
    bulk.mockImplementation(
      () => new Promise((resolve) => setTimeout(resolve, 3000, reply(refused, accepted))),
    )
    const page = allOf(future(75), gold(2))
    await page.confirm()
    void page.squareOffAllOrders()
    await pass(100)
    page.closeSquareOffOrderPopup()
    expect([page.onBack(), page.showSquareOrdersPopup]).toEqual([true, true])
    page.lifespan.finish()
    await pass(9000)
    expect(toastWithButton).toHaveBeenCalledWith(expect.stringContaining('refused'))
    expect(back).not.toHaveBeenCalled()
  })

  test('"View Order Status" stops the timer', async () => {
    const root = vi.spyOn(ordersScreen, 'root').mockImplementation(() => {})
    const page = allOf(gold(2))
    await send(page)
    page.gotoTransaction()
    await pass(5000)
    expect(root).toHaveBeenCalledWith({ mode: 'all', type: 'squareOffAll' })
    expect(back).not.toHaveBeenCalled()
  })
})

describe('the positions are read again before sending', () => {
  test.each([
    ['is as it was', [gold(-5)], 1],
    ['has grown', [gold(-7)], 1],
    ['has shrunk', [gold(-4)], 0],
    ['is flat', [gold(0)], 0],
    ['has turned', [gold(5)], 0],
    ['was converted', [{ ...gold(-5), product_type: 'CARRYFORWARD' }], 0],
    ['is open only in the other list', [{ ...gold(-5), daily_or_expiry: 'EXPIRY' as const }], 0],
  ])('a position that %s', async (_, now, sendings) => {
    const page = open(IntropOrderentryPage, [dollar(1), gold(-5)])
    await page.confirm()
    gatewayHas({ ordinary: [dollar(1), ...now] })
    await page.squareOffAllOrders()
    expect(reads.mock.calls).toEqual([[0, 'true']])
    expect(bulk.mock.calls).toMatchObject(Array(sendings).fill([[{ quantity: 1 }, { quantity: 5 }]]))
    if (sendings) return
    expect(tell).toHaveBeenCalledWith(expect.stringMatching(/in gold.*MCX has changed/), 'Square Off')
    expect([page.stage, vi.mocked(back).mock.calls.length]).toEqual(['done', 1])
  })

  test.each([
    [[120, -20], [120, -20], 1],
    [[120, -20], [120, -120], 0],
    [[50, 30], [50, 0], 1],
    [[50, 30], [50, -20], 0],
    [[50, 30], [0, 80], 0],
  ] as const)(
    'the NSE leg of %j on two exchanges, now %j',
    async ([nse, bse], [nseNow, bseNow], sendings) => {
      const { ordinary, interop } = onTwoExchanges(nse, bse)
      const legs = legsOf(buildPositions(interop, 1).daily[0]!, ordinary.map(position))
      const page = open(IntropOrderentryPage, ordinary, legs)
      for (const order of page.netPositionData.slice(1)) page.checkUncheckOrder(order)
      gatewayHas(onTwoExchanges(nseNow, bseNow))
      await send(page)
      expect(bulk).toHaveBeenCalledTimes(sendings)
    },
  )

  test('a failed read sends nothing, and the user can try again', async () => {
    const page = open(SquareoffOrdersPage, [gold(2)])
    reads.mockRejectedValueOnce(new Error('No connection'))
    expect(await send(page)).toEqual([])
    expect(tell).toHaveBeenCalledWith(expect.stringContaining('nothing was squared off'), 'Square Off')
    expect(await send(page)).toMatchObject([{ quantity: 2 }])
  })

  test('a screen that has gone during the read sends nothing', async () => {
    const page = open(SquareoffOrdersPage, [gold(2)])
    await page.confirm()
    const sending = page.squareOffAllOrders()
    page.lifespan.finish()
    await sending
    expect(bulk).not.toHaveBeenCalled()
    expect(toastWithButton).toHaveBeenCalledWith('The Square-off was not sent.')
  })
})

describe('the ticket', () => {
  const {
    C_S_ORDER_MARKET_TEXT: market,
    C_S_ORDER_LIMIT_TEXT: limit,
    C_S_ORDER_SLLIMIT_TEXT: stopLimit,
    C_S_ORDER_SLMARKET_TEXT: stopMarket,
  } = c

  async function editing(held: NetPositionRow) {
    const page = open(IntropOrderentryPage, [held])
    const order = page.netPositionData[0]!
    await page.accordiontoggle(order)
    return { page, order, edit: page.edit! }
  }

  function price({ edit }: IntropOrderentryPage, tab: PriceTab, selPrice = '', selTriggerPrice = '') {
    edit!.segmentChanged(tab)
    Object.assign(edit!, { selPrice, selTriggerPrice })
  }

  test("starts with every leg ticked and its segment's first validity, and has no timer", async () => {
    const page = open(IntropOrderentryPage, [row('nse', 50), row('bse', 30, 100, { exchange: 'BSE_EQ' })])
    expect(await send(page)).toMatchObject([
      { quantity: 50, validity: 'DAY' },
      { quantity: 30, validity: 'EOSESS' },
    ])
    await pass(10_000)
    expect(page.stage).toBe('result')
  })

  test('slices the edited quantity, and sends nothing while a panel is open', async () => {
    const { page, edit } = await editing(future(4500))
    edit.qtyChange('07')
    expect(await send(page)).toEqual([])
    await page.modifyOrderData()
    expect(await send(page)).toMatchObject([{ quantity: 525 }])
  })

  test('a change of unit keeps the edited quantity', async () => {
    const { page, order, edit } = await editing(dollar(5))
    edit.qtyChange('2')
    edit.selectFavoriteType('Quantity')
    expect(edit.selLot).toBe('2000')
    await page.modifyOrderData()
    expect(order.modifiedNetQuantity).toBe(2)
  })

  test.each([
    ['Quantity', '150'],
    ['Amount', '2'],
  ] as const)('with the favourite unit %s the box reads %s', async (unit, box) => {
    await writeFavouriteUnit('NSE', 'FUTIDX', unit, true)
    expect((await editing(future(150))).edit.selLot).toBe(box)
  })

  test.each([
    [future(150), '225', '150', 'Quantity/Lot should not be greater than original Quantity/Lot'],
    [future(150), '80', '150', 'Quantity should be multiple of lot size 75'],
    [future(150), '10', '75', 'Minimum Quantity/Lot required 75'],
    [future(150), '', '75', 'Minimum Quantity/Lot required 75'],
    [dollar(5), '1500', '5000', 'Quantity should be multiple of lot size 1000'],
    [dollar(5), '5500', '5000', 'Quantity/Lot should not be greater than original Quantity/Lot'],
  ])('leaving the box writes the correction into it, case %#', async (held, typed, box, message) => {
    const { edit } = await editing(held)
    edit.selectFavoriteType('Quantity')
    edit.qtyChange(typed)
    edit.qtyOnLostFocus()
    expect([edit.selLot, toast.mock.lastCall?.[0]]).toEqual([box, message])
  })

  test.each([
    [future(150), '0', market, '', '', 'Minimum Quantity/Lot required'],
    [future(150), '225', market, '', '', 'should not be greater'],
    [future(150), '225', stopMarket, '', '', 'should not be greater'],
    [dollar(5), '1500', market, '', '', 'multiple of lot size'],
    [future(150), '75', limit, '0.00', '', 'Price is Required'],
    [gold(2), '100', limit, '0', '', 'Price is Required'],
    [gold(2), '100', stopLimit, '0', '105', 'SL Limit Price must be provided'],
    [future(150), '75', stopMarket, '', '', 'Trigger Price must be provided'],
    [future(150), '75', limit, '101.04', '', 'Price should be a multiple of 0.05'],
    [future(150), '75', stopMarket, '', '101.04', 'Trigger price should be a multiple of 0.05'],
    [future(-150), '75', stopLimit, '100', '105', 'cannot be above'],
    [future(150), '75', stopLimit, '105', '100', 'cannot be below'],
  ])(
    'a rejected edit leaves the order as it was, case %#',
    async (held, box, tab, typed, trigger, message) => {
      const { page, order, edit } = await editing(held)
      const before = { ...order }
      edit.selectFavoriteType('Quantity')
      edit.qtyChange(box)
      price(page, tab as PriceTab, typed, trigger)
      await page.modifyOrderData()
      expect([...toast.mock.calls, ...toastWithButton.mock.calls]).toEqual([
        [expect.stringContaining(message)],
      ])
      expect([order, page.edit]).toEqual([before, edit])
    },
  )

  test('after a refusal the order can be edited, and a market order keeps no trigger', async () => {
    const { page, order, edit } = await editing(row('nse', 10))
    expect(edit.arrValidity).toEqual(['DAY', 'IOC'])
    price(page, stopMarket, '', '95')
    await page.modifyOrderData()
    bulk.mockResolvedValueOnce(reply(refused))
    expect(await send(page)).toMatchObject([{ order_type: 'SL-MKT', price: '', trigger_price: 95 }])
    page.closeSquareOffOrderPopup()

    await page.accordiontoggle(order)
    expect(page.edit!.selTriggerPrice).toBe('95.00')
    page.edit!.segmentChanged(market)
    await page.modifyOrderData()
    expect(await send(page)).toMatchObject([{ order_type: 'RL-MKT', trigger_price: 0 }])
  })

  test.each([
    [true, '120.00'],
    [false, ''],
  ])('a price outside the band is applied only when confirmed: %s', async (answer, applied) => {
    vi.spyOn(prices, 'checkPriceBand').mockReturnValueOnce({
      valid: false,
      isRestrictive: false,
      errorMsg: '',
    })
    vi.mocked(confirmPriceBand).mockResolvedValue(answer)
    const { page, order } = await editing(row('nse', 10))
    price(page, limit, '120')
    await Promise.all([page.modifyOrderData(), page.modifyOrderData(), pass(1000)])
    expect(confirmPriceBand).toHaveBeenCalledOnce()
    expect([order.price, !page.edit]).toEqual([applied, answer])
  })

  test('confirming the band does not apply a quantity that the user did not type', async () => {
    vi.spyOn(prices, 'checkPriceBand').mockReturnValueOnce({
      valid: false,
      isRestrictive: false,
      errorMsg: '',
    })
    const { page, order, edit } = await editing(row('nse', 10))
    vi.mocked(confirmPriceBand).mockImplementation(async () => {
      edit.qtyOnLostFocus()
      return true
    })
    edit.qtyChange('11')
    price(page, limit, '120')
    await Promise.all([page.modifyOrderData(), pass(1000)])
    expect(confirmPriceBand).toHaveBeenCalledOnce()
    expect([order.price, edit.selLot]).toEqual(['', '11'])
  })

  test('without its scrip an order cannot be edited, and the next tap looks it up again', async () => {
    vi.mocked(scripOf).mockResolvedValueOnce(undefined)
    const { page, order, edit } = await editing(gold(1))
    expect(edit).toBeUndefined()
    await page.accordiontoggle(order)
    expect(page.edit?.selLot).toBe('1')
  })
})
