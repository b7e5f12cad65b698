import { beforeEach, expect, test } from 'vitest'
import { legsOf } from '@/account/legs'
import { clsConstants as c } from '@/core/constants'
import type { NetPositionRow } from '@/services'
import { bookOf, onTwoExchanges, position, row, signIn } from '../testing/positions'
import { sumCarriedValues, sumProfit, sumValues } from './totals'
import { valuePosition, type Valuation } from './valuation'

beforeEach(() => signIn())

const future = { exchange: 'NSE_FO', instrument: 'FUTIDX', daily_or_expiry: 'EXPIRY' } as const
const contract = (exchange: string, market_lot: number, buy_value: number) => ({
  exchange,
  instrument: 'FUTCOM',
  market_lot,
  buy_value,
})

test.each<[string, NetPositionRow, string, Partial<Valuation>]>([
  ['a short position loses on a rise', row('A', -50), '110', { mtm: -500, permtm: -10, CMV: -5500 }],
  ['a price below a rupee has its percentage', row('A', 100, 0.5), '0.60', { mtm: 10, permtm: 20 }],
  [
    'a flat position is realised',
    row('A', 10, 100, { net_quantity: 0, sell_quantity: 10, avg_sell_price: 103, sell_value: 1030 }),
    '50',
    { mtm: 30, permtm: 0, realizedGL: 30, unrealizedGL: 0 },
  ],
  [
    'a short position that was partly bought back',
    row('A', -10, 100, { net_quantity: -6, buy_quantity: 4, avg_buy_price: 95, buy_value: 380 }),
    '102',
    { mtm: 8, realizedGL: 20, unrealizedGL: -12 },
  ],
  [
    'an average price that is rounded does not change the profit',
    row('A', 120, 147.97, { buy_value: 17_756.2 }),
    '147.90',
    { mtm: -8.2, unrealizedGL: -8.2 },
  ],
  [
    'a future opened today has no actual profit',
    row('N', 50, 22_000, future),
    '22010',
    { mtm: 500, actual_mtm: 0 },
  ],
  [
    'a carried future has',
    row('N', 100, 22_000, { ...future, cf_buy_value: '2190000.00', cf_net_price: '21900.00' }),
    '22010',
    { mtm: 1000, actual_mtm: 11_000, actualpermtm: 0.5 },
  ],
  [
    'a carried share has none',
    row('A', 10, 100, { daily_or_expiry: 'EXPIRY', cf_buy_value: 900, cf_net_price: 90 }),
    '110',
    { mtm: 100, actual_mtm: 0 },
  ],
  [
    'a short future that has gained, at its opening price',
    row('N', -50, 100, { ...future, cf_sell_value: 10_000, cf_buy_value: 4500, cf_net_price: 100 }),
    '100',
    { actual_mtm: 500, actualpermtm: 5 },
  ],
  [
    'a carried future that is flat',
    row('N', 0, 0, { ...future, cf_buy_value: 10_000, cf_sell_value: 11_000 }),
    '100',
    { actual_mtm: 1000, actualpermtm: 10 },
  ],
  [
    'a carried future that was sold today, whose sale is not among the carried values',
    row('N', 0, 0, { ...future, sell_value: 11_000, cf_buy_value: 10_000, cf_sell_value: '0.00' }),
    '100',
    { actual_mtm: 1000, actualpermtm: 10 },
  ],
  [
    'no percentage without a cost',
    row('N', 0, 0, { ...future, cf_buy_value: '0.00', cf_sell_value: 500 }),
    '100',
    { actual_mtm: 500, actualpermtm: 0 },
  ],
  [
    'NCDEX counts units',
    row('GUAR', 50, 5342, contract(c.C_S_NCDEX_DERV_API, 50, 267_100)),
    '5352',
    { mtm: 500, unrealizedGL: 500 },
  ],
  [
    'BSE commodities count lots, and missing ratios are 1',
    row('GOLDM', 1, 62_310, contract(c.C_S_BSE_COMM_API, 10, 623_100)),
    '62410',
    { mtm: 1000, unrealizedGL: 1000 },
  ],
  [
    'so does ICEX',
    row('D', 2, 100, contract(c.C_S_ICEX_DERV_API, 10, 2000)),
    '101',
    { mtm: 20, unrealizedGL: 20 },
  ],
  [
    'a reference rate converts both figures',
    row('EURUSD', 1, 1.1, { ...contract(c.C_S_NSX_DERV_API, 1000, 91_300), reference_rate: 830_000_000 }),
    '1.11',
    { mtm: 830, unrealizedGL: 830 },
  ],
])('%s', (_, gatewayRow, price, expected) => {
  expect(valuePosition(position(gatewayRow), price)).toMatchObject(expected)
})

test.each(['', '0.00'])('a price of "%s" gives no profit or loss', (price) => {
  expect(valuePosition(position(row('A', 10)), price)).toBeUndefined()
})

test('the percentage of a sum counts what short positions were sold for', () => {
  const rows = [row('LONG', 50, 100), row('SHORT', -50, 100)].map(position)
  const profit = sumProfit(rows, (one) => valuePosition(one, one.symbol === 'LONG' ? '110' : '90'))
  expect([profit?.mtm, profit?.permtm]).toEqual([1000, 10])
})

test('carried values count at their opening price, and a zero in any spelling is none', () => {
  const rows = [
    row('N', 100, 22_000, { ...future, cf_buy_value: '2190000.00' }),
    ...[0, '0', '0.00'].map((cf_buy_value) => row('A', 100, 144, { cf_buy_value })),
  ].map(position)
  expect(sumCarriedValues(rows)).toEqual({ buy: 2_233_200, sell: 0, net: -2_233_200 })
  expect(sumValues(rows)).toEqual({ buy: 2_243_200, sell: 0, net: 2_243_200 })
})

test.each<[number, number, number, string[]]>([
  [50, 30, 80, ['NSE 50 @ 100', 'BSE 30 @ 101']],
  [-50, -30, -80, ['NSE -50 @ 100', 'BSE -30 @ 101']],
  [120, -20, 100, ['NSE 100 @ 99']],
  [20, -100, -80, ['BSE -80 @ 99']],
  [0, 40, 40, ['BSE 40 @ 101']],
  [20, -20, 0, []],
  [50, 30, 100, []],
  [50, 0, 80, []],
])('%i on NSE and %i on BSE, combined as %i, have the legs %j', (onNse, onBse, combined, expected) => {
  const rows = onTwoExchanges(onNse, onBse, combined)
  const book = bookOf([...rows.ordinary, { ...rows.ordinary[0]!, product_type: 'DELIVERY' }], rows.interop)
  const legs = legsOf(book.interop!.daily[0]!, book)
  expect(legs.map((leg) => `${leg.displayExchange} ${leg.net_quantity} @ ${leg.net_price}`)).toEqual(expected)
  expect(book.ordinary.daily.map((one) => one.net_quantity)).toEqual([onNse, onBse, onNse])
})
