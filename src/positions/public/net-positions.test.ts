// @vitest-environment happy-dom
import { describe, expect, test, vi } from 'vitest'
import { watchEffect } from 'vue'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { orderMessage } from '@/feed/messages/message-types'
import type { Criteria } from '../filter/criteria'
import * as totals from '../rows/totals'
import { gateway, host, opened, pass, reads } from '../testing/host'
import { inBothLists, onTwoExchanges, publishQuote, row, signIn } from '../testing/positions'
import type { NetPositions } from './net-positions'

const symbols = (positions: NetPositions) => positions.list.data?.map(({ symbol }) => symbol).join(' ')
const chips = ({ filter }: NetPositions) => filter.chips.map(({ text }) => text)
const stored = async () =>
  JSON.parse((await LocalStorageService.getItem<string>(c.LOCAL_STORAGE_PORTFOLIO_FILTER))!) as unknown

async function choose({ filter }: NetPositions, criteria: Criteria, [min, max] = ['', '']) {
  filter.showFilterForNetposition()
  Object.assign(filter.tempPosition, criteria)
  Object.assign(filter, { minDaysPandLPosition: min, maxDaysPandLPosition: max })
  await filter.apply()
}

describe('loading', () => {
  test.each([
    ['a broken connection', () => Promise.reject(new Error('offline'))],
    ['a refusal', () => Promise.resolve({ status: 'error' })],
  ])('%s is a failure, and rows that were loaded stay', async (_, failure) => {
    const positions = await opened([row('A', 10)])
    reads.mockImplementation(failure)
    await positions.getNetPositionData()
    expect([positions.list.state, symbols(positions)]).toEqual(['failed', 'A'])

    signIn('NEW')
    const first = await opened([])
    expect([first.list.state, first.list.data, first.profitOf('daily')]).toEqual([
      'failed',
      undefined,
      undefined,
    ])
  })

  test('the cached rows show first, and a slow reply does not replace a later one', async () => {
    const { positions } = host()
    let reply!: () => void
    reads.mockResolvedValueOnce({ status: 'success', data: [row('CACHED', 1)] })
    reads.mockReturnValueOnce(
      new Promise((done) => (reply = () => done({ status: 'success', data: [row('OLD', 1)] }))),
    )
    const slow = positions.getNetPositionData()
    await pass()
    expect(symbols(positions)).toBe('CACHED')
    gateway.ordinary = [row('NEW', 1)]
    await positions.read()
    reply()
    await slow
    expect(symbols(positions)).toBe('NEW')
  })

  test('the portfolio combines exchanges only for a user who may trade on both', async () => {
    g.ExchManager.loginAllowed.Add(c.C_V_BSE_CASH, c.C_S_OFF)
    const rows = onTwoExchanges(50, 30)
    expect(symbols(await opened(rows))).toBe('TWO TWO')
    expect(symbols(await opened(rows, { host: 'orders' }))).toBe('TWO')
  })

  test.each([
    ['are refused', {}, 'ready', 'A'],
    ['are lost on the way', { msg: 'offline', status: 0 }, 'failed', undefined],
  ])('a client of one exchange, when the combined positions %s', async (_, failure, state, shown) => {
    g.ExchManager.loginAllowed.Add(c.C_V_BSE_CASH, c.C_S_OFF)
    g.User.interopSettingDetails = [{ nInteropPreferredCCL: 1 }]
    Object.assign(gateway, { ordinary: [row('A', 10)], interop: Object.assign(new Error(), failure) })
    const { positions } = host()
    await positions.getNetPositionData()
    expect([positions.list.state, symbols(positions)]).toEqual([state, shown])
  })

  test('events reload the positions while the screen is shown', async () => {
    const toast = vi.spyOn(toastservice, 'showWithButton').mockReturnValue(undefined)
    const { page, positions } = host()
    const send = (MessageType: string) =>
      g.pubsub.publish('ONLINE_TRANS_MESSAGE', orderMessage({ MessageType, Symbol: 'A', Reason: '' }))
    await positions.getNetPositionData()
    reads.mockClear()

    send('POS_CONV')
    await pass(1500)
    expect(toast.mock.calls[0]![0]).toBe('Position conversion for A is successful.')
    for (const type of ['ORDER', 'TRADE', 'TRADE']) send(type)
    await pass(1500)
    // The conversion at once and when the holdings have it too, then the trades.
    expect(reads).toHaveBeenCalledTimes(3)

    send('TRADE')
    page.lifespan.leave()
    send('POS_CONV')
    await pass(2000)
    expect([reads.mock.calls.length, toast.mock.calls.length]).toEqual([3, 1])
    page.lifespan.enter()
    send('TRADE')
    await pass(1000)
    expect(reads).toHaveBeenCalledTimes(4)
  })
})

describe('totals', () => {
  test('there is no profit before the first price; one quote moves both products and a combined row', async () => {
    const { ordinary, interop } = onTwoExchanges(50, 30)
    const delivery = row('TWO', 10, 90, { product_type: 'DELIVERY' })
    const positions = await opened({ ordinary: [...ordinary, delivery], interop: [...interop, delivery] })
    expect(positions.profitOf('daily')).toBeUndefined()
    publishQuote('TWO', '0.00', 'NSE_EQ', '101.00')
    await pass()
    expect(positions.profitOf('daily')?.mtm).toBe(80 * 2 + 10 * 11)
  })

  test('a total tells how many rows it leaves out for want of a price', async () => {
    const positions = await opened([row('A', 10), row('B', 10)])
    publishQuote('A', '101.00')
    await pass()
    expect(positions.profitOf('daily')).toMatchObject({ mtm: 10, unpriced: 1 })
    publishQuote('B', '90.00')
    await pass()
    expect(positions.profitOf('daily')).toMatchObject({ mtm: -90, unpriced: 0 })
  })

  test('rows that have left the list are no longer counted', async () => {
    const positions = await opened([row('A', 100)])
    publishQuote('A', '103.00')
    await pass()
    gateway.ordinary = [row('A', 100, 100, { product_type: 'DELIVERY' })]
    for (let refresh = 0; refresh < 3; refresh++) await positions.getNetPositionData()
    expect(positions.profitOf('daily')).toMatchObject({ mtm: 300, unrealizedGL: 300 })
  })

  test('a filter narrows the traded values only, a segment the profit too', async () => {
    const gold = row('G', 1, 500, { exchange: c.C_S_BSE_COMM_API, instrument: 'FUTCOM' })
    const positions = await opened(
      inBothLists(row('A', 10), row('B', 10, 100, { product_type: 'DELIVERY' }), gold),
    )
    const { summary, filter } = positions
    for (const token of 'AB') publishQuote(token, '101.00')
    publishQuote('G', '507.00', gold.exchange)
    await pass()
    await choose(positions, { productType: 'DELIVERY' })
    expect([summary.valuesOf('ALL')?.buy, positions.profitOf('daily')?.mtm]).toEqual([1000, 27])
    expect(summary.profitLines('EQUITY').map(({ value }) => value)).toEqual(['₹0.00', '₹20.00'])
    await filter.clearPositionFilter()
    await filter.onSegmentChange('Commodity')
    expect([symbols(positions), positions.profitOf('daily')?.mtm]).toEqual(['G', 7])
    expect(chips(positions)).toEqual(['Segment : Commodity'])
    await choose(positions, { productType: 'DELIVERY' })
    await filter.onSegmentChange('Equity')
    await filter.chips[0]!.clear()
    expect(chips(positions)).toEqual(['Segment : Equity'])
  })

  test('only the portfolio counts a carried future at its opening price, and only under "All"', async () => {
    const future = { exchange: 'NSE_FO', instrument: 'FUTIDX', daily_or_expiry: 'EXPIRY' } as const
    const rows = [row('N', 100, 22_000, { ...future, cf_buy_value: 2_190_000 })]
    const [portfolio, orders] = [await opened(rows), await opened(rows, { host: 'orders' })]
    portfolio.netpositionSelection = orders.netpositionSelection = 'expiry'
    expect(portfolio.summary.valuesOf('ALL')).toEqual({ buy: 2_190_000, sell: 0, net: -2_190_000 })
    for (const values of [portfolio.summary.valuesOf('FAO'), orders.summary.valuesOf('ALL')])
      expect(values).toEqual({ buy: 2_200_000, sell: 0, net: 2_200_000 })

    publishQuote('N', '22050.00', 'NSE_FO')
    await pass()
    const { summary } = portfolio
    const lines = [summary.valueLines('FAO')[0], summary.profitLines('FAO')[0], summary.cardLines[0]]
    expect(lines.map((line) => line?.value)).toEqual(['₹2200000.00', '₹5000.00', '₹5,000.00'])
  })

  test("after an hour's ticks the totals equal the rows to the paisa, and were added once a frame", async () => {
    let seed = 7
    const random = (below: number) => (seed = (seed * 48_271) % 2_147_483_647) % below
    const held = Array.from({ length: 200 }, () => {
      const paise = 10_000 + random(300_000)
      return { quantity: random(999) - 499 || 1, openedAt: paise, last: paise }
    })
    const positions = await opened(held.map((one, at) => row(`S${at}`, one.quantity, one.openedAt / 100)))
    held.forEach(({ last }, at) => publishQuote(`S${at}`, (last / 100).toFixed(2)))
    await pass()

    const sums = vi.spyOn(totals, 'sumProfit')
    let shown: totals.Profit | undefined
    const views = [1, 2].map(() => watchEffect(() => void (shown = positions.profitOf('daily'))))
    // One frame for each second of the hour, in which a quarter of the scrips trade.
    for (let frame = 0; frame < 3600; frame++) {
      for (let tick = 0; tick < 50; tick++) {
        const at = random(200)
        held[at]!.last += random(41) - 20
        publishQuote(`S${at}`, (held[at]!.last / 100).toFixed(2))
      }
      await pass(20)
    }
    for (const stop of views) stop()

    const paise = held.reduce((sum, { quantity, openedAt, last }) => sum + quantity * (last - openedAt), 0)
    const ofRows = positions.shownRows.daily.map((one) =>
      Math.round(positions.live.valuationOf(one)!.mtm * 100),
    )
    expect([shown?.mtm, shown?.totalGL]).toEqual([paise / 100, paise / 100])
    expect(ofRows.reduce((sum, one) => sum + one)).toBe(paise)
    expect(sums).toHaveBeenCalledTimes(1 + 3600)
  })
})

describe('sort and filter', () => {
  const rows = [
    row('B', 100, 95),
    row('FLAT', 0, 0, { sell_value: 70 }),
    row('A', 90, 101, { product_type: 'DELIVERY' }),
    row('NOPRICE', -5, 100, { exchange: 'BSE_EQ' }),
  ]

  test.each<[Criteria, [string, string], string]>([
    [{ sortalpha: 'desc' }, ['', ''], 'NOPRICE FLAT B A'],
    [{ sortalpha: 'CMVLowToHigh' }, ['', ''], 'FLAT A B NOPRICE'],
    [{ sortalpha: 'QtyLowToHigh' }, ['', ''], 'NOPRICE FLAT A B'],
    [{ daysPandL: { sort: 'desc' } }, ['', ''], 'B FLAT A NOPRICE'],
    [{ daysPandL: { sort: 'asc' }, sortalpha: 'OpenToClose' }, ['', ''], 'A B NOPRICE FLAT'],
    [{}, ['70', '499'], 'FLAT'],
    [{ sortPosition: 'open', exchangeType: 'NSE' }, ['', ''], 'B A'],
    [{ sortPosition: 'close' }, ['', ''], 'FLAT'],
  ])('%j with the amounts %j shows %s once the prices have come', async (criteria, range, expected) => {
    const positions = await opened(rows)
    await choose(positions, criteria, range)
    for (const token of ['A', 'B', 'FLAT']) publishQuote(token, '100.00')
    await pass()
    expect(symbols(positions)).toBe(expected)
  })

  test("both screens share a user's criteria, and clearing them leaves those of other users", async () => {
    await choose(await opened(rows), { productType: 'DELIVERY', segment: 'Equity' })
    signIn('B2')
    const other = await opened(rows)
    expect(chips(other)).toEqual([])
    await choose(other, { sortalpha: 'asc' })
    const ofOther = { filterId: 'B2', filter: { sortalpha: 'asc', filterCount: 1 } }

    signIn()
    expect(chips(await opened(rows))).toEqual(['Product Type : Delivery', 'Segment : Equity'])
    const orders = await opened(rows, { host: 'orders' })
    expect([chips(orders), symbols(orders), orders.selectedSegment]).toEqual([
      ['Product Type : Delivery'],
      'A',
      'All',
    ])
    await orders.filter.chips[0]!.clear()
    expect([await stored(), orders.list.data?.length]).toEqual([[ofOther], 4])

    await orders.filter.onSegmentChange('Commodity')
    expect([chips(orders), orders.list.data?.length]).toEqual([[], 0])
  })

  test('a choice that was not applied is not applied by removing a chip', async () => {
    const positions = await opened(rows)
    await choose(positions, { sortalpha: 'asc', sortPosition: 'open' })
    positions.filter.showFilterForNetposition()
    positions.filter.setPositionFilter('productType', 'DELIVERY')
    positions.filter.sortFilterPopupPosition = false
    await positions.filter.removePositionFilter('sortPosition')
    expect(chips(positions)).toEqual(['Alphabetically : A-Z'])
  })

  test('a combined segment drops the exchange filter, and hides nothing once interoperability is off', async () => {
    const { ordinary, interop } = onTwoExchanges(50, 30)
    const positions = await opened({ ordinary: inBothLists(...ordinary), interop: inBothLists(...interop) })
    expect(positions.segmentList).toEqual(['All', 'All Combined', 'EQ Combined'])
    await choose(positions, { segment: 'All', exchangeType: 'BSE' })
    await positions.filter.onSegmentChange('EQ Combined')
    expect([chips(positions), positions.list.data![0]!.net_quantity]).toEqual([['Segment : EQ Combined'], 80])
    signIn()
    expect(symbols(await opened(ordinary))).toBe('TWO TWO')
  })
})
