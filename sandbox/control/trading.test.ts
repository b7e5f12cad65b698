/*
 * Plays the broker through the control calls and checks what the gateway then tells a phone. Each
 * test starts from a reset broker at the same moment with the phone signed in, so none depends on
 * what another has traded. `read` and `send` use the gateway's own addresses, while `account`
 * fetches the broker's view for comparison.
 */
import { beforeEach, expect, test } from 'vitest'
import { scenarios } from '../accounts/scenarios'
import { DAY } from '../clock'
import type { PracticePhone } from '../http/practice-phone'
import type { Instrument } from '../market/instrument'
import { brokerForTests } from '../testing/test-broker'
import type { Account } from './trading.routes'

const broker = brokerForTests()
let phone: PracticePhone

beforeEach(async () => {
  // A fixed Monday morning, so the tests that move the clock by one or two days still land on a
  // weekday.
  phone = await broker.reset({ time: '2025-06-23 11:00' })
  await phone.signIn()
})

type Row = Record<string, unknown>
const userId = 'ZOLT01'
const deviceinfo = { UDID: 'test' }
const read = (path: string) => phone.data<Row[]>('GET', `transactional/v1/${path}`)
/**
 * Returns the whole body and not just its data, because several tests look at the status or
 * message of a refused call.
 */
const send = async (method: string, path: string, body?: object) =>
  (await phone.call(method, `transactional/v1/${path}`, body && { ...body, deviceinfo })).body
/**
 * The control call replies with the bare account, without the envelope that `read` unpacks, hence
 * the cast.
 */
const account = async () =>
  (await phone.call('GET', `/control/account?userId=${userId}`)).body as unknown as Account
const scrip = (symbol: string, exchange = 'NSE_EQ') =>
  phone.control<Instrument>('scrip', { symbol, exchange })
const infoOf = ({ ExchangeSegment, nToken }: Instrument) => ({
  exchange: ExchangeSegment,
  scrip_token: nToken,
})

test('every scenario can be played, and none of its orders is refused', async () => {
  // All scenarios run one after another on the same account, so the expectations below cover their
  // orders together.
  for (const name of Object.keys(scenarios)) await phone.control('scenario', { userId, name, count: 20 })
  const { orders, multileg } = await account()
  // The order in MRF is the one rejection expected; any other symbol in the list fails the test.
  expect(orders.filter((row) => row.status.includes('REJECT')).map((row) => row.symbol)).toEqual(['MRF'])
  expect(multileg.map(({ status }) => status)).toEqual(['EXECUTED', 'PENDING', 'EXECUTED', 'CANCELLED'])
})

test('a good-till-date order keeps its last day and the trades of earlier days', async () => {
  const today = (await account()).orders.find(({ validity }) => validity === 'GTD')!
  // One share is filled today, before the clock moves, so that the trade belongs to an earlier day
  // when it is read.
  await phone.control('fill', { userId, orderId: today.order_id, quantity: 1 })
  await phone.control('clock', { advance: 2 * DAY })
  await phone.signIn()
  const [row] = await read('gtdOrders')
  expect(row).toMatchObject({ status: 'ACTIVE', validity_days: 20, traded_quantity: 1 })
  // The history leads to the number under which the trades are asked for.
  const [first] = await read(`gtdOrdersHistory?gtdOrderId=${String(row?.order_id)}`)
  expect(await read(`trades?order_id=${String(first?.gtd_order_id)}`)).toHaveLength(1)
})

test('with interoperability both legs name one listing, and commodities stay apart', async () => {
  await phone.control('scenario', { userId, name: 'positions' })
  await phone.control('interoperability', { on: true })
  const rows = async (status: number, symbol: string) =>
    (await read(`portfolio/positions/all?intropStatus=${status}`))
      .filter((row) => row.symbol === symbol && row.daily_or_expiry === 'EXPIRY')
      .map((row) => [row.exchange, row.preferred_exchange, row.net_quantity])
  expect(await rows(0, 'AXISBANK')).toEqual([
    ['NSE_EQ', 'NSE_EQ', 120],
    ['BSE_EQ', 'NSE_EQ', -20],
  ])
  // The two listings are netted: 120 bought and 20 sold leave 100.
  expect(await rows(1, 'AXISBANK')).toEqual([['EQ Combined', 'NSE_EQ', 100]])
  // Commodities must give the same rows whether or not positions are combined.
  expect(await rows(1, 'GOLDM')).toEqual(await rows(0, 'GOLDM'))
})

test('a combined position keeps the price at which each exchange opened it', async () => {
  const trade = (exchange: string, price: number) =>
    phone.control('trade', {
      userId,
      exchange,
      symbol: 'EURINR',
      side: 'BUY',
      product: 'CARRYFORWARD',
      quantity: 1,
      price,
    })
  await trade('NSE_CUR', 90)
  await trade('BSE_CUR', 91)
  // The next day turns both trades into carried positions, which the `cf_` fields describe.
  await phone.control('clock', { advance: DAY })
  await phone.control('interoperability', { on: true })
  await phone.signIn()
  const rows = await read('portfolio/positions/all?intropStatus=1')
  // The mean of 90 and 91 is 90.5. The value of 181,000 is (90 + 91) × 1000, so a quantity of 1
  // stands for 1000 units here.
  expect(rows.find((row) => row.symbol === 'EURINR')).toMatchObject({
    net_quantity: 2,
    cf_buy_value: 181_000,
    cf_net_price: '90.5000',
  })
})

test.each([
  ['NSE_EQ', 'COVER', 'needs a stop-loss'],
  ['BSE_EQ', 'BTST', 'not allowed in this segment'],
])('a regular order on %s as %s is refused', async (exchange, product_type, reason) => {
  const scrip_info = infoOf(await scrip('ITC', exchange))
  const order = { scrip_info, product_type, transaction_type: 'BUY', order_type: 'RL-MKT', quantity: 1 }
  expect((await send('POST', 'orders/regular', order)).message).toContain(reason)
})

test('an exit needs a price, and closes the position with an exit leg', async () => {
  const { order_id } = (await account()).orders.find(({ product_type }) => product_type === 'BRACKET')!
  // NaN must be refused, while 0 in the next call is accepted as a price.
  expect((await send('DELETE', `orders/bracket/NSE_EQ/${order_id}?price=NaN`)).status).toBe('error')
  await send('DELETE', `orders/bracket/NSE_EQ/${order_id}?price=0`)
  expect((await account()).orders.at(-1)).toMatchObject({
    status: 'EXECUTED',
    bracket_details: { leg_indicator: 'Exit Leg' },
  })
})

test('the margin counts the first leg of a bracket and the whole of an offer, less what a modified order holds', async () => {
  const { nSegmentId, nToken } = await scrip('ITC')
  const leg = { MarketSegmentId: nSegmentId, Token: nToken, BuyOrSell: 1, Quantity: 100_000, Price: 40_000 }
  const margin = async (...LegDetails: object[]) =>
    ((await send('POST', 'getOrderMarginInfo', { LegDetails })).data as { result: Row }).result
  const bracket = { ...leg, ProductType: 'B' }
  // Three equal legs cost as much as one; added up they would give 12000000.00.
  expect((await margin(bracket, bracket, bracket)).ApproxMargin).toBe('4000000.00')
  const offer = await scrip('NHPC', 'NSE_OTS')
  const offered = { ...leg, MarketSegmentId: offer.nSegmentId, Token: offer.nToken, ProductType: 'M' }
  // Here the full value is due: 100,000 × 40,000 / 100 = 40,000,000, ten times the margin of the
  // bracket.
  expect((await margin(offered)).ApproxMargin).toBe('40000000.00')
  // The old order already holds 99,999 of the 100,000 shares, so only one more needs cover and
  // nothing falls short.
  expect((await margin({ ...leg, ProductType: 'D', OldQuantity: 99_999, OldPrice: 40_000 })).ShortFall).toBe(
    '0.00',
  )
})

test('a spread can be filled in parts', async () => {
  await phone.control('scenario', { userId, name: 'orders' })
  // No order number is sent, so the latest open order is filled, which is the spread in this
  // scenario.
  await phone.control('fill', { userId, quantity: 10 })
  expect((await account()).multileg[1]).toMatchObject({
    status: 'PENDING',
    leg_no_2: { traded_quantity: 10 },
  })
  // Without a quantity the rest is filled.
  await phone.control('fill', { userId })
  expect((await account()).multileg[1]?.status).toBe('EXECUTED')
})
