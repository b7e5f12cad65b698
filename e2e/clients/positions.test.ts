import { expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { make, Screen } from '@/core/screen'
import { g } from '@/core/state'
import { writeSlicingSwitch } from '@/orderentry/public/slicing-switches'
import type { BracketOrder } from '@/positions/conversion/position-conversion'
import { squareOffOrders } from '@/positions/positions.routes'
import { NetPositions } from '@/positions/public/net-positions'
import { SquareoffOrdersPage } from '@/positions/square-off/squareoff-orders.page'
import { TransactionService, type OrderRequest } from '@/services'
import { clients } from '../../sandbox/accounts/client'
import { contract, share } from '../../sandbox/accounts/practice-clients'
import { isCountedInLots, isShare, valueOf } from '../../sandbox/exchange/contract-value'
import { gainOf } from '../../sandbox/exchange/funds'
import { netQuantity } from '../../sandbox/exchange/ledger'
import { orderRow } from '../../sandbox/gateway/transactional/order-rows'
import { toTick, type Instrument } from '../../sandbox/market/instrument'
import { prices } from '../../sandbox/market/prices'
import { segments } from '../../sandbox/market/segments'
import { chance } from '../../sandbox/random'
import { cause, configure, logIn } from './app'
import { draft } from './order-drafts'

const toast = vi.spyOn(toastservice, 'showWithButton').mockReturnValue(undefined)
const shortToast = vi.spyOn(toastservice, 'showAtBottom').mockReturnValue(undefined)

class Orders extends Screen {
  readonly positions = new NetPositions(this, { host: 'orders' })
}

/** Every segment that the broker trades in, and each contract whose value is not simply price times lot. */
const traded = () => [
  share('RELIANCE'),
  share('RELIANCE', segments.bse),
  contract('NIFTY', segments.nseFo),
  contract('NIFTY', segments.nseFo, 'CE'),
  contract('SENSEX', segments.bseFo),
  ...['USDINR', 'EURUSD'].map((symbol) => contract(symbol, segments.nseCurrency)),
  contract('USDINR', segments.bseCurrency),
  ...['GOLDM', 'GOLDGUINEA', 'LEAD'].map((symbol) => contract(symbol, segments.mcx)),
  ...['GUARSEED10', 'KAPAS'].map((symbol) => contract(symbol, segments.ncdex)),
  contract('GOLDM', segments.bseCommodity),
  contract('CRUDEOIL', segments.nseCommodity),
]

const hold = ({ ExchangeSegment: exchange, nToken: token }: Instrument, price: number) =>
  cause('price', { exchange, token, price })

/** Places market orders on both sides, each at a new price, and leaves every price held. */
async function tradeAtRandom(seed: number, instruments: Instrument[]) {
  const random = chance('trading', seed)
  const move = (one: Instrument) => hold(one, toTick(one, prices.close(one) * random.between(0.985, 1.015)))
  for (const instrument of instruments) {
    const lot = isCountedInLots(instrument) ? 1 : instrument.nRegularLot
    for (let orders = random.whole(2, 5); orders > 0; orders--) {
      await move(instrument)
      const order: Partial<OrderRequest> = {
        transaction_type: random.pick(['BUY', 'SELL'] as const),
        product_type: isShare(instrument) ? 'INTRADAY' : random.pick(['INTRADAY', 'CARRYFORWARD'] as const),
        quantity: lot * random.whole(1, 3),
      }
      await TransactionService.placeOrder(draft(order, instrument))
    }
    await move(instrument)
  }
}

test.each([1, 2])(
  "after random trading (seed %i) the app's profit and loss is the broker's",
  async (seed) => {
    await cause('reset')
    await cause('client', { userId: 'ZOLT01', cash: 1e10 })
    await configure()
    await logIn('ZOLT01')
    const instruments = traded()
    await tradeAtRandom(seed, instruments)
    const { positions: ledger } = clients.find('ZOLT01')!.ledger
    for (const { instrument } of ledger) await hold(instrument, prices.last(instrument))
    const untraded = instruments.filter((one) => !ledger.some(({ instrument }) => instrument === one))
    expect(untraded.map((one) => `${one.ExchangeSegment} ${one.sSymbol}`)).toEqual([])

    const page = make(Orders)
    const { positions } = page
    await positions.getNetPositionData()
    const rowOf = (mode: 'daily' | 'expiry', { instrument, product }: (typeof ledger)[number]) =>
      positions.segmentRows[mode].find(
        ({ exchange, scrip_token, product_type }) =>
          exchange === instrument.ExchangeSegment &&
          scrip_token === instrument.nToken &&
          product_type === product,
      )
    const valued = (...one: Parameters<typeof rowOf>) => {
      const row = rowOf(...one)
      return row && positions.live.valuationOf(row)
    }
    // The prices come through the broadcast socket.
    await vi.waitFor(() => {
      const shown = ledger.map((one) => Number(positions.live.tickOf(rowOf('expiry', one)!).LTP))
      expect(shown).toEqual(ledger.map(({ instrument }) => prices.last(instrument)))
    }, 15_000)

    let total = 0
    for (const one of ledger) {
      const { instrument, carried, bought, sold } = one
      const name = `${instrument.ExchangeSegment} ${instrument.sSymbol} ${one.product}`
      const { booked, open } = gainOf(one)
      const overall = valued('expiry', one)!
      // The gateway rounds the buy and the sell value to the paisa.
      expect(Math.abs(overall.mtm - booked - open), name).toBeLessThan(0.025)
      total += booked + open
      if (carried) {
        const sinceOpening = gainOf({ ...one, carriedAt: one.openedAt })
        expect(overall.actual_mtm, name).toBeCloseTo(sinceOpening.booked + sinceOpening.open, 1)
        continue
      }
      // The split uses the average prices, which the gateway rounds to the price's last digit.
      const digit = /CUR/.test(instrument.sInstrumentName) ? 0.0001 : 0.01
      const tolerance = valueOf(instrument, bought + sold, digit / 2) + 0.025
      const today = valued('daily', one)!
      expect(Math.abs(today.realizedGL - booked), name).toBeLessThan(tolerance)
      expect(Math.abs(today.unrealizedGL - open), name).toBeLessThan(tolerance)
    }
    expect(positions.profitOf('expiry')!.mtm).toBeCloseTo(total, 1)
    page.lifespan.finish()
  },
)

test.each([
  [3, false],
  [4, true],
  [5, true],
])('after random trading (seed %i, interoperability %s) a square-off leaves all flat', async (seed, on) => {
  await cause('reset')
  await cause('interoperability', { on })
  await cause('client', { userId: 'ZOLT01', cash: 1e10 })
  await cause('scenario', { userId: 'ZOLT01', name: 'positions' })
  await configure()
  await logIn('ZOLT01')
  await writeSlicingSwitch(c.C_V_NSE_DERIVATIVES, true)
  await tradeAtRandom(seed, traded())
  const { positions: ledger } = clients.find('ZOLT01')!.ledger
  /** The broker's open positions. With interoperability, shares and currencies are netted across the exchanges. */
  function openPositions() {
    const sums = new Map<string, number>()
    for (const one of ledger) {
      const { instrument, product } = one
      const isNetted = on && (isShare(instrument) || /CUR/.test(instrument.sInstrumentName))
      const listing = isNetted ? '' : `${instrument.ExchangeSegment} ${instrument.nToken}`
      const name = `${product} ${instrument.sSymbol} ${listing}`
      sums.set(name, (sums.get(name) ?? 0) + netQuantity(one))
    }
    return [...sums].filter(([, quantity]) => quantity).map(([name, quantity]) => `${name} ${quantity}`)
  }
  const before = openPositions()
  expect(before.length).toBeGreaterThan(20)

  const handOver = vi
    .spyOn(squareOffOrders, 'go')
    .mockClear()
    .mockImplementation(() => {})
  const host = make(Orders)
  host.positions.netpositionSelection = 'expiry'
  await host.positions.actions.squareOffAllOrders()
  expect(!!host.positions.book.data?.interop).toBe(on)
  squareOffOrders.put(handOver.mock.lastCall![0])
  const page = make(SquareoffOrdersPage)
  page.onCreate()
  page.lifespan.enter()
  await vi.waitFor(
    () => expect(page.netPositionData.every(({ position }) => page.tickOf(position).hasQuote)).toBe(true),
    15_000,
  )
  page.selectAllOrders(true)
  await page.confirm()
  await page.squareOffAllOrders()
  page.lifespan.finish()
  expect(page.outcome?.entries.filter(({ state }) => state !== 'accepted')).toEqual([])
  // The book may be too thin for a big order, which then takes the rest a little later.
  await vi.waitFor(
    () => expect(openPositions()).toEqual(before.filter((name) => /^(COVER|BRACKET) /.test(name))),
    15_000,
  )

  await host.positions.actions.squareOffAllOrders()
  host.lifespan.finish()
  expect(handOver).toHaveBeenCalledOnce()
  expect(shortToast).toHaveBeenLastCalledWith('No positions available for square off')
})

test("the broker takes the conversion of a bracket order's position", async () => {
  await cause('reset')
  await configure()
  await logIn('ZOLT01')
  const { orders, positions: ledger } = clients.find('ZOLT01')!.ledger
  const order = orders.map(orderRow).find(({ product_type }) => product_type === 'BRACKET')!
  await vi.waitFor(() => expect(g.isRedisConnected).toBe(true), 15_000)
  const page = make(Orders)
  page.positions.convertBracketOrderPosition(order as BracketOrder)
  await page.positions.conversion.confirmBracketOrder()
  await vi.waitFor(
    () => expect(toast.mock.lastCall?.[0]).toBe('Position conversion for LT is successful.'),
    15_000,
  )
  await vi.waitFor(() => expect(page.positions.book.state).toBe('ready'), 15_000)
  page.lifespan.finish()
  const held = ledger.filter(({ instrument }) => instrument.sSymbol === order.symbol)
  expect(held.map((one) => `${one.product} ${netQuantity(one)}`)).toEqual(['BRACKET 0', 'DELIVERY 5'])
})
