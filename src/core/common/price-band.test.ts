import { beforeEach, expect, test } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { g, type PriceBand } from '@/core/state'
import { CommonMethods } from '.'

const band = (changes: Partial<PriceBand> = {}): PriceBand => ({
  market_segment_id: 1,
  instrument_type: 'EQUITIES',
  scrip_instrument: 'ALL',
  symbol: '',
  symbol_wise: 0,
  lower_ltp: 0,
  higher_ltp: 1e9,
  additional_validation_for: '',
  validation_type: 'PERCENTAGE',
  worst_price_range: 500,
  favourable_price_range: 0,
  alert_type: 'RESTRICTIVE',
  ...changes,
})

const usual = {
  segment: 1,
  kind: 'STOCK',
  instrument: 'EQUITIES',
  type: 'RL',
  side: 'BUY',
  last: 100 as number | string,
  price: 105.05 as number | string,
  locator: '100',
  product: 'DELIVERY',
  trigger: '',
}
type Order = Partial<typeof usual>

/** An order for INFY, which closed at 90. */
function check(bands: PriceBand[], order: Order) {
  const { segment, kind, instrument, type, side, last, price, locator, product, trigger } = {
    ...usual,
    ...order,
  }
  g.arrLTPPriceBandMaster = bands
  const scrip = [segment, 'INFY', kind, instrument] as const
  return CommonMethods.validateLTPPriceBand(
    ...scrip,
    type,
    side,
    last,
    90,
    price,
    last,
    locator,
    product,
    trigger,
  )
}

beforeEach(() => {
  g.ExchManager = { returnPrecisionForPrice: () => 2 } as unknown as typeof g.ExchManager
  g.dMsgMaster.Add('OE123', 'Really above {0}?')
  g.dMsgMaster.Add('OE125', 'Above {0}, at most {0}')
  g.dMsgMaster.Add('OE126', 'Below {0}, at least {0}')
})

test('a price exactly on its limit is inside, at every last price', () => {
  for (let paise = 1000; paise < 50_000; paise += 20) {
    const [last, upper, lower] = [100, 105, 95].map((percent) => ((paise * percent) / 10_000).toFixed(2))
    expect(check([band()], { last, price: upper }).valid, last).toBe(true)
    expect(check([band()], { last, price: lower, side: 'SELL' }).valid, last).toBe(true)
  }
})

const above = 'Above 105.00, at most 105.00'
const below = 'Below 95.00, at least 95.00'
const futures = { market_segment_id: 2, instrument_type: 'FUT' }
const future = { segment: 2, instrument: 'FUTSTK' }
const cover = { product: 'COVER', price: 100, trigger: '94' }

test.each<[string, PriceBand[], Order, string]>([
  ['a buyer pays too much', [band()], {}, above],
  ['a master row without a locator counts in paise', [band()], { locator: '0' }, above],
  ['a buyer bids low', [band()], { price: 1 }, ''],
  ['and that side has a limit too', [band({ favourable_price_range: 500 })], { price: 1 }, below],
  ['a seller asks too little', [band({ validation_type: 'FLAT_PRICE' })], { side: 'SELL', price: 94 }, below],
  ['a stop-loss order', [band()], { type: 'SL' }, `Trigger ${above}`],
  ['without a trade the close is the measure', [band()], { last: 0 }, 'Above 94.50, at most 94.50'],
  ['a limit of 105.1155', [band()], { last: 100.11, price: 106 }, 'Above 105.11, at most 105.11'],
  ['a limit of 95.1045', [band()], { last: 100.11, price: 95, side: 'SELL' }, 'Below 95.11, at least 95.11'],
  ['the band is for other prices', [band({ lower_ltp: 10001 })], {}, ''],
  ['a market order', [band()], { type: 'RL-MKT' }, ''],
  [
    'under a band for those',
    [band(), band({ additional_validation_for: 'RL-MKT' })],
    { type: 'RL-MKT' },
    above,
  ],
  [
    'own bands hide the general ones',
    [band(), band({ symbol: 'INFY', symbol_wise: 1, higher_ltp: 1 })],
    {},
    '',
  ],
  ['those of another share do not count', [band({ symbol: 'TCS', symbol_wise: 1 })], {}, ''],
  ['a future', [band(futures)], future, above],
  ['under a band for the whole segment', [band({ ...futures, instrument_type: '' })], future, above],
  ['under one that names no instruments', [band({ ...futures, instrument_type: undefined })], future, ''],
  ['under a band for indices', [band({ ...futures, scrip_instrument: 'INDEX' })], future, ''],
  ['spot goods', [band({ market_segment_id: c.C_V_BSECOMM_SPOT })], { segment: c.C_V_BSECOMM_SPOT }, ''],
  ['the stop of a cover order', [band()], cover, ''],
  ['under a band for those', [band({ additional_validation_for: 'SL' })], cover, `SL Trigger ${below}`],
  [
    'both legs',
    [band({ additional_validation_for: 'SL' })],
    { ...cover, price: 106 },
    `${above}<br />SL Trigger ${below}`,
  ],
])('%s', (_name, bands, order, errorMsg) =>
  expect(check(bands, order)).toEqual({ valid: !errorMsg, isRestrictive: !!errorMsg, errorMsg }),
)

test('an informative band lets the client go on', () =>
  expect(check([band({ alert_type: 'INFORMATIVE' })], {})).toEqual({
    valid: false,
    isRestrictive: false,
    errorMsg: 'Really above 105.00?',
  }))
