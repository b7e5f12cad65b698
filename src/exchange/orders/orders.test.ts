import { describe, expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { clsOrderEntryFormDetl, clsScripDetail, clsScripKey, type ScripMasterRow } from '@/core/records'
import { g } from '@/core/state'
import { quantityForAmount } from './amount'
import { checkOrder, isFilledIn } from './checks'
import { disclosedError, disclosedQuantityOf, minDisclosed, stepDisclosed } from './disclosed'
import { newDraft, pendingOrderOf, type Exits, type OrderDraft, type PendingOrder } from './draft'
import { dayBandOf, downToTick, formatPrice, isOutsideBand, marketPriceOf, stepPrice } from './prices'
import { boxOf, orderQuantityOf, startQuantity, stepBox } from './quantity'
import { bracketRequestOf, changeOf, coverRequestOf, orderRequestOf } from './request'
import { sliceCapOf, sliceRequest, slicingOf } from './slicing'
import { legOfRow, legOfScrip, multilegMarginLegs, scripOfLeg } from './spread-leg'
import { marginLegsOf, marginRequest, orderValueOf } from './value'
import { resultSentence } from './wording'

function scripOf(
  segment: number,
  InstrumentName: string,
  MarketLot: number,
  fields: Partial<clsScripDetail> = {},
) {
  const ExpiryDate = InstrumentName === 'EQUITIES' ? '0' : '26JUN2025'
  const usual = { symbol: 'ACME', InstrumentName, MarketLot, PriceTick: 5, ExpiryDate, OptionType: 'XX' }
  const scrip = Object.assign(new clsScripDetail(), usual, { StrikePrice: '-1' }, fields)
  scrip.scripDet = new clsScripKey(segment, 1)
  scrip.formatScripDisplayName()
  return scrip
}

const share = scripOf(c.C_V_NSE_CASH, 'EQUITIES', 1)
const lotShare = scripOf(c.C_V_NSE_CASH, 'EQUITIES', 10)
const future = scripOf(c.C_V_NSE_DERIVATIVES, 'FUTIDX', 75, { maxSingleTransactionQty: 1800 })
const call = scripOf(c.C_V_NSE_DERIVATIVES, 'OPTIDX', 50, { OptionType: 'CE', StrikePrice: '24000.00' })
const gold = scripOf(c.C_V_MCX_DERIVATIVES, 'FUTCOM', 100)
/** Quoted for 10 g, and sold by the kg. */
const goldCall = scripOf(c.C_V_MCX_DERIVATIVES, 'OPTFUT', 1, { OptionType: 'CE', genNumerator: 100 })
const seed = scripOf(c.C_V_NCDEX_DERIVATIVES, 'FUTCOM', 50)
const inRupees = { symbol: 'USDINR', DecimalLocator: 10000, PriceTick: 25 }
const dollar = scripOf(c.C_V_BSECDX_DERIVATIVES, 'FUTCUR', 1000, inRupees)
const euroCall = scripOf(c.C_V_NSX_DERIVATIVES, 'OPTCUR', 1000, { symbol: 'EURUSD', OptionType: 'CE' })

type Fields = Partial<OrderDraft>
const order = (scrip: clsScripDetail, fields: Fields = {}) =>
  newDraft(scrip, { product: 'INTRADAY', quantity: 1, ...fields })
const limit = (price: string): Fields => ({ priceTab: 'limitPrice', price })
const stop = (trigger: string, price: string): Fields => ({ priceTab: 'slLimitPrice', trigger, price })
const cover: Exits = {
  kind: 'cover',
  stopTrigger: '95',
  stopPrice: '94',
  target: '',
  stopJump: '',
  ltpJump: '',
}
const bracket: Exits = { ...cover, kind: 'bracket', target: '110', stopJump: '1' }
const pending = (quantity: number) => ({ quantity, price: 99.5 }) as PendingOrder

describe('quantities', () => {
  test.each([
    [future, 'Lot', '2', 150],
    [future, 'Quantity', '150', 150],
    [seed, 'Lot', '2', 100],
    [gold, 'Quantity', '300', 3],
    [gold, 'Quantity', '29', 0.29],
    [dollar, 'Quantity', '1000', 1],
    [scripOf(c.C_V_MSX_DERIVATIVES, 'FUTCUR', 1000), 'Quantity', '2000', 2],
    [scripOf(c.C_V_MSX_CASH, 'EQUITIES', 10), 'Quantity', '20', 20],
  ] as const)('%#: the box and the order quantity convert both ways', (scrip, unit, box, quantity) => {
    expect([orderQuantityOf(scrip, unit, box), boxOf(scrip, unit, quantity)]).toEqual([quantity, box])
  })

  test('a handed quantity is never multiplied by the lot', () => {
    expect([1, 0, null, 150].map((handed) => startQuantity(future, handed, false))).toEqual([75, 75, 75, 150])
    expect(startQuantity(future, 0, true)).toBe(0)
  })

  test.each([
    ['Quantity', '100', '75', '150'],
    ['Quantity', '75', '0', '150'],
    ['Quantity', '50', '50', '75'],
    ['Quantity', '0', '', '75'],
    ['Lot', '2', '1', '3'],
  ] as const)('%s %s steps to %s and %s', (unit, box, less, more) => {
    expect([stepBox(future, unit, box, 'minus').box, stepBox(future, unit, box, 'plus').box]).toEqual([
      less,
      more,
    ])
  })

  test.each([
    [order(share), 10000, 2500, 4],
    [order(lotShare), 10000, 2500, 40],
    [order(gold), 10000, 2500, 4],
    [order(call, limit('50')), 10000, 1, 200],
    [order(call, limit('0.50')), 100, 1, 200],
    [order(goldCall, limit('500')), 120_000, 1, 2],
    [order(euroCall, limit('0.01')), 10_000, 900, 11],
    [order(share, { side: 'SELL', product: 'DELIVERY', ...limit('1.10') }), 3.3, 0, 3],
    [order(lotShare, { side: 'SELL', product: 'DELIVERY', ...limit('250') }), 6000, 0, 20],
    [order(share), -5, 2500, 0],
    [order(share), 10000, 0, 0],
  ])('%#: an amount buys whole lots', (draft, amount, fundsPerLot, quantity) => {
    expect(quantityForAmount(draft, amount, fundsPerLot, 0.25)).toBe(quantity)
  })

  test('a price with more decimals than the scrip has is on no tick', () => {
    expect(['100.05', '100.051'].map((price) => checkOrder(order(share, limit(price)))?.field)).toEqual([
      undefined,
      'price',
    ])
  })

  test('the disclosed quantity has a minimum, steps by lots and goes out as the order counts', () => {
    expect(minDisclosed(order(gold, { quantity: 3 }))).toBe(1)
    const error = (disclosed: string) => disclosedError(order(lotShare, { quantity: 100, disclosed }))
    expect(['', '20', '15', '110'].map(error)).toEqual([
      '',
      '',
      'Disclosed Quantity must be multiple of lot size 10',
      'Enter Disclosed Quantity Between min 10-100',
    ])
    const step = (disclosed: string, direction: 'plus' | 'minus') =>
      stepDisclosed(order(lotShare, { quantity: 200, disclosed }), direction).disclosed
    expect([step('', 'plus'), step('20', 'plus'), step('20', 'minus'), step('200', 'plus')]).toEqual([
      '20',
      '30',
      '20',
      '200',
    ])
    expect(disclosedQuantityOf(order(seed, { quantity: 500, disclosed: '2' }))).toBe(100)
  })
})

describe('prices', () => {
  test('a price on a tick stays where it is', () => {
    for (let paise = 5; paise < 30_000; paise += 5)
      if (downToTick(share, paise / 100) !== paise / 100) expect.fail(`${paise / 100} has moved`)
    expect(downToTick(share, 100.09)).toBe(100.05)
  })

  test('steps', () => {
    expect(['100', '100.07', ''].map((price) => stepPrice(share, price, 'plus'))).toEqual([
      '100.05',
      '100.10',
      '0.05',
    ])
    expect([stepPrice(share, '0', 'minus'), stepPrice(dollar, '83.125', 'plus')]).toEqual(['0.00', '83.1275'])
  })

  test('a contract with a finer tick than others of its segment keeps all decimals', () => {
    const fine = scripOf(c.C_V_MCX_DERIVATIVES, 'FUTCOM', 1, { DecimalLocator: '10000', PriceTick: 25 })
    expect([formatPrice(fine, 234.5625), stepPrice(fine, '234.5625', 'plus')]).toEqual([
      '234.5625',
      '234.5650',
    ])
  })

  test("the day's band flags a price only when it is known", () => {
    const outside = (range: string) => isOutsideBand('101.50', dayBandOf(range))
    const ranges = ['90.00-100.00', '90.00-101.50', '110.00-90.00', '-5.00-100.00', '-', '0.00-0.00']
    expect(ranges.map(outside)).toEqual([true, false, false, true, false, false])
  })

  test('without a last price the market tab shows the depth, then the close', () => {
    expect(marketPriceOf('BUY', { last: '0.00', offer: '-', bid: '101.5', close: 99 })).toBe(101.5)
    expect(marketPriceOf('SELL', { offer: '', bid: '-', close: 99 })).toBe(99)
  })
})

test.each<[clsScripDetail, Fields, string | undefined]>([
  [share, {}, undefined],
  [share, { product: '' }, 'product'],
  [share, { quantity: 0, original: pending(5) }, 'quantity'],
  [future, { quantity: 100 }, 'quantity'],
  [gold, { quantity: 2.5 }, 'quantity'],
  [share, limit('0.00'), 'price'],
  [share, limit('-5'), 'price'],
  [gold, limit('0.00'), undefined],
  [share, limit('101.04'), 'price'],
  [share, { price: '101.04', trigger: '7.01' }, undefined],
  [share, stop('100.01', '101'), 'trigger'],
  [share, stop('', '101'), 'trigger'],
  [share, stop('105', '100'), 'trigger'],
  [share, { ...stop('105', '100'), side: 'SELL' }, undefined],
  [share, { ...stop('100', '105'), side: 'SELL' }, 'trigger'],
  [share, { validity: 'GTD' }, 'days'],
  [share, { quantity: 100, disclosed: '5' }, 'disclosed'],
  [share, { product: 'COVER' }, 'exits'],
  [share, { exits: { ...cover, stopTrigger: '' } }, 'exits'],
  [share, { exits: { ...bracket, target: '' } }, 'exits'],
  [share, { exits: cover, ...stop('100', '101') }, 'price'],
  [gold, { exits: cover, ...limit('0') }, 'price'],
  [share, { exits: bracket, quantity: 0, original: pending(0) }, undefined],
  [share, { exits: { ...bracket, stopTrigger: '' }, original: pending(5) }, undefined],
])('the first objection to order %#', (scrip, fields, field) => {
  expect(checkOrder(order(scrip, fields))?.field).toBe(field)
})

test('"0.00" is no limit, except for a commodity', () => {
  expect([share, gold].map((scrip) => isFilledIn(order(scrip, limit('0.00'))))).toEqual([false, true])
})

test("a request has only what the price tab shows, and no part that the scrip doesn't have", () => {
  expect(
    orderRequestOf(
      order(share, { priceTab: 'triggerPrice', price: '5', trigger: '6', lastDay: new Date(2099, 0, 1) }),
    ),
  ).toMatchObject({
    scrip_info: { exchange: 'NSE_EQ', expiry_date: '', strike_price: '', option_type: '' },
    order_type: 'SL-MKT',
    price: 0,
    trigger_price: 6,
    validity_days: 0,
  })
})

test('a cover order names its trail, which is none', () => {
  expect(coverRequestOf(order(share), cover).stoploss_leg).toEqual({
    legs: [{ trigger_price: 95, price: 94 }],
    trail: { stoploss_jump_price: 0 },
  })
})

test('each price of a bracket order, and each number of a changed one, goes out in its own place', () => {
  const record = Object.assign(new clsOrderEntryFormDetl(), {
    exchOrderNo: 'exchange',
    clientOrderNo: 'client',
    bracketOrderId: 'bracket',
    orderTime: 'time',
    tradedQty: 4,
  })
  const request = bracketRequestOf(order(share), { ...bracket, ltpJump: '2' })
  expect(changeOf(request, pendingOrderOf(record))).toMatchObject({
    stoploss_leg: {
      legs: [{ trigger_price: 95, price: 94 }],
      trail: { stoploss_jump_price: 1, ltp_jump_price: 2 },
    },
    profit_leg: { legs: [{ price: 110 }] },
    exchange_order_no: 'exchange',
    client_order_no: 'client',
    bracket_order_id: 'bracket',
    order_timestamp: 'time',
    traded_quantity: 4,
  })
})

test.each<[clsScripDetail, Fields, string]>([
  [future, { quantity: 150 }, 'order to BUY 2 Lot (150) of ACME 26 JUN FUT @ Market Price'],
  [seed, { quantity: 100 }, 'order to BUY 2 Lot (100) of ACME 26 JUN FUT @ Market Price'],
  [scripOf(c.C_V_OFS_IPO_BONDS, 'EQUITIES', 1), limit('9'), 'order to BUY 1 share(s) of ACME @ 9.00'],
  [
    share,
    { side: 'SELL', ...stop('101', '100') },
    'SL order to SELL 1 share(s) of ACME @ 100.00 With SL Trigger @101.00',
  ],
  [
    call,
    { quantity: 50, exits: cover, ...limit('100') },
    'Intraday(CO) order to BUY 1 Lot of ACME 26 JUN OPT 24000 CE @ 100.00 with SL Trigger @95.00 , SL @94.00',
  ],
  [
    gold,
    { exits: bracket },
    'Intraday(BO) order to BUY 1 Lot of ACME 26 JUN FUT @ Market Price with SL Trigger @95.00 , SL @94.00 , Trailing SL @1.00 and Book Profit @110.00',
  ],
  [
    share,
    { exits: { ...cover, stopPrice: '0' } },
    'Intraday(CO) order to BUY 1 share(s) of ACME @ Market Price with SL Trigger @95.00 , SL @Market Price',
  ],
])('result sentence %#', (scrip, fields, sentence) => {
  expect(resultSentence(order(scrip, fields))).toBe(`You have placed an ${sentence}`)
})

describe('slicing', () => {
  const large = order(future, { quantity: 4500 })

  test('splits a copy of the request, and knows the cap', () => {
    const [slicing, request] = [slicingOf(large, true)!, orderRequestOf(large)]
    expect(slicing.lines).toEqual([
      '2 order(s) of 24 Lots (1800 Qty)',
      '1 order of 12 Lots (900 Qty) will be placed.',
    ])
    expect([...sliceRequest(request, slicing), request].map((one) => one.quantity)).toEqual([
      1800, 1800, 900, 4500,
    ])
    const capAt = (most: number) => ((g.User.maxOrderSlices = most), sliceCapOf(future, slicing)?.quantity)
    expect([0, 3, 2].map(capAt)).toEqual([undefined, undefined, 3600])
  })

  test('has whole lots where the freeze quantity is none', () => {
    const scrip = Object.assign(new clsScripDetail(), future, { maxSingleTransactionQty: 1850 })
    expect(slicingOf({ ...large, scrip }, true)!.quantities).toEqual([1800, 1800, 900])
  })

  test.each<Fields>([
    { quantity: 1800 },
    { product: 'DELIVERY' },
    { exits: cover },
    { original: pending(75) },
    { scrip: call },
  ])('leaves order %# whole', (fields) => expect(slicingOf({ ...large, ...fields }, true)).toBeUndefined())
})

describe('value and margin', () => {
  test('lots count where orders count lots', () => {
    const value = (scrip: clsScripDetail) => orderValueOf(order(scrip, { quantity: 2 }), { last: '100.00' })
    expect([share, seed, gold, dollar, euroCall].map(value)).toEqual([200, 200, 20_000, 200_000, undefined])
  })

  test('an order that waits for its trigger is worth what it costs there', () => {
    const value = (fields: Fields) => orderValueOf(order(share, fields), { last: 100 })
    expect([stop('105', '106'), { priceTab: 'triggerPrice', trigger: '105' } as const].map(value)).toEqual([
      105, 105,
    ])
  })

  test.each<[clsScripDetail, Fields, object[]]>([
    [share, { protection: '5' }, [{ Price: 10_500, MktFlag: 1, ProductType: 'M' }]],
    [gold, limit('0'), [{ Price: 0, MktFlag: 0 }]],
    [share, stop('1.50', ''), [{ Price: 150, MktFlag: 1 }]],
    [
      share,
      { ...limit('100.10'), original: pending(6) },
      [{ Price: 10_010, OldPrice: 9950, OldQuantity: 6 }],
    ],
    [share, { exits: cover }, [{ ProductType: 'MP' }, { LegNo: 2, BuyOrSell: 2, Price: 9400 }]],
    [
      share,
      { exits: bracket },
      [{ ProductType: 'B' }, { BuyOrSell: 1, Price: 9400 }, { LegNo: 3, Price: 9500 }],
    ],
  ])('margin legs %#', (scrip, fields, legs) => {
    expect(marginLegsOf(order(scrip, fields), { last: 100 })).toMatchObject(legs)
  })

  test('the head names the kind of request and its time', () => {
    vi.useFakeTimers({ now: new Date(2025, 5, 27, 9, 15, 3) })
    const legs = multilegMarginLegs(
      [future, gold, dollar].map((scrip) => legOfScrip(scrip, { totallegLot: 2 })),
    )
    const [several, single] = [marginRequest(legs, 'MULTILEG'), marginRequest(legs.slice(0, 1), 'BASKET')]
    vi.useRealTimers()
    expect(legs.map((leg) => [leg.Quantity, leg.LegIndicator])).toEqual([
      [150, 6],
      [200, 6],
      [2, 6],
    ])
    expect(several).toMatchObject({
      MessageType: 'MULTILEG',
      NoOfLegs: 3,
      FETraceId: `${g.User.userId}_Fr1525090603`,
    })
    expect([several.Mode, single.Mode, single.MessageType]).toEqual([undefined, 'N', undefined])
  })
})

test("a leg takes its segment from its sibling and its strike from the row's units, and turns back into a scrip", () => {
  const row = {
    nToken: 9,
    sSymbol: 'ACME ',
    sSeries: 'XX',
    sInstrumentName: 'OPTIDX',
    sOptionType: 'PE',
    nRegularLot: 50,
  }
  const scale = { nStrikePrice: 2_400_000, nPriceTick: 5, nPriceBdAttribute: 100, nExpiryDate: 1_435_415_400 }
  const leg = legOfRow({ ...row, ...scale } as ScripMasterRow, { legbuysell: 'SELL' }, call)
  expect(leg).toMatchObject({
    legsymbol: 'ACME',
    legexpiryDate: '26JUN2025',
    legexpiryDayIOS: 'JUN/26/2025',
    legstrikePrice: '24000.00',
    legPriceTickinRs: '0.05',
    legmktsegid: c.C_V_NSE_DERIVATIVES,
  })
  expect(legOfScrip(scripOfLeg(leg), { legbuysell: 'SELL' })).toEqual(leg)
  expect(legOfScrip(future)).toMatchObject({ legoptionType: '', legstrikePrice: '' })
})
