import './sending-tickets'
import { afterEach, beforeAll, describe, expect, onTestFinished, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { g } from '@/core/state'
import { confirmBans } from '@/orderentry/public/bans'
import { confirmCautions } from '@/orderentry/public/cautions'
import { writeSlicingSwitch } from '@/orderentry/public/slicing-switches'
import { confirmationLines } from '@/orderentry/sending/confirmation-lines'
import { closeTickets } from '@/orderentry/ticket/testing/open-ticket'
import { browser, type InAppPage } from '@/platform/browser'
import { TransactionService } from '@/services'
import { share } from '../../../sandbox/accounts/practice-clients'
import { valueOf } from '../../../sandbox/exchange/contract-value'
import { marketStatus } from '../../../sandbox/feed/market-status'
import { instruments } from '../../../sandbox/market/instruments'
import { cause } from '../app'
import { nifty, part, reliance } from '../order-drafts'
import { scripOf } from '../sample-scrips'
import { ask, back, limit, newOrders, onBse, userId } from './sending-tickets'
import { control, send, ticketFor } from './ticket-on-broker'

// The way from the ticket's button to the result, against the practice broker.

const future = (symbol: string) =>
  instruments.bySymbol(symbol).find((row) => row.sInstrumentName === 'FUTSTK')!

test('double taps send once, and what is sent is what was confirmed', async () => {
  const { sending, setQuantity } = ticketFor(reliance(), { orderQty: 5 })
  await Promise.all([sending.validateConfirmation(), sending.validateConfirmation()])
  setQuantity(500)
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
    confirmationLines(draft)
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
  expect([page.sending.stage, page.validity.GTDDate, page.validity.GTDNoOfDays]).toEqual(['form', lastDay, 2])
  expect(await newOrders()).toEqual([])
})

test('a ban that has come overnight is asked about, although the order was confirmed before', async () => {
  onTestFinished(async () => {
    vi.useRealTimers()
    await cause('restrict', { symbol: 'TCS', banned: false })
  })
  const { sending } = ticketFor(future('TCS'))
  const questions = () => ask.mock.calls.filter(([, message]) => /banned/.test(String(message))).length
  await sending.validateConfirmation()
  await cause('restrict', { symbol: 'TCS', banned: true })
  vi.useFakeTimers({ now: Date.now() + 86_400_000, toFake: ['Date'] })
  await sending.placeOrder()
  expect([sending.stage, questions()]).toEqual(['form', 0])
  await sending.validateConfirmation()
  expect([sending.stage, questions()]).toEqual(['confirming', 1])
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
