import { beforeEach, expect, test, vi } from 'vitest'
import { g } from '@/core/state'
import type { OrderMessage } from '@/feed'
import { clsTradingMethod } from '@/market'
import { averageTradePrice, isRefused, TransactionService as t, type OrderRequest } from '@/services'
import { share } from '../../sandbox/accounts/practice-clients'
import { tickOf, toTick, type Instrument } from '../../sandbox/market/instrument'
import { instruments } from '../../sandbox/market/instruments'
import { prices } from '../../sandbox/market/prices'
import { cause, configure, logIn } from './app'
import { draft, part } from './order-drafts'

const events: string[] = []
g.pubsub.subscribe('ONLINE_TRANS_MESSAGE', ({ MessageType, ...order }: OrderMessage) =>
  events.push([MessageType, order.Symbol, order.OrderStatus].join(' ')),
)

/** Everything that has arrived since the last call. */
async function heard(count: number) {
  await vi.waitFor(() => expect(events.length).toBeGreaterThanOrEqual(count), 15_000)
  await new Promise((resolve) => setTimeout(resolve, 100))
  return events.splice(0)
}

beforeEach(async () => {
  await cause('reset')
  await configure()
  await logIn('ZOLT02')
  await vi.waitFor(() => expect(g.isRedisConnected).toBe(true), 15_000)
  events.length = 0
})

const hold = ({ ExchangeSegment: exchange, nToken: token }: Instrument, price: number) =>
  cause('price', { exchange, token, price })

/** Reads as the screens do, but bypasses the response cache. */
async function account(instrument: Instrument) {
  g.User.cacheurl.clear()
  const lines = (await t.getPeridiocityWiseBuyingPower(1)).data!.data
  const line = (name: string) => Number(lines.find(({ sName }) => sName === name)?.nValue)
  const position = (await t.getNetPositionAll(0)).data!.find(
    (row) => row.scrip_token === instrument.nToken && row.daily_or_expiry === 'EXPIRY',
  )
  const funds = {
    available: line('Available Balance'),
    used: line('Margin Used'),
    booked: line('Booked Profit/Loss'),
    open: line('MTM Profit/Loss'),
  }
  return { ...funds, quantity: position?.net_quantity ?? 0, position }
}

async function place(changes: Partial<OrderRequest>, instrument: Instrument) {
  const reply = await t.placeOrder(draft(changes, instrument))
  const [row] = (await t.getOrderBookfromOrderId(reply.data!.orderId)).data!
  return { reply, row: row! }
}

test('a day of trading: bought, filled, risen, sold, and the profit is there', async () => {
  const itc = share('ITC')
  const price = part(itc, 1)
  const tick = tickOf(itc)
  await hold(itc, price)
  expect(await account(itc)).toMatchObject({ available: 100_000, used: 0, quantity: 0 })

  const intraday = { product_type: 'INTRADAY', quantity: 10 } as const
  const bought = await place(intraday, itc)
  expect(bought.row).toMatchObject({ status: 'EXECUTED', traded_quantity: 10 })
  const trades = (await t.getTradeBookFromOrderId(bought.row.order_id)).data!
  expect(Number(averageTradePrice(trades))).toBeCloseTo(price + tick)
  expect(await heard(3)).toEqual(['ORDER ITC PENDING', 'ORDER ITC EXECUTED', 'TRADE ITC EXECUTED'])
  const held = await account(itc)
  expect(held.quantity).toBe(10)
  expect(held.used).toBeCloseTo(0.2 * 10 * (price + tick))

  const higher = toTick(itc, price * 1.02)
  await hold(itc, higher)
  const profit = 10 * (higher - price - tick)
  expect((await account(itc)).open).toBeCloseTo(profit)

  await place({ ...intraday, transaction_type: 'SELL' }, itc)
  expect(await heard(3)).toEqual(['ORDER ITC PENDING', 'ORDER ITC EXECUTED', 'TRADE ITC EXECUTED'])
  const end = await account(itc)
  expect(end).toMatchObject({ used: 0, open: 0, quantity: 0 })
  expect(end.booked).toBeCloseTo(profit)
  expect(end.available).toBeCloseTo(100_000 + profit)
})

test('an open order blocks its margin until it is cancelled; a rejected one blocks none', async () => {
  const itc = share('ITC')
  const price = part(itc, 0.95)
  const { row } = await place({ order_type: 'RL', price, quantity: 100 }, itc)
  expect(row).toMatchObject({ status: 'PENDING', pending_quantity: 100 })
  expect((await account(itc)).available).toBeCloseTo(100_000 - 100 * price)
  expect(isRefused(await t.cancelOrder(row.exchange, row.order_id))).toBe(false)
  expect((await account(itc)).available).toBe(100_000)

  const refused = await place({ quantity: 5000 }, itc)
  expect(isRefused(refused.reply)).toBe(true)
  expect(refused.row).toMatchObject({ status: 'ADMINREJECT', error_reason: refused.reply.message })
  expect((await account(itc)).available).toBe(100_000)
  expect(await heard(3)).toEqual(['ORDER ITC PENDING', 'ORDER ITC CANCELLED', 'ORDER ITC ADMINREJECT'])
})

const segments = ['NSE_EQ', 'BSE_EQ', 'NSE_FO', 'BSE_FO', 'MCX_FO', 'NCDEX_FO', 'NSE_CUR', 'BSE_CUR']

// Each side works out profits by itself, from lots, units and quotations.
test.each([...segments, 'NSE_COMM', 'BSE_COMM'])(
  'app and broker agree on a profit in %s',
  async (segment) => {
    await cause('client', { userId: 'ZOLT02', cash: 1e9 })
    const instrument = instruments.all.find(
      (row) => row.ExchangeSegment === segment && !row.nSpread && !row.nIsIndex && !row.sOptionType,
    )!
    await hold(instrument, part(instrument, 1))
    const quantity = g.ExchManager.getQtyIncVal(instrument.nSegmentId, instrument.nRegularLot)
    const { row: order } = await place({ product_type: 'INTRADAY', quantity }, instrument)
    expect(order).toMatchObject({ status: 'EXECUTED', error_reason: '' })
    await hold(instrument, part(instrument, 1.01))

    const { open, position: row } = await account(instrument)
    const shown = clsTradingMethod.CalculateMTM(
      ...([row!.sell_value!, row!.net_quantity!, prices.last(instrument), row!.market_lot!] as const),
      ...([row!.gen_num!, row!.gen_den!, row!.price_num!, row!.price_den!] as const),
      ...([row!.buy_value!, instrument.nMarketSegmentId, row!.reference_rate] as const),
    )
    expect(open).toBeGreaterThan(0)
    expect(shown).toBeCloseTo(open)
  },
)
