import { afterEach, beforeAll, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import type { clsOrderEntryFormDetl } from '@/core/records'
import { g } from '@/core/state'
import { reportSent } from '@/account/changes'
import { openCart } from '@/ordercart/cart/cart'
import { updateOrdercart } from '@/ordercart/cart/cart-line'
import { confirmBans } from '@/orderentry/public/bans'
import { confirmCautions } from '@/orderentry/public/cautions'
import { writeSlicingSwitch } from '@/orderentry/public/slicing-switches'
import { confirmationLines } from '@/orderentry/sending/confirmation-lines'
import { closeTickets } from '@/orderentry/ticket/testing/open-ticket'
import { browser, type InAppPage } from '@/platform/browser'
import { TransactionService } from '@/services'
import { share } from '../../sandbox/accounts/practice-clients'
import { valueOf } from '../../sandbox/exchange/contract-value'
import { marketStatus } from '../../sandbox/feed/market-status'
import { instruments } from '../../sandbox/market/instruments'
import { prices } from '../../sandbox/market/prices'
import { cause, configure, logIn } from './app'
import { bracket, nifty, part, reliance } from './order-drafts'
import { scripOf } from './sample-scrips'
import { account, control, send, ticketFor } from './ticket-on-broker'

// The way from the ticket's button to the result, against the practice broker.

const { ask, back, backTo } = vi.hoisted(() => ({ ask: vi.fn(), back: vi.fn(), backTo: vi.fn() }))
vi.mock('@/core/dialogs/question', () => ({ askToGoOn: ask }))
vi.mock('@/ui/stack', async (original) => ({ ...(await original<object>()), back, backTo }))
vi.spyOn(console, 'error').mockImplementation(() => {})
const toast = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})

const userId = 'ZOLT02'
const limit = (price: number) => ({ orderType: 'RL', orderPrice: price })
const future = (symbol: string) =>
  instruments.bySymbol(symbol).find((row) => row.sInstrumentName === 'FUTSTK')!
const onBse = () => instruments.bySymbol('RELIANCE').find((row) => row.ExchangeSegment === 'BSE_EQ')!

let known = 0
/** The orders that have reached the broker during this test. */
const newOrders = async () => (await account()).orders.slice(known)

beforeAll(async () => {
  await configure()
  await logIn(userId)
  await cause('price', { exchange: 'NSE_EQ', token: reliance().nToken, price: prices.last(reliance()) })
})
beforeEach(async () => {
  vi.clearAllMocks()
  ask.mockReset().mockResolvedValue(true)
  await cause('faults/clear')
  await cause('client', { userId, cash: 1e9 })
  known = (await account()).orders.length
})
afterEach(closeTickets)

test('double taps send once, and what is sent is what was confirmed', async () => {
  const { sending, draft } = ticketFor(reliance(), { orderQty: 5 })
  await Promise.all([sending.validateConfirmation(), sending.validateConfirmation()])
  draft.quantity = 500
  await Promise.all([sending.placeOrder(), sending.placeOrder()])
  await sending.placeOrder()
  expect(await newOrders()).toMatchObject([{ total_quantity: 5 }])
  expect(sending.confirmTxt).toBe('You have placed an order to BUY 5 share(s) of RELIANCE @ Market Price')
})

test('the ticket cannot be left while its order is on the way', async () => {
  const page = ticketFor(reliance())
  await page.sending.validateConfirmation()
  const placing = page.sending.placeOrder()
  page.sending.closeConfirmationSheet()
  page.onBack()
  await placing
  expect(back).not.toHaveBeenCalled()
  expect(page.sending.showOrderResult).toBe(true)
})

test('a refusal stays in the confirmation, although it has an order number, and can be sent again', async () => {
  await cause('client', { userId, userStatus: 'INACTIVE' })
  const page = ticketFor(reliance())
  await send(page)
  await cause('client', { userId, userStatus: 'ACTIVE' })
  expect(page.sending).toMatchObject({
    stage: 'confirming',
    errorMessage: 'Your account is not active for trading',
  })
  await page.sending.placeOrder()
  expect(page.sending).toMatchObject({ stage: 'result', errorMessage: '' })
})

test('after a lost reply the order cannot be sent again', async () => {
  await cause('fault', { call: 'orders/regular', status: 502, loseReply: true, times: 1 })
  const page = ticketFor(reliance())
  await send(page)
  expect(page.sending.outcome?.state).toBe('unknown')
  page.sending.closeConfirmation()
  await send(page)
  expect(back).toHaveBeenCalledOnce()
  expect(await newOrders()).toHaveLength(1)
})

test('a refusal is told even when another screen has replaced the ticket', async () => {
  const notice = vi.spyOn(toastservice, 'showWithButton').mockImplementation(() => {})
  await cause('client', { userId, cash: 0 })
  const { sending } = ticketFor(reliance(), { orderQty: 1000 })
  await sending.validateConfirmation()
  const send = TransactionService.placeOrder
  vi.spyOn(TransactionService, 'placeOrder').mockImplementationOnce((order) => {
    closeTickets()
    return send(order)
  })
  await sending.placeOrder()
  expect(notice).toHaveBeenCalledWith(expect.stringContaining('Insufficient funds'))
})

describe('a modification', () => {
  const newPrice = () => part(reliance(), 0.96)
  const fill = (quantity: number) => cause('fill', { userId, quantity })

  /** Places an order for 10 and opens its ticket with a new price. */
  async function modifying(validity = 'DAY') {
    const terms = { productType: 'DELIVERY', validity, day: 5, orderQty: 10 }
    await send(ticketFor(reliance(), { ...terms, ...limit(part(reliance(), 0.97)) }))
    const { orders, standing } = await account()
    const gwOrderNo = (validity === 'GTD' ? standing : orders).at(-1)!.order_id
    const record = { pageSource: c.C_V_ORDERBOOK_PAGENO, gwOrderNo, apiExchange: 'NSE_EQ' }
    return ticketFor(reliance(), { ...record, ...terms, ...limit(newPrice()) })
  }

  test.each([
    { validity: 'DAY', typed: '10', isConfirming: false, open: 6 },
    { validity: 'DAY', typed: '10', isConfirming: true, open: 6 },
    { validity: 'DAY', typed: '15', isConfirming: true, open: 11 },
    { validity: 'GTD', typed: '10', isConfirming: false, open: 6 },
  ])(
    'does not order again what was filled meanwhile: %o',
    async ({ validity, typed, isConfirming, open }) => {
      const page = await modifying(validity)
      page.size.qtyChange(typed)
      if (isConfirming) await page.sending.validateConfirmation()
      await fill(4)
      await send(page)
      expect(ask.mock.lastCall![1]).toContain('now 6 share(s), not 10 share(s)')
      expect([page.sending.stage, page.size.selLot]).toEqual(['form', String(open)])
      expect(await newOrders()).toMatchObject([{ total_quantity: 10 }])

      await send(page)
      expect(await newOrders()).toMatchObject([
        { pending_quantity: open, order_price: newPrice().toFixed(2) },
      ])
    },
  )

  test('leaves a trail alone that the gateway has not told', async () => {
    const [terms, trail] = [bracket(newPrice()), { stoploss_jump_price: 2, ltp_jump_price: 4 }]
    const { legs } = terms.stoploss_leg
    await TransactionService.placeBracketOrder({ ...terms, stoploss_leg: { legs, trail } })
    const page = ticketFor(reliance(), {
      pageSource: c.C_V_ORDERBOOK_PAGENO,
      gwOrderNo: (await newOrders())[0]!.order_id,
      apiExchange: 'NSE_EQ',
      productType: 'BRACKET',
      orderQty: 5,
      ...limit(part(reliance(), 0.965)),
      SLTrigOrderPrice: Number(legs[0]!.trigger_price),
      SLOrderPrice: Number(legs[0]!.price),
      SLJumpPrice: undefined,
      profitOrderPrice: part(reliance(), 1.05),
    })
    await send(page)
    expect(await newOrders()).toMatchObject([
      {
        order_price: part(reliance(), 0.965).toFixed(2),
        bracket_details: { stoploss_jump_price: '2.00', ltp_jump_price: '4.00' },
      },
    ])
  })

  const lapse = () =>
    vi
      .spyOn(TransactionService, 'getOrderBookfromOrderId')
      .mockResolvedValueOnce({ status: 'success', data: [] })
  test.each([
    ['has been filled', () => fill(10)],
    ['has ended with its day', lapse],
  ])('ends the ticket when the order %s', async (_, happens) => {
    const page = await modifying()
    await page.sending.validateConfirmation()
    await happens()
    await page.sending.placeOrder()
    expect(ask.mock.lastCall![1]).toContain('no longer open')
    expect(back).toHaveBeenCalledOnce()
  })

  test('is not sent while the order cannot be read', async () => {
    const page = await modifying()
    await page.sending.validateConfirmation()
    await cause('fault', { call: 'v1/orders', method: 'GET', status: 500 })
    await page.sending.placeOrder()
    expect(page.sending).toMatchObject({
      stage: 'confirming',
      errorMessage: expect.stringContaining('nothing was sent'),
    })
    expect((await newOrders())[0]!.order_price).not.toBe(newPrice().toFixed(2))
  })
})

test('a square-off has a result of its own', async () => {
  const page = ticketFor(reliance(), { pageSource: c.C_V_NETPOSITION_PAGENO, productType: 'INTRADAY' })
  await send(page)
  expect(page.sending).toMatchObject({ stage: 'result', confirmTxt: 'Square Off order has been submitted.' })
})

test("the confirmation of a cover order's stop-loss leg does not show the leg's old price", () => {
  const record = {
    pageSource: c.C_V_ORDERBOOK_PAGENO,
    productType: 'COVER',
    legIndicator: 2,
    orderType: 'SL',
  }
  const { draft } = ticketFor(reliance(), {
    ...record,
    orderPrice: 90,
    SLOrderPrice: 95,
    SLTrigOrderPrice: 96,
  })
  expect(
    confirmationLines(draft, 0)
      .slice(3)
      .map(({ value }) => value),
  ).toEqual(['95.00', '96.00'])
})

test('a switch to the SIP tab during the checks confirms no order', async () => {
  const page = ticketFor(reliance())
  const checking = page.sending.validateConfirmation()
  page.products.prodTypeSegmentChanges('SIP')
  await checking
  expect([page.draft.product, page.sending.stage]).toEqual(['SIP', 'form'])
})

test.each([
  ['BE', true],
  ['EQ', false],
])('a share of series %s has the trade-to-trade note: %s', (Series, hasNote) => {
  const page = ticketFor(reliance())
  page.draft.scrip.Series = Series
  expect(/Trade to trade/i.test(page.sending.notices.T2TScripErrorMsg)).toBe(hasNote)
})

test('an informative price band asks, a restrictive one only tells', async () => {
  ask.mockResolvedValueOnce(false)
  const shares = ticketFor(reliance(), limit(part(reliance(), 1.07)))
  await send(shares)
  await send(ticketFor(nifty(), limit(part(nifty(), 1.05))))
  expect(ask.mock.calls.map((call) => call[2])).toEqual([['Confirm', 'Back'], ['Ok']])
  expect(await newOrders()).toEqual([])
  await send(shares)
  expect(await newOrders()).toHaveLength(1)
})

describe('slices', () => {
  const freeze = () => nifty().nMaxSingleTransactionQty
  beforeAll(() => writeSlicingSwitch(c.C_V_NSE_DERIVATIVES, true))
  afterEach(() => void (g.User.maxOrderSlices = 20))

  test('the result reads the whole quantity', async () => {
    const page = ticketFor(nifty(), { orderQty: 2.5 * freeze() })
    await send(page)
    expect((await newOrders()).map((one) => one.total_quantity)).toEqual([freeze(), freeze(), freeze() / 2])
    expect(page.sending.confirmTxt).toContain(`(${2.5 * freeze()})`)
  })

  test('at the cap the order and the box are cut down, once the user agrees', async () => {
    g.User.maxOrderSlices = 2
    const page = ticketFor(nifty(), { orderQty: 3 * freeze() })
    page.size.selectFavoriteType('Quantity')
    ask.mockResolvedValueOnce(undefined)
    await send(page)
    expect([page.sending.stage, page.draft.quantity]).toEqual(['form', 3 * freeze()])
    await send(page)
    expect(page.size.selLot).toBe(String(2 * freeze()))
    expect(page.sending.orderSlicingInfo.join('')).toMatch(/^Total 2 orders .* Disclaimer: Maximum 2 orders/)
    expect(await newOrders()).toHaveLength(2)
  })
})

test('a surveillance notice is asked at every attempt, recorded, and dropped with its scrip', async () => {
  await cause('restrict', { symbol: 'TCS', surveillance: 'ASM STAGE II' })
  const page = ticketFor(share('TCS'))
  ask.mockResolvedValueOnce(false)
  await send(page)
  expect(ask.mock.lastCall![1]).toContain('TCS (EQ) on NSE is under additional surveillance, grade 2')
  expect(await newOrders()).toEqual([])
  await page.sending.validateConfirmation()
  const answers = async () =>
    (await control<{ cautions: { type: number }[] }>('log')).cautions.map((one) => one.type)
  await expect.poll(answers).toEqual([0, 1])

  page.sending.closeConfirmationSheet()
  page.setScrip(scripOf(onBse()))
  await vi.waitFor(() => expect(page.sending.notices.caution).toBeUndefined())
  await send(page)
  expect(ask).toHaveBeenCalledTimes(2)
})

test('"No" to a banned contract closes the ticket, also when the button is tapped before the question', async () => {
  ask.mockResolvedValue(false)
  await cause('fault', { call: 'getBannedScripStatus', delay: 200 })
  await send(ticketFor(future('SAIL')))
  expect(back).toHaveBeenCalledOnce()
  expect(await newOrders()).toEqual([])
})

test("a cart's cautions and bans are asked in one dialog each, and a failed check stops it", async () => {
  const watched = Object.assign(scripOf(reliance()), { sSurvMeasureDescription: 'GSM STAGE I' })
  const scrips = [watched, scripOf(share('INFY')), scripOf(future('SAIL')), scripOf(nifty())]
  expect([await confirmCautions(scrips), await confirmBans(scrips)]).toEqual([true, true])
  expect(ask.mock.calls.map((call) => call[1])).toEqual([
    'NSE RELIANCE EQ<br/>Security is under GSM STAGE I<br/><br/>, would you like to continue?',
    `SAIL ${future('SAIL').nExpiryDate1}<br/><br/>Above Security is in banned list, do you want to place order?`,
  ])
  await cause('fault', { call: 'getBannedScripStatus', status: 500 })
  expect(await confirmBans(scrips)).toBe(false)
})

describe('the after-market mark', () => {
  const setMarket = (what: 'halt' | 'resume') => cause(what, { exchange: 'NSE_EQ' })
  const known = (page: ReturnType<typeof ticketFor>) => page.sending.notices.settled()
  afterEach(() => setMarket('resume'))

  test.each([
    ['halt', 'resume', false],
    ['resume', 'halt', true],
  ] as const)('%s, open the ticket, %s, confirm: marked %s', async (before, after, isMarked) => {
    await setMarket(before)
    const page = ticketFor(reliance())
    await known(page)
    await setMarket(after)
    await page.sending.validateConfirmation()
    await vi.waitFor(() => expect(page.sending.order!.isAmo).toBe(isMarked))
    await page.sending.placeOrder()
    expect(await newOrders()).toMatchObject([{ is_amo_order: isMarked }])
  })

  test('follows its market while the ticket is open', async () => {
    const page = ticketFor(reliance())
    page.lifespan.enter()
    await known(page)
    for (const [event, isMarked] of [
      ['halt', true],
      ['resume', false],
    ] as const) {
      await setMarket(event)
      g.pubsub.publish('MKTSTATUSRES', { ResponseString: marketStatus(), ResponseFlag: '1' })
      await vi.waitFor(() => expect(page.draft.isAmo).toBe(isMarked))
    }
  })

  test('of a market that opens behind the confirmation is dropped, and the client confirms again', async () => {
    await setMarket('halt')
    const page = ticketFor(reliance())
    await page.sending.validateConfirmation()
    await vi.waitFor(() => expect(page.sending.order!.isAmo).toBe(true))
    await setMarket('resume')
    await page.sending.placeOrder()
    expect(page.sending).toMatchObject({ stage: 'confirming', order: { isAmo: false } })
    expect(page.sending.errorMessage).toContain('has opened')
    expect(await newOrders()).toEqual([])
    await page.sending.placeOrder()
    expect(await newOrders()).toMatchObject([{ is_amo_order: false }])
  })

  test('stays as the client has set it, and when the market cannot be asked', async () => {
    const own = ticketFor(reliance())
    await known(own)
    own.setAmo(true)
    await send(own)
    const unasked = ticketFor(reliance())
    await known(unasked)
    await cause('fault', { call: 'marketStatus', status: 500 })
    await send(unasked)
    expect((await newOrders()).map((order) => order.is_amo_order)).toEqual([true, false])
  })
})

test('a good-till-date order confirmed after midnight ends on the chosen day', async () => {
  onTestFinished(() => void vi.useRealTimers())
  const page = ticketFor(reliance(), {
    validity: 'GTD',
    day: 3,
    productType: 'DELIVERY',
    ...limit(part(reliance(), 0.97)),
  })
  const lastDay = page.validity.GTDDate
  await page.sending.validateConfirmation()
  vi.useFakeTimers({ now: Date.now() + 86_400_000, toFake: ['Date'] })
  await page.sending.placeOrder()
  expect([page.sending.stage, page.validity.GTDDate, page.draft.days]).toEqual(['form', lastDay, 2])
  expect(await newOrders()).toEqual([])
})

test('an MTF purchase is pledged before its confirmation, and a sale is not', async () => {
  const closesAtOnce = { onExit: (listener: () => void) => listener() } as InAppPage
  const open = vi.spyOn(browser, 'openInApp').mockResolvedValue(closesAtOnce)
  for (const buySell of [c.C_V_ORDER_SELL, c.C_V_ORDER_BUY]) {
    const { sending } = ticketFor(reliance(), { productType: 'MTF', orderQty: 10, buySell })
    await sending.validateConfirmation()
    expect(sending.stage).toBe('confirming')
  }
  expect(open).toHaveBeenCalledOnce()
  expect(atob(open.mock.lastCall![0].split('enct=')[1]!)).toMatch(/&strMTF_QTY=10&strMTF_ScripName=RELIANCE$/)
})

describe('margin', () => {
  test('is stale after an edit, fetched for another product, and a failure is no figure', async () => {
    const page = ticketFor(reliance(), { orderQty: 10, ...limit(part(reliance(), 0.99)) })
    const { margin } = page.sending
    const required = () => margin.figures?.required
    await expect.poll(required).toBeCloseTo(10 * Number(page.draft.price))
    page.size.qtyChange('20')
    expect(margin.isStale).toBe(true)
    page.products.prodTypeSegmentChanges('MARGIN')
    await vi.waitFor(() => expect([margin.state, margin.isStale]).toEqual(['ready', false]))

    await cause('fault', { call: 'getOrderMarginInfo', status: 500 })
    await margin.refreshMargin()
    expect([margin.state, margin.approximateMargin]).toEqual(['failed', ''])
  })

  test('a slow reply does not replace a newer one', async () => {
    const page = ticketFor(reliance(), limit(part(reliance(), 0.99)))
    const { margin } = page.sending
    await expect.poll(() => margin.state).toBe('ready')
    await cause('fault', { call: 'getOrderMarginInfo', delay: 200, times: 1 })
    const slow = margin.refreshMargin()
    page.size.qtyChange('3')
    await Promise.all([slow, margin.refreshMargin()])
    expect(margin.figures?.required).toBeCloseTo(3 * Number(page.draft.price))
  })

  test.each(['GOLD', 'GOLDGUINEA', 'KAPAS', 'USDINR'])(
    'the charges of %s are on its order value',
    async (symbol) => {
      const row = instruments
        .bySymbol(symbol)
        .find((one) => /^FUTC/.test(one.sInstrumentName) && !one.nSpread)!
      const price = part(row, 0.99)
      const { sending } = ticketFor(row, limit(price))
      await sending.validateConfirmation()
      await sending.margin.showBrokerage()
      const value = valueOf(row, sending.order!.quantity, price)
      expect(sending.orderValue).toBeCloseTo(value, 1)
      expect(Number(sending.margin.displayBrokerageData.orderValue)).toBeCloseTo(value, 1)
    },
  )
})

describe('a cart line', () => {
  const lineOf = (row = reliance()) => ({ scripDetail: Object.assign(scripOf(row), { Quantity: 1 }) })
  const inCart = (at: number): Partial<clsOrderEntryFormDetl> => {
    const line = openCart().orders[at]!
    return {
      pageSource: c.C_V_ORDERCART_PAGENO,
      productType: 'DELIVERY',
      orderQty: 7,
      updateCart: (order, prices) => updateOrdercart(line, order, prices),
    }
  }
  const lines = () => g.User.ordercartItem.orders!.map((line) => line.scripDetail)

  test("is written back with all of its price's decimals, and nothing is sent", async () => {
    const dollar = instruments.bySymbol('USDINR').find((row) => row.sInstrumentName === 'FUTCUR')!
    g.User.ordercartItem = { orders: [lineOf(), lineOf(dollar)] }
    await send(ticketFor(dollar, { ...inCart(1), productType: 'INTRADAY', ...limit(83.1275) }))
    expect(lines()).toMatchObject([{ Quantity: 1 }, { Quantity: 7, Price: '83.1275', OrderType: 'RL' }])
    expect(backTo).toHaveBeenCalledWith('add-scrip-ordercart')
    expect(await newOrders()).toEqual([])
  })

  test('replaces only the opened one of two for the same scrip', async () => {
    g.User.ordercartItem = { orders: [lineOf(), lineOf()] }
    await send(ticketFor(reliance(), inCart(1)))
    expect(lines()).toMatchObject([{ Quantity: 1 }, { Quantity: 7 }])
  })

  test('does not take holdings that failed to load for none', async () => {
    g.User.ordercartItem = { orders: [lineOf()] }
    vi.spyOn(TransactionService, 'getHoldingsDataForWatchList').mockRejectedValue(new Error('offline'))
    onTestFinished(() => vi.mocked(TransactionService.getHoldingsDataForWatchList).mockRestore())
    reportSent()
    await send(ticketFor(reliance(), { ...inCart(0), buySell: c.C_V_ORDER_SELL }))
    expect(toast).toHaveBeenLastCalledWith('Your holdings could not be loaded, please try again.')
  })

  test('cannot sell more than is held, nor move to a listing that is in the cart', async () => {
    g.User.ordercartItem = { orders: [lineOf(), lineOf(onBse())] }
    await send(ticketFor(reliance(), { ...inCart(0), buySell: c.C_V_ORDER_SELL }))
    const moved = ticketFor(reliance(), inCart(0))
    moved.setScrip(scripOf(onBse()))
    await send(moved)
    expect(toast.mock.calls.flat()).toEqual([
      'Entered quantity is greater than holdings quantity for scrip(s): RELIANCE',
      expect.stringContaining('already exist in ordercart'),
    ])
    expect(lines()).toMatchObject([{ Quantity: 1 }, { Quantity: 1 }])
  })
})
