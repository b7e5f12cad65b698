import { afterEach, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { g } from '@/core/state'
import { confirmBans } from '@/orderentry/public/bans'
import { confirmCautions } from '@/orderentry/public/cautions'
import { writeSlicingSwitch } from '@/orderentry/public/slicing-switches'
import { closeTickets } from '@/orderentry/ticket/testing/open-ticket'
import { browser, type InAppPage } from '@/platform/browser'
import { share } from '../../sandbox/accounts/practice-clients'
import { valueOf } from '../../sandbox/exchange/contract-value'
import { instruments } from '../../sandbox/market/instruments'
import { cause, configure, logIn } from './app'
import { nifty, part, reliance } from './order-drafts'
import { scripOf } from './sample-scrips'
import { account, control, send, ticketFor } from './ticket-on-broker'

// The way from the ticket's button to the result, against the practice broker.

const { ask, back, backTo } = vi.hoisted(() => ({ ask: vi.fn(), back: vi.fn(), backTo: vi.fn() }))
vi.mock('@/orderentry/public/question', () => ({ askToGoOn: ask }))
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

test('of 10 ordered and 4 filled, 6 stay open when only the price is modified', async () => {
  await send(ticketFor(reliance(), { orderQty: 10, ...limit(part(reliance(), 0.97)) }))
  await cause('fill', { userId, quantity: 4 })
  const [{ order_id: gwOrderNo } = { order_id: '' }] = await newOrders()
  const record = {
    pageSource: c.C_V_ORDERBOOK_PAGENO,
    gwOrderNo,
    apiExchange: 'NSE_EQ',
    orderQty: 6,
    tradedQty: 4,
  }
  const price = part(reliance(), 0.96)
  await send(ticketFor(reliance(), { ...record, productType: 'DELIVERY', validity: 'DAY', ...limit(price) }))
  expect(await newOrders()).toMatchObject([{ pending_quantity: 6, order_price: price.toFixed(2) }])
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

test('"No" to a banned contract closes the ticket', async () => {
  ask.mockResolvedValue(false)
  ticketFor(future('SAIL'))
  await vi.waitFor(() => expect(back).toHaveBeenCalledOnce())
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

test('a halted market makes the order an after-market one', async () => {
  await cause('halt', { exchange: 'NSE_EQ' })
  await send(ticketFor(reliance()))
  const orders = await newOrders()
  await cause('resume', { exchange: 'NSE_EQ' })
  expect(orders).toMatchObject([{ is_amo_order: true }])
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
  const inCart = { pageSource: c.C_V_ORDERCART_PAGENO, productType: 'DELIVERY', orderQty: 7 }
  const lines = () => g.User.ordercartItem.orders!.map((line) => line.scripDetail)

  test("is written back with all of its price's decimals, and nothing is sent", async () => {
    const dollar = instruments.bySymbol('USDINR').find((row) => row.sInstrumentName === 'FUTCUR')!
    g.User.ordercartItem = { orders: [lineOf(), lineOf(dollar)] }
    await send(ticketFor(dollar, { ...inCart, productType: 'INTRADAY', ...limit(83.1275) }))
    expect(lines()).toMatchObject([{ Quantity: 1 }, { Quantity: 7, Price: '83.1275', OrderType: 'RL' }])
    expect(backTo).toHaveBeenCalledWith('add-scrip-ordercart')
    expect(await newOrders()).toEqual([])
  })

  test('cannot sell more than is held, nor move to a listing that is in the cart', async () => {
    g.User.ordercartItem = { orders: [lineOf(), lineOf(onBse())] }
    await send(ticketFor(reliance(), { ...inCart, buySell: c.C_V_ORDER_SELL }))
    const moved = ticketFor(reliance(), inCart)
    moved.setScrip(scripOf(onBse()))
    await send(moved)
    expect(toast.mock.calls.flat()).toEqual([
      'Entered quantity is greater than holdings quantity for scrip(s): RELIANCE',
      expect.stringContaining('already exist in ordercart'),
    ])
    expect(lines()).toMatchObject([{ Quantity: 1 }, { Quantity: 1 }])
  })
})
