/*
 * Drives the sandbox broker as an app would, with HTTP calls for orders and reports and a socket
 * for messages, and checks that book, positions, funds and messages agree. Control calls set
 * prices, fill orders, halt markets and move the clock, so the outcomes do not depend on real
 * time. The tests share one phone, one socket and one list of heard messages, which are renewed
 * before each test. Prices are written as distances from a whole-rupee base, which is also read
 * anew each time.
 */
import { io, type Socket } from 'socket.io-client'
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { share } from '../accounts/practice-clients'
import type { PracticePhone } from '../http/practice-phone'
import { instruments } from '../market/instruments'
import { prices } from '../market/prices'
import { segments } from '../market/segments'
import { brokerForTests } from '../testing/test-broker'

const broker = brokerForTests()
let phone: PracticePhone
/**
 * Filled by the socket in order of arrival, so heard.at(-1) is the newest message. Messages travel
 * apart from the HTTP answers, which is why the tests poll with vi.waitFor before they read it.
 */
const heard: Record<string, unknown>[] = []
let socket: Socket

// The order matters: the reset comes first because the base price and the sign-in belong to the
// fresh broker, and the socket needs the token that the sign-in provides. The socket of the
// previous test is closed so that it cannot add to the list.
beforeEach(async () => {
  phone = await broker.reset()
  base = Math.round(prices.close(share('ITC')))
  await phone.signIn('ZOLT02')
  heard.length = 0
  socket?.disconnect()
  socket = io(`${phone.origin}/messages`, { transports: ['websocket'], forceNew: true })
  socket.on('MSG:DATA', (message: Record<string, unknown>) => heard.push(message))
  // Listens before the login is sent, so the answer cannot slip by. Waiting for it ensures that a
  // test does not trade before its messages can be heard.
  const ready = new Promise((resolve) => socket.once('MSG:MISC', resolve))
  socket.on('connect', () => socket.emit('loginAPI', { jToken: phone.token }))
  await ready
})
afterAll(() => socket.disconnect())

interface OrderRow {
  order_id: string
  status: string
  error_reason: string
  pending_quantity: number
  traded_quantity: number
  trigger_price: string
  leg_indicator_num: number
  bracket_details: { parent_order_id: string; leg_indicator: string; bo_order_status: string }
}

const itc = { exchange: 'NSE_EQ', token: String(share('ITC').nToken) }

/** Yesterday's close in whole rupees; all prices here count from it. */
let base = 0
const setPrice = (price: number, scrip = itc) => phone.control('price', { ...scrip, price })
const deviceinfo = { UDID: 'test' }

/**
 * A buy of 10 ITC for delivery at the base price, unless fields say otherwise. The base is read at
 * each call, so this must stay a function; a constant would keep the 0 from loading.
 */
const order = (fields: object = {}) => ({
  scrip_info: { exchange: 'NSE_EQ', scrip_token: itc.token, symbol: 'ITC', series: 'EQ' },
  transaction_type: 'BUY',
  product_type: 'DELIVERY',
  order_type: 'RL',
  quantity: 10,
  price: base,
  trigger_price: 0,
  disclosed_quantity: 0,
  validity: 'DAY',
  is_amo: false,
  order_identifier: '',
  deviceinfo,
  ...fields,
})

const place = (fields: object = {}) => phone.call('POST', 'transactional/v1/orders/regular', order(fields))
/**
 * Without an argument the status filter is -1, which leaves orders in any state in the list. The
 * newest order comes first, and the expectations on several rows rely on that.
 */
const book = (status = -1) =>
  phone.data<OrderRow[]>('GET', `transactional/v1/orders?offset=1&limit=20&orderStatus=${status}`)
const latest = async () => (await book())[0]
const positions = () =>
  phone.data<Record<string, unknown>[]>('GET', 'transactional/v1/portfolio/positions/all?intropStatus=0')
/**
 * The balance is a list of described rows whose totals are text; the row is found by its
 * description and turned into a number.
 */
const available = async () => {
  const [normal] = await phone.data<{ data: { sDescription: string; nTotal: string }[] }[]>(
    'GET',
    'transactional/v1/peridiocityWiseBalance',
  )
  return Number(normal?.data.find(({ sDescription }) => sDescription === 'Net Available Funds')?.nTotal)
}

/**
 * Asks to move a position from one product to another, by default from INTRADAY to DELIVERY. Each
 * caller has to give the quantity.
 */
const conversion = (fields: object) =>
  phone.data('PUT', 'transactional/v1/portfolio/positions', {
    exchange: 'NSE_EQ',
    scrip_token: itc.token,
    transaction_type: 'BUY',
    old_product_type: 'INTRADAY',
    new_product_type: 'DELIVERY',
    bo_order_id: '',
    Is_Spread: -1,
    bo_gatewayorderno: -1,
    deviceinfo,
    ...fields,
  })

/**
 * The main leg has price 0 and trades at once, so the exits exist as soon as the call returns. The
 * stop triggers 5 below the base with its limit 1 lower, the target lies 10 above, and the stop
 * trails in steps of 1.
 */
const bracket = () =>
  phone.data<{ orderId: string }>('POST', 'transactional/v1/orders/bracket', {
    ...order(),
    main_leg: { quantity: 10, price: 0 },
    stoploss_leg: { legs: [{ trigger_price: base - 5, price: base - 6 }], trail: { stoploss_jump_price: 1 } },
    profit_leg: { legs: [{ price: base + 10 }] },
  })

test('an order rests, fills in part and whole, and position, funds and messages follow', async () => {
  // With the market 20 above the limit the buy cannot trade, so its whole value of 10 times the
  // base is blocked.
  await setPrice(base + 20)
  const before = await available()
  const { orderId } = (await place()).body.data as { orderId: string }
  expect(await latest()).toMatchObject({ order_id: orderId, status: 'PENDING', pending_quantity: 10 })
  expect(await available()).toBe(before - 10 * base)

  await phone.control('fill', { userId: 'ZOLT02', orderId, quantity: 4 })
  expect(await latest()).toMatchObject({ status: 'PENDING', traded_quantity: 4, pending_quantity: 6 })

  // The last price falls below the limit, and the remaining 6 trade at the offer, 0.05 above it.
  // With a base of 400, 4 cost 400 and 6 cost 399.05, so the buy value is 3994.30 and the message
  // carries 39905.
  await setPrice(base - 1)
  expect(await latest()).toMatchObject({ status: 'EXECUTED', traded_quantity: 10, pending_quantity: 0 })
  expect(await positions()).toMatchObject([
    { daily_or_expiry: 'DAILY', net_quantity: 10, buy_value: 4 * base + 6 * (base - 0.95) },
    { daily_or_expiry: 'EXPIRY', net_quantity: 10 },
  ])
  await vi.waitFor(() => expect(heard.filter(({ MessageType }) => MessageType === 'TRADE')).toHaveLength(2))
  expect(heard.at(-1)).toMatchObject({
    Exchange: '1',
    Buy_Sell: '1',
    OrderNumber: orderId,
    OrderPrice: 100 * base - 95,
    TradeQty: 6,
  })
})

// The two exchanges scale the same contract differently: a trade at 85.5 is reported as 855000000
// on NSE_CUR but as 8550 on BSE_CUR. The price is read back from the trade list, because the
// market order does not set it.
test.each([
  ['NSE_CUR', 10_000_000],
  ['BSE_CUR', 100],
])('the message of a trade on %s counts its price in units of 1/%i', async (exchange, unit) => {
  const contract = { exchange, symbol: 'USDINR', side: 'BUY', product: 'CARRYFORWARD', quantity: 1 }
  await phone.control('order', { userId: 'ZOLT02', ...contract })
  await vi.waitFor(() => expect(heard.at(-1)).toMatchObject({ MessageType: 'TRADE' }))
  const [trade] = await phone.data<{ trade_price: string }[]>('GET', 'transactional/v1/trades')
  expect(heard.at(-1)?.OrderPrice).toBe(Math.round(Number(trade?.trade_price) * unit))
})

// The fields are functions because this table is built while the file loads, when the base is
// still 0. Evaluated early, the tick case would ask for 0.02 and the stop-loss case for a trigger
// of 5.
test.each([
  ['more than the funds allow', () => ({ quantity: 5000 }), 'Insufficient funds'],
  ['a price between two ticks', () => ({ price: base + 0.02 }), 'tick size'],
  ['shares that are not held', () => ({ transaction_type: 'SELL' }), 'can be sold for delivery'],
  ['a stop-loss on the wrong side', () => ({ order_type: 'SL', trigger_price: base + 5 }), 'wrong side'],
])('the broker refuses %s at once', async (_what, fields, reason) => {
  await setPrice(base)
  const { status, body } = await place(fields())
  // A refusal is an ordinary 200 answer with an error status in its body. The refused order still
  // enters the book, with the same reason.
  expect([status, body.status]).toEqual([200, 'error'])
  expect(body.errorString).toContain(reason)
  expect((await latest())?.error_reason).toContain(reason)
})

test('lots, permission, the price band and a halt are looked at too', async () => {
  const future = instruments
    .bySymbol('NIFTY')
    .find(({ sInstrumentName, nSpread }) => sInstrumentName === 'FUTIDX' && !nSpread)
  const scrip_info = { exchange: 'NSE_FO', scrip_token: future?.nToken }
  const contract = { scrip_info, product_type: 'INTRADAY', order_type: 'RL-MKT' }
  // 60 is not a multiple of the lot of 50. The later call uses 50, so that the lot check passes
  // and the missing permission is what refuses it.
  expect((await place({ ...contract, quantity: 60 })).body.errorString).toContain('lot size 50')
  await phone.control('client', { userId: 'ZOLT02', segments: segments.nse.mask })
  expect((await place({ ...contract, quantity: 50 })).body.errorString).toContain('not allowed')

  // Here the answer is a success although the order ends up rejected: the price band is checked
  // after the broker has taken the order, so the reason shows only in the book.
  expect((await place({ price: 100 })).body.status).toBe('success')
  expect(await latest()).toMatchObject({
    status: 'REJECTED',
    error_reason: expect.stringContaining('range') as string,
  })
  await phone.control('halt', { exchange: 'NSE_EQ' })
  await place()
  expect(await latest()).toMatchObject({ status: 'REJECTED', error_reason: 'The market is halted' })
  await place({ is_amo: true })
  expect(await latest()).toMatchObject({ status: 'AMOACCEPTED' })
  // Lifts the price above the buy's limit before trading resumes, so that the released order rests
  // as PENDING instead of trading at once.
  await setPrice(base + 1)
  await phone.control('resume', { exchange: 'NSE_EQ' })
  expect(await latest()).toMatchObject({ status: 'PENDING' })
})

test('a bracket order gets both exits, and the one that trades takes the other away', async () => {
  await setPrice(base)
  const { orderId } = await bracket()
  const legs = async () =>
    (await book())
      .filter(({ bracket_details }) => bracket_details.parent_order_id === orderId)
      .map(({ status, trigger_price, bracket_details }) => [
        bracket_details.leg_indicator,
        status,
        trigger_price,
      ])
  // The stop-loss is placed before the target, so in a list with the newest first the target
  // leads.
  expect(await legs()).toEqual([
    ['Profit Leg', 'PENDING', '0.00'],
    ['Stop Loss Leg', 'PENDING', (base - 5).toFixed(2)],
  ])
  // A rise of 3 makes three trailing steps of 1, which lifts the trigger from 5 below the base to
  // 2 below it.
  await setPrice(base + 3)
  expect((await legs())[1]).toEqual(['Stop Loss Leg', 'PENDING', (base - 2).toFixed(2)])
  // Passes the target at 10 above the base. Once it has traded nothing is exposed, and balancing
  // the family cancels the stop.
  await setPrice(base + 11)
  expect((await legs()).map(([, status]) => status)).toEqual(['EXECUTED', 'CANCELLED'])
  expect(await positions()).toMatchObject([{ net_quantity: 0 }, { net_quantity: 0 }])
  expect(await book(1)).toEqual([])
})

test('the next morning purchases are holdings, and a good-till-date order comes back', async () => {
  await setPrice(base)
  await place({ order_type: 'RL-MKT', price: 0 })
  await place({ price: base - 20, validity: 'GTD', validity_days: 3 })
  // One day passes: the bought shares move from positions to holdings at the offer they cost, 0.05
  // above the base, and the standing order is sent again with 2 of its 3 days left.
  await phone.control('clock', { advance: 24 * 3_600_000 })

  expect(await book()).toMatchObject([{ status: 'PENDING', validity: 'GTD', validity_days: 2 }])
  expect(await positions()).toEqual([])
  const rows = await phone.data(
    'GET',
    'transactional/1/v1/getStockView/ZOLT02/RETAIL/-1/%20/ZOLTAPI/1/HOLDINGS',
  )
  expect(rows).toMatchObject([
    { sSymbol: 'ITC', TOTALFREEQUANTITY: 10, nBuyAvgPrice: (base + 0.05).toFixed(2) },
  ])
})

test("a modification makes a day's order stay for days, and ends a good-till-date order with the day", async () => {
  await setPrice(base)
  const terms = { price: base - 20 }
  const until = { validity: 'GTD', validity_days: 3 }
  // Places an order with the first terms, then changes it to the second. At 20 below the market
  // both versions rest, so only the validity decides what becomes of them.
  const modified = async (before: object, after: object) => {
    const { orderId } = (await place({ ...terms, ...before })).body.data as { orderId: string }
    const path = `transactional/v1/orders/regular/NSE_EQ/${orderId}`
    await phone.data('PUT', path, order({ ...terms, ...after }))
    return orderId
  }
  // The quantity of 7 marks the order that should last; the other one keeps the default of 10, so
  // the row left the next morning can be told apart.
  const lasting = await modified({ quantity: 7 }, { ...until, quantity: 7 })
  await modified(until, { validity: 'DAY', validity_days: 0 })
  expect(await book()).toMatchObject([
    { validity: 'DAY', validity_days: 0, status: 'PENDING' },
    { order_id: lasting, validity: 'GTD', validity_days: 3 },
  ])
  const standing = () =>
    phone.data('GET', 'transactional/v1/gtdOrders?offset=1&limit=9&orderStatus=-1') as Promise<object[]>
  expect(await standing()).toMatchObject([{ status: 'CANCELLED' }, { status: 'ACTIVE', validity_days: 3 }])

  await phone.control('clock', { advance: 24 * 3_600_000 })
  expect(await book()).toMatchObject([{ total_quantity: 7, validity: 'GTD', validity_days: 2 }])
  // Two days pass in one step and use up both days that are left, so nothing is sent again.
  await phone.control('clock', { advance: 48 * 3_600_000 })
  expect(await book()).toEqual([])
})

test('an offer for sale is never quoted or bid for below its floor', async () => {
  const offers = instruments.lasting.filter(({ nSegmentId }) => nSegmentId === segments.offers.id)
  const floors = await phone.data<{ token: number; floorPrice: number }[]>(
    'GET',
    'nontransactional/1/v1/scripmaster?exchanges=NSE_OTS',
  )
  // Walks through twelve days, since each new day may move the prices. The floor arrives in
  // hundredths and is divided by 100 to compare with quotes in rupees.
  for (let days = 0; days < 12; days++) {
    for (const offer of offers) {
      const floor = floors.find(({ token }) => token === offer.nToken)!.floorPrice / 100
      const { last, lowest, low, close, buy } = prices.quote(offer)
      expect(Math.min(last, lowest, low, close, ...buy.map(({ price }) => price))).toBeGreaterThanOrEqual(
        floor,
      )
    }
    await phone.control('clock', { advance: 24 * 3_600_000 })
  }
  const [offer] = offers
  const scrip_info = { exchange: 'NSE_OTS', scrip_token: offer!.nToken }
  await place({
    scrip_info,
    quantity: offer!.nRegularLot,
    price: prices.quote(offer!).lowest - 1,
  })
  expect(await latest()).toMatchObject({ status: 'REJECTED' })
})

test('a conversion moves the position, and says by message when it cannot', async () => {
  await setPrice(base)
  await place({ order_type: 'RL-MKT', price: 0, product_type: 'INTRADAY', quantity: 300 })
  // The first conversion takes the other route, a request of numbered fields, and moves 50 of the
  // 300 shares. The second asks for the remaining 250, whose full delivery value exceeds the
  // funds, so the position stays at 250 and 50.
  const OEData = `63=VQ3.0|64=308|1=1|2=${itc.token}|129=1|130=50|131=D|132=M|71=TOLV`
  await phone.data('POST', 'transactional/1/v1/placeOrder', { OEData })
  await conversion({ quantity: 250 })
  const outcomes = () =>
    heard.filter(({ MessageType }) => MessageType === 'POS_CONV').map(({ Reason }) => Reason)
  await vi.waitFor(() => expect(outcomes()).toEqual(['', 'Insufficient funds for the new product']))
  expect((await positions()).filter(({ daily_or_expiry }) => daily_or_expiry === 'DAILY')).toMatchObject([
    { product_type: 'INTRADAY', net_quantity: 250 },
    { product_type: 'DELIVERY', net_quantity: 50 },
  ])
})

test('shares are sold only once, on whichever exchange', async () => {
  await setPrice(base)
  await place({ order_type: 'RL-MKT' })
  await phone.control('clock', { advance: 24 * 3_600_000 })
  const sale = { transaction_type: 'SELL', price: base + 5 }
  const { orderId } = (await place(sale)).body.data as { orderId: string }
  // The same share under its BSE token. The resting NSE sale already claims all 10 held, so none
  // are left for a second sale.
  const scrip_info = { exchange: 'BSE_EQ', scrip_token: share('ITC', segments.bse).nToken }
  expect((await place({ ...sale, scrip_info })).body.errorString).toBe('Only 0 can be sold for delivery')

  // What is traded already does not count twice against a change.
  await phone.control('fill', { userId: 'ZOLT02', quantity: 6 })
  // Of the 10 held, 6 are sold, and a change to 4 has to be accepted although the order once
  // claimed all 10.
  const path = `transactional/v1/orders/regular/NSE_EQ/${orderId}`
  await phone.data('PUT', path, order({ ...sale, quantity: 4, price: base + 6 }))
})

test('a bracket order is left even without its stop-loss, once; a converted one keeps no exits', async () => {
  await setPrice(base)
  const { orderId } = await bracket()
  const stop = (await book()).find(({ leg_indicator_num }) => leg_indicator_num === 2)
  await phone.data('DELETE', `transactional/v1/orders/regular/NSE_EQ/${stop?.order_id}`)
  const exit = async () =>
    (await phone.call('DELETE', `transactional/v1/orders/bracket/NSE_EQ/${orderId}?price=0`)).body
  // The two calls run one after the other, as each is awaited inside the array. The first cancels
  // the target and sells the 10 shares at the market; the second finds nothing left to leave.
  expect([(await exit()).status, (await exit()).status]).toEqual(['success', 'error'])
  expect(await positions()).toMatchObject([{ net_quantity: 0 }, { net_quantity: 0 }])

  // Once converted, the family counts as having no exposure, so its exits are withdrawn while the
  // 10 shares stay as a delivery position.
  await conversion({ quantity: 10, old_product_type: 'BRACKET', bo_order_id: (await bracket()).orderId })
  expect(await book(1)).toEqual([])
  expect((await positions()).at(-1)).toMatchObject({ product_type: 'DELIVERY', net_quantity: 10 })
})

test('a spread holds margin while it waits, and its trades are found by its number', async () => {
  await phone.control('client', { userId: 'ZOLT02', cash: 1e6 })
  const spread = instruments.bySymbol('NIFTY').find(({ nSpread }) => nSpread)
  // Only the first leg carries the price of the spread; the second is sent with 0. A price of 1
  // leaves the order waiting, and the change to 500 below lets both legs trade.
  const body = (price: number) => ({
    type: 'SPREAD',
    validity: 'DAY',
    deviceinfo,
    leg_details: (spread ? instruments.legs(spread) : []).map(({ nToken }, i) => ({
      scrip_info: { exchange: 'NSE_FO', scrip_token: nToken },
      transaction_type: i ? 'BUY' : 'SELL',
      quantity: 50,
      price: i ? 0 : price,
    })),
  })
  const { orderId } = await phone.data<{ orderId: string }>(
    'POST',
    'transactional/v1/orders/multileg',
    body(1),
  )
  // From a cash balance of 1000000, more than 200000 must be held while nothing has traded yet.
  expect(await available()).toBeLessThan(8e5)
  await vi.waitFor(() => expect(heard).toContainEqual(expect.objectContaining({ OrderNumber: orderId })))
  await phone.data('PUT', `transactional/v1/orders/multileg/${orderId}/-`, body(500))
  expect(await phone.data('GET', `transactional/v1/trades?order_id=${orderId}`)).toMatchObject([
    { transaction_type: 'BUY', trade_quantity: 50 },
    { transaction_type: 'SELL', trade_quantity: 50 },
  ])
})

test('what was brought along from yesterday is converted without becoming a trade of today', async () => {
  await phone.signIn('ZOLT01')
  const future = (await positions()).find(({ instrument }) => instrument === 'FUTIDX')
  const { exchange, scrip_token } = future ?? {}
  const products = { old_product_type: 'CARRYFORWARD', new_product_type: 'INTRADAY' }
  await conversion({ exchange, scrip_token, quantity: 50, ...products })
  // Both halves keep the net price from yesterday and appear only as EXPIRY rows. The match also
  // fixes the number of rows at two, so a DAILY row would fail it.
  const half = { daily_or_expiry: 'EXPIRY', net_quantity: 50, net_price: future?.net_price }
  expect((await positions()).filter(({ instrument }) => instrument === 'FUTIDX')).toMatchObject([half, half])
})
