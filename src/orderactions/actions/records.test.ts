import { describe, expect, test } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { clsScripDetail } from '@/core/records'
import { orderRow } from '@/services/records/order-book'
import { gtdOrder, legRow, multilegOrder, normalOrder, sipOrder } from '../testing/rows'
import { multilegRecordOf } from './multileg-records'
import { entryRecord, ticketRecordOf } from './ticket-records'

describe('a single order', () => {
  const scrip = new clsScripDetail()
  const numbers = {
    exchange_order_no: 'X7',
    client_order_no: '17',
    order_identifier: 'cart',
    disclosed_quantity: 2,
  }
  const base = { scripDetl: scrip, ltp: 101.5, closePrice: null, recoId: '', apiExchange: 'NSE_EQ' }
  const modified = {
    ...base,
    pageSource: c.C_V_ORDERBOOK_PAGENO,
    buySell: c.C_V_ORDER_BUY,
    gwOrderNo: '7',
    orderType: 'RL',
    buyQty: 10,
    orderQty: 10,
    orderPrice: 100,
    productType: 'DELIVERY',
    validity: 'DAY',
    day: 0,
    exchOrderNo: 'X7',
    cliExchangeOrderID: 'X7',
    cliOrderNo: 'cart',
    clientOrderNo: '17',
    discQty: 2,
    orderTime: '2025-06-27 09:15:04',
  }
  const repeated = { ...modified, pageSource: c.C_V_REORDER_PAGENO }
  const order = (fields: Parameters<typeof normalOrder>[1]) => normalOrder('7', { ...numbers, ...fields })
  const partly = order({ traded_quantity: 4, pending_quantity: 6 })
  const market = order({ order_type: 'RL-MKT' })
  const stops = { stoploss_price: '94.50', stoploss_trigger_price: '95.00' }
  const handedStops = { SLOrderPrice: 94.5, SLTrigOrderPrice: 95 }
  const stopLeg = order({
    product_type: 'COVER',
    transaction_type: 'SELL',
    main_leg_transaction_type: 'BUY',
    leg_indicator_num: 2,
    cover_modify_main_qty: 10,
    bracket_details: stops,
  })
  const exitLeg = order({
    product_type: 'COVER',
    transaction_type: 'SELL',
    main_leg_transaction_type: 'BUY',
    cover_modify_main_qty: 10,
    bracket_details: { ...stops, leg_indicator: 'Exit Leg' },
  })
  const cover = {
    ...handedStops,
    productType: 'COVER',
    buyQty: 0,
    sellQty: 10,
    cover_modify_main_qty: 10,
    legIndicator: 2,
  }
  const trail = { stoploss_jump_price: '1.00', ltp_jump_price: '2.00' }
  const bracket = {
    ...order({
      product_type: 'BRACKET',
      bracket_details: { ...stops, ...trail, profit_price: '110.00', bo_order_id: 'B1', bo_modify_flag: 3 },
    }),
    'Stop Loss Leg': order({ status: 'Cancelled' }),
  }
  const handedBracket = {
    ...handedStops,
    productType: 'BRACKET',
    SLOrderType: c.C_V_ORDER_STOPLOSS,
    SLJumpPrice: 1,
    LTPJumpPrice: 2,
    profitOrderPrice: 110,
    bracketOrderId: 'B1',
    boModifyBit: 3,
    legIndicator: 'Main Leg',
  }
  const terms = {
    no_of_installments: 12,
    frequency_type: 'MONTHLY',
    invested_qty_or_val: 5,
    investment_type: 'QUANTITY',
    frequency_details: 'On 5',
    cap_price: 90,
  }

  test.each([
    ['partly filled', 'modify', partly, { ...modified, orderQty: 6, tradedQty: 4 }],
    ['partly filled', 'reorder', partly, { ...repeated, tradedQty: 4 }],
    ['market', 'modify', market, { ...modified, orderType: 'RL-MKT' }],
    ['market', 'reorder', market, { ...repeated, orderType: 'RL-MKT', orderPrice: 0 }],
    ['a day of a GTD order', 'modify', order({ validity_days: 5 }), { ...modified, validity: 'GTD', day: 5 }],
    [
      'GTD',
      'modify',
      gtdOrder('7', { ...numbers, validity: 'GTD', validity_days: 5 }),
      { ...modified, validity: 'GTD', day: 5, orderTime: '2025-06-27 09:15:03' },
    ],
    ["a cover's stop", 'modify', stopLeg, { ...modified, ...cover, buySell: c.C_V_ORDER_SELL }],
    ["a cover's stop", 'reorder', stopLeg, { ...repeated, ...cover }],
    ["a cover's exit", 'reorder', exitLeg, { ...repeated, ...cover, legIndicator: 1 }],
    ['bracket', 'modify', bracket, { ...modified, ...handedBracket, disable_bracket_sl_price: true }],
    ['bracket', 'reorder', bracket, { ...repeated, ...handedBracket }],
    [
      'a bracket whose trail is not told',
      'modify',
      {
        ...bracket,
        bracket_details: {
          ...bracket.bracket_details,
          stoploss_jump_price: undefined,
          ltp_jump_price: undefined,
        },
      },
      {
        ...modified,
        ...handedBracket,
        SLJumpPrice: undefined,
        LTPJumpPrice: 0,
        disable_bracket_sl_price: true,
      },
    ],
    [
      'SIP',
      'reorder',
      sipOrder('7', { transaction_type: 'SELL', cap_price: 90 }),
      {
        ...base,
        pageSource: c.C_V_REORDER_PAGENO,
        buySell: c.C_V_ORDER_SELL,
        productType: 'SIP',
        sipReOrderDetail: terms,
      },
    ],
  ] as const)('%s, %s', (_, purpose, row, expected) => {
    expect(ticketRecordOf(row, purpose, scrip, '101.50')).toEqual(entryRecord(expected))
  })
})

test.each([
  [6, 6],
  [true, 1],
  [false, undefined],
])('a main leg whose changeable quantity comes as %j counts as %s', (cover_modify_main_qty, expected) => {
  const row = orderRow({ cover_modify_main_qty, bracket_details: { bo_modify_flag: true } })
  expect([row.cover_modify_main_qty, row.bracket_details.bo_modify_flag]).toEqual([expected, true])
})

describe('an order with legs', () => {
  const first = legRow({
    total_quantity: 150,
    pending_quantity: 75,
    market_lot: 75,
    price_tick: 5,
    dec_loc: 0,
  })
  const spread = multilegOrder('9', { spread_symbol: 'NIFTY25JUNJUL ', leg_no_1: first })

  test('a spread is modified by its open quantity, and repeated by its whole', () => {
    const record = multilegRecordOf(spread, 'modify')!
    expect(record).toMatchObject({
      gwOrderNo: '9',
      spreadQty: 75,
      qtyOrlot: 'Qty',
      spreadPriceDiff: '120.00',
      reorderFlag: false,
    })
    expect(record.scripDetl).toMatchObject({
      symbol: 'NIFTY25JUNJUL',
      DecimalLocator: 100,
      MarketLot: 75,
      isIndex: true,
    })
    expect(String(record.scripDetl!.scripDet.token)).toBe('9')
    expect(record.spreadDetails).toMatchObject([
      {
        legexpiryDate: '26JUN2025',
        legoptionType: '',
        legstrikePrice: '',
        legDecimalLocator: 100,
        legPriceTickinRs: '0.05',
        legbuysell: 'SELL',
        totallegLot: 2,
      },
      { legexpiryDate: '31JUL2025', legbuysell: 'BUY' },
    ])
    expect(multilegRecordOf(spread, 'reorder')).toMatchObject({
      gwOrderNo: '9',
      spreadQty: 150,
      reorderFlag: true,
    })
  })

  test.each([
    ['NSE_FO', 2],
    ['BSE_FO', 2],
    ['NCDEX_FO', 2],
    ['MCX_FO', 20],
  ])('on %s a quantity of 20 with a lot of 10 is repeated as %i lots', (exchange, totallegLot) => {
    const leg = legRow({ total_quantity: 20, market_lot: 10, option_type: 'CE', strike_price: '82000.00' })
    const order = multilegOrder('9', {
      exchange,
      leg_indicator: '3L',
      leg_no_1: leg,
      leg_no_2: leg,
      leg_no_3: leg,
    })
    expect(multilegRecordOf(order, 'reorder')).toMatchObject({
      productType: 'MULTILEGORDER',
      multilegreorderFlag: true,
      gwOrderNo: '',
      spread: Array(3).fill({ totallegLot, legoptionType: 'CE', legstrikePrice: '82000.00' }),
    })
  })

  test('a leg with a limit is repeated with it, and not at market', () => {
    const thirdLeg = { leg_indicator: '3L' as const, leg_no_3: legRow({ order_price: '7.50' }) }
    const record = multilegRecordOf(multilegOrder('9', thirdLeg), 'reorder')
    expect(record?.spread).toMatchObject([
      { legpricetoggle: 'limitlegPrice', sellimitlegPrice: '120.00' },
      { legpricetoggle: 'marketlegPrice', sellimitlegPrice: '' },
      { legpricetoggle: 'limitlegPrice', sellimitlegPrice: '7.50' },
    ])
  })

  test('the ticket opens on the side of the first leg', () => {
    const sidesOf = (...sides: ('BUY' | 'SELL')[]) =>
      sides.map((transaction_type) => {
        const order = multilegOrder('9', { leg_indicator: '2L', leg_no_1: legRow({ transaction_type }) })
        return multilegRecordOf(order, 'reorder')?.buySell
      })
    expect(sidesOf('BUY', 'SELL')).toEqual([c.C_V_ORDER_BUY, c.C_V_ORDER_SELL])
  })

  test('three legs are never repeated as two', () => {
    expect(multilegRecordOf(multilegOrder('9', { leg_indicator: '3L' }), 'reorder')).toBeUndefined()
  })
})
