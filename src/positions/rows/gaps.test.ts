import { beforeEach, expect, test } from 'vitest'
import { legsOf } from '@/account/legs'
import { buildPositions, maySquareOff, type Position } from '@/account/position'
import { clsConstants as c } from '@/core/constants'
import type { NetPositionRow } from '@/services'
import { netPosition } from '@/services/records/positions'
import { withGaps } from '@/services/testing/gaps'
import { closingOrderOf, createOrdersRequest, planOrder } from '../square-off/closing-order'
import { row, signIn } from '../testing/positions'
import { sumCarriedValues, sumProfit, sumValues } from './totals'
import { valuePosition } from './valuation'

beforeEach(() => signIn())

const future = { exchange: 'NSE_FO', instrument: 'FUTIDX', series: '', daily_or_expiry: 'EXPIRY' } as const
const ratios = { price_num: 1, price_den: 1, gen_num: 1, gen_den: 1 }
const positions: [string, NetPositionRow][] = [
  ['a share', row('A', 10)],
  ['a short share', row('A', -10)],
  [
    'a carried future',
    row('N', 100, 22_000, { ...future, cf_buy_value: '2190000.00', cf_net_price: '21900.00' }),
  ],
  [
    'gold',
    row('GOLDM', 2, 62_310, {
      exchange: 'MCX_FO',
      instrument: 'FUTCOM',
      series: '',
      market_lot: 10,
      ...ratios,
    }),
  ],
  [
    'dollars',
    row('USDINR', 2, 83, {
      exchange: c.C_S_NSX_DERV_API,
      instrument: 'FUTCUR',
      series: '',
      market_lot: 1000,
      reference_rate: 1,
    }),
  ],
  [
    'euros in dollars',
    row('EURUSD', 2, 1.1, {
      exchange: c.C_S_NSX_DERV_API,
      instrument: 'FUTCUR',
      series: '',
      market_lot: 1000,
      reference_rate: 830_000_000,
    }),
  ],
]

const isUnknown = (figure: unknown) =>
  typeof figure === 'object' || figure === undefined || Number.isNaN(figure)

/** All figures and the order that closes the position, by name. */
function figuresOf(one: Position, price: string) {
  const value = (row: Position) => valuePosition(row, price)
  const legs = maySquareOff(one) ? legsOf(one, { ordinary: { daily: [one], expiry: [one] } }) : []
  const plan = legs.map((leg) => planOrder(closingOrderOf(leg, true), false))
  const [order] = createOrdersRequest(plan, () => price)
  const sums = {
    ...sumValues([one]),
    carried: sumCarriedValues([one]).net,
    all: sumProfit([one], value)?.mtm,
  }
  return Object.entries({ ...value(one), ...sums, ...order, ...order?.scrip_info })
}

test.each(positions)('of %s a gap takes figures away, and never changes one', (_, whole) => {
  const read = (row: object) => Object.values(buildPositions([netPosition(row)], 0)).flat()
  const price = String(Number(whole.avg_buy_price || whole.avg_sell_price) * 1.01)
  const right = Object.fromEntries(figuresOf(read(whole)[0]!, price))
  const faults: string[] = []
  for (const [gap, odd] of withGaps(whole)) {
    const rows = read(odd)
    if (!rows.length) faults.push(`${gap}: the row has vanished`)
    for (const [name, figure] of rows.flatMap((one) => figuresOf(one, price)))
      if (!isUnknown(figure) && figure !== right[name])
        faults.push(`${gap}: ${name} is ${String(figure)}, not ${String(right[name])}`)
  }
  expect(faults).toEqual([])
})
