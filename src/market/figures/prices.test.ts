import { describe, expect, test } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { clsTradingMethod as trading } from '..'

describe('scaled prices', () => {
  test.each([
    ['RELIANCE on NSE', c.C_V_NSE_CASH, '100', '250075', '2500.75'],
    ['its locator does not count', c.C_V_NSE_CASH, '10000', '250', '2.50'],
    ['USDINR, internal id', c.C_V_NSX_DERIVATIVES, '0', 832525000, '83.2525'],
    ['USDINR, mapped id', c.C_V_MAPPED_NSX_DERIVATIVES, 0, 832525000, '83.2525'],
    ['USDINR on BSE, internal id', c.C_V_BSECDX_DERIVATIVES, 0, 832500000, '83.2500'],
    ['USDINR on BSE, mapped id', c.C_V_MAPPED_BSECDX_DERIVATIVES, 0, 832500000, '83.2500'],
    ['currency on MSX', c.C_V_MSX_DERIVATIVES, '0', '250', '0.0250'],
    ['GOLD on MCX', c.C_V_MAPPED_MCX_DERIVATIVES, '100', 6000000, '60000.00'],
    ['MCX with finer prices', c.C_V_MAPPED_MCX_DERIVATIVES, '10000', 250, '2.5000'],
    ['BFX', c.C_V_BFX_DERIVATIVES, '1000', 125, '0.13'],
    ['no price', c.C_V_NSX_DERIVATIVES, '0', '', '0.00'],
  ])('%s: segment %i, locator %s, %s → %s', (_, segment, locator, price, rupees) => {
    expect(trading.ConvertToRe(price, segment, locator)).toBe(rupees)
  })

  // Alerts are written with one id of the segment and read with the other.
  test.each([
    [c.C_V_NSE_CASH, c.C_V_MAPPED_NSE_CASH, '2500.75'],
    [c.C_V_NSX_DERIVATIVES, c.C_V_MAPPED_NSX_DERIVATIVES, '83.2525'],
    [c.C_V_BSECDX_DERIVATIVES, c.C_V_MAPPED_BSECDX_DERIVATIVES, '83.2500'],
    [c.C_V_MCX_DERIVATIVES, c.C_V_MAPPED_MCX_DERIVATIVES, '60000.00'],
    [c.C_V_NSECOMM_DERIVATIVES, c.C_V_MAPPED_NSECOMM_DERIVATIVES, '71234.00'],
  ])('a price of segment %i comes back from its mapped id %i', (id, mapped, rupees) => {
    expect(trading.convertToRupees(trading.convertRupeesToPaisa(rupees, id, 0), mapped, 0)).toBe(rupees)
  })

  test('halves of a paisa go up', () => {
    expect([0.025, -0.025].map((rupees) => trading.convertRupeesToPaisa(rupees, 1, 0))).toEqual([3, -2])
    expect(['undefined', '0', 100].map((locator) => trading.calculateFinalPrice('17.85', locator))).toEqual([
      1785, 1785, 1785,
    ])
  })
})

test.each([
  ['quoteDecimals', 'NSE cash', '100', c.C_V_MAPPED_NSE_CASH, 2],
  ['quoteDecimals', 'NSE currency', '10000000', c.C_V_MAPPED_NSX_DERIVATIVES, 4],
  ['quoteDecimals', 'NSE commodity', '10000', c.C_V_MAPPED_NSECOMM_DERIVATIVES, 2],
  ['quoteDecimals', 'MSX cash', '0', c.C_V_MAPPED_MSX_CASH, 0],
  ['GetPriceFormatterWithDLAndMksSegID', 'MSX cash', '0', c.C_V_MAPPED_MSX_CASH, 2],
  ['priceDecimals', 'NSE currency contract', '10000', c.C_V_NSX_SPOT, 4],
  ['priceDecimals', 'NSE currency', '0', c.C_V_NSX_DERIVATIVES, 4],
  ['priceDecimals', 'BFX', '1000', c.C_V_MAPPED_BFX_DERIVATIVES, 3],
] as const)('%s of %s with locator %s', (operation, _, locator, segment, decimals) => {
  expect(trading[operation](locator, segment)).toBe(decimals)
})

test('a currency index has two decimals', () => {
  expect(trading.priceDecimals('10000', c.C_V_NSX_SPOT, c.C_S_INSTRUMENT_INDEX_TEXT)).toBe(2)
})

describe('changes', () => {
  test.each([
    ['105.5', '100', ['+5.50', '(+5.50%)', 'color-positive', 5.5, '5.50']],
    ['99.3', '100', ['-0.70', '(-0.70%)', 'color-negative', -0.7, '-0.70']],
    ['100.004', '100', ['0.00', '(0.00)', '', 0, '0.00']],
    ['5', '0', ['+5.00', '(+0.00%)', 'color-positive', 0, '0.00']],
    ['', '100', ['0.00', '(0.00)', '', 0, '0.00']],
    [0, 100, ['0.00', '(0.00)', '', 0, '0.00']],
    // The sign is the change's, the digits those of the percentage.
    ['-90', '-100', ['+10.00', '(+10.00%)', 'color-positive', -10, '-10.00']],
  ])('from %s against %s', (now, before, texts) => {
    expect(trading.getChangeInRs(now, before, 2, true)).toEqual(texts)
    expect(trading.getChangeInRs(now, before, 2)).toEqual(texts.slice(0, 4))
  })

  test('without brackets, and of open interest', () => {
    expect(trading.getChangeInRswithoutBracket('123.4', '125', 2)).toEqual([
      '-1.60',
      '-1.28%',
      'color-negative',
      -1.28,
    ])
    expect(trading.getOIInPercent('-3.456')).toEqual(['-3.46%', '(-3.46%)', 'color-negative'])
    expect(trading.getOIInPercent('')).toEqual(['0.00', '(0.00)', ''])
  })
})

describe('profit and loss at the last price', () => {
  const value = (
    mapped: number,
    { sell = 0, net = 1, price = 0, lot = 1, buy = 0, rate, ratios = [1, 1, 1, 1] }: Partial<Position>,
  ) => {
    const [genNum = 1, genDen = 1, priceNum = 1, priceDen = 1] = ratios
    return trading.CalculateMTM(sell, net, price, lot, genNum, genDen, priceNum, priceDen, buy, mapped, rate)
  }
  interface Position {
    sell: number | string
    net: number | string
    price: number | string
    lot: number
    buy: number | string
    rate: number
    ratios: number[]
  }

  test.each<[string, number, Partial<Position>, number]>([
    [
      'futures on NSE count units',
      c.C_V_MAPPED_NSE_DERIVATIVES,
      { net: 5, price: 101.5, lot: 50, buy: 500 },
      7.5,
    ],
    [
      'texts are numbers',
      c.C_V_MAPPED_NSE_CASH,
      { sell: '100.50', net: '5', price: '101.5', buy: '500' },
      108,
    ],
    ['MCX counts lots', c.C_V_MAPPED_MCX_DERIVATIVES, { price: 6000, lot: 100, buy: 600000 }, 0],
    [
      'so do commodities on NSE',
      c.C_V_MAPPED_NSECOMM_DERIVATIVES,
      { price: 6010, lot: 100, buy: 600000 },
      1000,
    ],
    ['and on BSE', c.C_V_MAPPED_BSECOMM_DERIVATIVES, { net: -1, price: 6010, lot: 100, sell: 600000 }, -1000],
    [
      'gold is quoted per 10 grams',
      c.C_V_MAPPED_MCX_DERIVATIVES,
      { price: 60100, lot: 1000, buy: 6e6, ratios: [1, 1, 1, 10] },
      10000,
    ],
    ['currency', c.C_V_MAPPED_NSX_DERIVATIVES, { price: 83.25, lot: 10, buy: 830, rate: 1 }, 2.5],
    [
      'in another currency',
      c.C_V_MAPPED_NSX_DERIVATIVES,
      { price: 1.1, lot: 1000, buy: 91300, rate: 832500000 },
      275,
    ],
    [
      'currency without its rate',
      c.C_V_MAPPED_NSX_DERIVATIVES,
      { price: 83.25, lot: 10, buy: 830, rate: 0 },
      2.5,
    ],
    [
      'NCDEX has no lots',
      c.C_V_MAPPED_NCDEX_DERIVATIVES,
      { net: 10, price: 5500, lot: 5, buy: 50000, ratios: [1, 1, 1, 1] },
      5000,
    ],
    ['no price yet', c.C_V_MAPPED_NSE_DERIVATIVES, { price: '', buy: 500 }, 0],
  ])('%s', (_, mapped, position, profit) => {
    expect(value(mapped, position)).toBe(profit)
  })
})

test('numbers for show', () => {
  expect([0.125, 1.005, 1234567.5, -100000].map((value) => trading.formatNumber(value, 2))).toEqual([
    '0.13',
    '1.00',
    '12,34,567.50',
    '-1,00,000.00',
  ])
  expect(trading.formatPrice('1234567.891', 2)).toBe('1234567.89')
  expect(trading.formatToPercentage('12.345')).toBe('12.35 %')
})

test.each([
  [100.074, 0.05, 100.05],
  [100.075, 0.05, 100.1],
  [83.2513, 0.0025, 83.2525],
  [100.07, 0, 100.07],
])('%d to the nearest %d is %d', (price, tick, rounded) => {
  expect(trading.roundNearestPriceTick(price, tick)).toBe(rounded)
})
