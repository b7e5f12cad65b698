import { beforeEach, describe, expect, test } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { clsUser } from '@/core/records'
import { g } from '@/core/state'
import { clsTradingMethod as trading } from '..'

beforeEach(() => {
  g.User = new clsUser()
})

describe('products', () => {
  test.each([
    [c.C_S_PRODUCTTYPE_DELIVERY_VALUE, c.C_V_NSE_DERIVATIVES, ' CARRYFORWARD', ' DELIVERY'],
    [c.C_S_PRODUCTTYPE_MARGIN_VALUE, `${c.C_V_NSE_CASH}`, ' MARGIN', ' MARGIN'],
    [c.C_S_PRODUCTTYPE_MARGIN_VALUE, c.C_V_NSEL_DERIVATIVES, ' MARGIN', ' MARGIN'],
    [c.C_S_PRODUCTTYPE_DELIVERY_VALUE, c.C_V_OFS_IPO_BONDS, ' OFS', ' DELIVERY'],
    [c.C_S_PRODUCTTYPE_AMO_MARGIN_VALUE, c.C_V_MCX_DERIVATIVES, ' AMO_INTRADAY', ' AMO_INTRADAY'],
    [c.C_S_PRODUCTTYPE_PTST_VALUE, c.C_V_NSE_CASH, ' BTST', ' BTST'],
    ['?', c.C_V_NSE_CASH, '', ''],
  ])('code %s in segment %s is%s, in an older back office%s', (code, segment, now, before) => {
    expect(trading.getProductType(code, segment)).toBe(now)
    g.User.managerVersion = '9000'
    expect(trading.getProductType(code, segment)).toBe(before)
  })

  test('every product on offer has a name for its tab', () => {
    const offered = [...trading.getAllProductType(), 'SIP', 'MULTILEGORDER']
    expect(offered.filter((product) => !trading.getProductTypeName(product))).toEqual([])
    expect(trading.getProductTypeValue(' CARRYFORWARD ')).toBe('D')
    expect(trading.getProductTypeValue('carryforward')).toBe('')
  })

  test('the broker’s own names; the platform’s PTST is the app’s BTST', () => {
    const texts = ['INTRADAY', 'BTST', 'PTST', 'DELIVERY']
    expect(texts.map(trading.getDynamicProductTypeName)).toEqual(texts)
    const entry = (
      sDefaultProductType: string,
      sDescription: string,
      sRemarks: string,
      nDefaultProductSequence: string,
    ) => ({
      sDefaultProductType,
      sDescription,
      sRemarks,
      nDefaultProductSequence,
    })
    g.User.dynamicproductTypes = [
      entry('Ptst', 'Tomorrow', 'Sell it tomorrow', '2'),
      entry('Intraday', 'Day', 'NULL', '1'),
      // The gateway may leave a name out.
      entry('Delivery', '', '', '3'),
    ]
    expect(texts.map(trading.getDynamicProductTypeName)).toEqual(['Day', 'Tomorrow', 'PTST', 'DELIVERY'])
    expect(texts.map(trading.getDynamicProductTypeSequence)).toEqual([1, 2, undefined, 3])
    expect(texts.map(trading.getProductTypeDescription)).toEqual([
      'Buy & Sell Today',
      'Sell it tomorrow',
      'Sell it tomorrow',
      'Hold Long term',
    ])
  })
})

test.each([
  [c.C_V_MSX_CASH, c.C_V_ORDER_FOK, ''],
  [c.C_V_MSX_FAO, `${c.C_V_ORDER_FOK}`, 'FOK'],
  [c.C_V_BSE_CASH, c.C_V_ORDER_EOSESS, 'EOSESS'],
  [c.C_V_BSE_CASH, c.C_V_ORDER_VALID_TILL_DAY, ''],
  [c.C_V_NSE_DERIVATIVES, c.C_V_ORDER_EOS, ''],
])('segment %i reads validity %s as "%s"', (segment, code, text) => {
  expect(trading.getValdDesc(segment, code)).toBe(text)
})

test('order types, statuses and captions', () => {
  expect(trading.getOrderType(`${c.C_V_ORDER_STOPLOSS}`, 'NSE')).toBe('SL')
  expect(trading.getOrderType(c.C_V_ORDER_CALLAUCTION, 'MCX')).toBe('RL')
  expect(trading.getOrderType(c.C_V_ORDER_CALLAUCTION, 'NSE')).toBe(c.C_S_ORDER_CALLAUCTION_TEXT)
  expect(trading.getOrderType(c.C_V_ORDER_MCXSXEQ_CALLAUCTION, 'NSE')).toBe('')
  expect([c.C_S_ORDERSTATUS_CANCELLED, '?'].map(trading.getOrderStatus)).toEqual(['CANCELLED ', ' '])
  expect(trading.getRequestType(c.C_V_ORDER_REQUEST_ENTRY, c.C_V_MSGCODES_ORDER_ACKNOWLEDGEMENT)).toBe(
    'New Order Ack. ',
  )
  expect(trading.getLegIndicatorText('B', '4')).toBe('  SL LEG')
  expect(trading.getLegIndicatorText('M', '4')).toBe('')
})

describe('messages', () => {
  const texts = {
    KXQT370: '{0} at market',
    KXQT374: '{0} at a price',
    KXQT215: 'Margin Plus refused, Margin Plus',
  }

  test('why a cover or bracket order is refused', () => {
    for (const [code, text] of Object.entries(texts)) g.dMsgMaster.Add(code, text)
    expect(['', '0.00', 100].map((price) => trading.MPNotAllowedForLTPMsg('BRACKET', price))).toEqual([
      'BRACKET at market',
      'BRACKET at market',
      'BRACKET at a price',
    ])
    expect(trading.MPNotAllowedForLTPMsg('COVER', 1)).toBe('COVER refused, Margin Plus')
    g.dMsgMaster.Clear()
    expect(() => trading.MPNotAllowedForLTPMsg('COVER', 1)).toThrow('KXQT215')
  })

  test.each([
    [16, c.C_V_NSE_CASH, 'MARGIN to DELIVERY', 'NSE EQ'],
    [16, c.C_V_DSE_CASH, 'INTRADAY to CARRYFORWARD', 'DSE EQ'],
    ['8192', c.C_V_NSE_CASH, 'BTST to MTF', 'NSE EQ'],
  ])('conversion %s in segment %i', (Product, Exchange, products, exchange) => {
    const position = {
      Product,
      Exchange,
      InstrumentName: 'EQUITIES',
      Symbol: 'SBIN',
      OrderOriginalQty: 5,
      LastModifiedTime: '10:15',
    }
    expect(trading.GeneratePositionConversionMessage(position)).toBe(
      `Position Converted :  from ${products} for ${exchange} EQUITIES SBIN Quantity = 5 at 10:15`,
    )
  })

  test('refusals that end a second factor', () => {
    const refusals = [' login unsuccessful. ', 'LOGIN UNSUCCESSFUL', undefined]
    expect(refusals.map(trading.handleErrorMsges)).toEqual([true, false, false])
  })
})
