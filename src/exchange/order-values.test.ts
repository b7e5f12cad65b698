import { describe, expect, test } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { calculateDiscQty, getDiscQtyFillValue } from './disclosed-quantity'
import {
  derivePriceforBracketMarketOrder,
  derivePriceforMarketOrder,
  deriveSLOrdPriceforBracketMarketOrder,
} from './market-prices'
import { getOrderType } from './order-codes'

describe('order type codes', () => {
  const { C_V_ORDER_REGULARLOT: limit, C_V_ORDER_REGULARLOT_MARKET: market } = c
  const { C_V_ORDER_STOPLOSS: stopLoss, C_V_ORDER_STOPLOSS_MARKET: stopLossMarket } = c
  test.each([
    ['RL', '100.50', false, limit],
    ['RL', '', false, market],
    ['RL', '0.00', false, market],
    ['RL', '-', false, market],
    ['RL-MKT', '100.50', false, market],
    ['SL', '101', false, stopLoss],
    ['SL', '', false, stopLossMarket],
    ['SL-MKT', '101', false, stopLossMarket],
    // The difference of two contracts may well be 0.
    ['RL', '0', '1', limit],
    ['RL', '-', true, market],
    ['SL', 0, 1, stopLoss],
    ['CA', '100', false, c.C_V_ORDER_CALLAUCTION],
    ['GTT', '100', false, 0],
  ])('%s at %o, spread %o', (type, price, spread, code) =>
    expect(getOrderType(type, price, 'EQUITIES', 'DELIVERY', '0', spread)).toBe(code),
  )

  test('auctions have codes of their own, and a cover order at market needs no price', () => {
    expect(getOrderType('RL', '', 'AUCSO', 'INTRADAY', '0', false)).toBe(c.C_V_AUCSO_ORDERTYPE)
    expect(getOrderType('SL', 101, 'EQUITIES', 'COVER', '1', false)).toBe(stopLossMarket)
    expect(getOrderType('SL', 101, 'EQUITIES', 'COVER', '0', false)).toBe(stopLoss)
  })
})

describe('expected price of a market order', () => {
  const market = c.C_V_ORDER_REGULARLOT_MARKET
  const price = (
    side: string,
    [bid, offer, last, close]: (string | number | undefined)[],
    { protection = '', lower = '-', upper = '-', tick = 5, locator = '100' } = {},
  ) =>
    derivePriceforMarketOrder(
      side,
      market,
      '',
      tick,
      locator,
      protection,
      bid,
      offer,
      last,
      close,
      lower,
      upper,
    )

  const quote = ['100.00', '100.50', '100.20', '99.00']
  test.each([
    ['buy with protection', 'BUY', quote, { protection: '2' }, 102.5],
    ['sell with protection', 'SELL', quote, { protection: '2' }, 98.5],
    ['kept below the upper limit', 'BUY', quote, { protection: '2', upper: '102.00' }, 102],
    ['9.50 is below 10.20', 'BUY', ['9.50', '10.20', '9.80', '9.00'], {}, 10.2],
    ['empty depth', 'BUY', ['-', '-', '10.20', '9.00'], {}, 10.2],
    ['a cart without bid and offer', 'BUY', [undefined, undefined, '10.20', 0], {}, 10.2],
    ['no trade today', 'SELL', ['-', '', '0.00', '250'], {}, 250],
    ['nothing known but the limits', 'BUY', [0, 0, 0, 0], { lower: '95', upper: '105' }, 95],
    ['a currency', 'BUY', ['83.1025', '83.1050', '83.1000', 0], { tick: 25000, locator: '10000000' }, 83.105],
  ])('%s', (_name, side, quotes, rest, expected) => expect(price(side, quotes, rest)).toBe(expected))

  test('a stop-loss order trades at its trigger; other orders have a price of their own', () => {
    const of = (type: number) => derivePriceforMarketOrder('BUY', type, '101.13', 5, 100, 2, 1, 1, 1, 1, 0, 0)
    expect(of(c.C_V_ORDER_STOPLOSS_MARKET)).toBe(101.13)
    expect(of(c.C_V_ORDER_REGULARLOT)).toBe(0)
  })

  test('bracket orders: the entry stays a tick from the exit, the stop-loss on the losing side', () => {
    expect(derivePriceforBracketMarketOrder('BUY', '200', '201', 5, 100, '1', 180, 220)).toBe(200.95)
    expect(derivePriceforBracketMarketOrder('SELL', '200', '199', 5, 100, '1', 180, 220)).toBe(199.05)
    expect(deriveSLOrdPriceforBracketMarketOrder('BUY', 200, 180, 220, 5, 100, 1)).toBe(198)
    expect(deriveSLOrdPriceforBracketMarketOrder('SELL', 200, 180, 220, 5, 100, '')).toBe(220)
  })
})

describe('disclosed quantity', () => {
  test.each([
    ['all of it is the same as none', c.C_V_NSE_CASH, 100, '', 'DAY', 'EQUITIES', 0],
    ['a part', c.C_V_NSE_CASH, '100', '30', 'DAY', 'EQUITIES', 30],
    ['MSX wants the whole', c.C_V_MSX_DERIVATIVES, 10, '', 'DAY', 'FUTCUR', 10],
    ['never more than there is', c.C_V_MCX_DERIVATIVES, 10, 25, 'DAY', 'FUTCOM', 10],
    ['none in an auction', c.C_V_MCX_DERIVATIVES, 10, 5, 'DAY', 'AUCSO', 0],
    ['none in an offer for sale', c.C_V_OFS_IPO_BONDS, 10, 5, 'DAY', 'EQUITIES', 0],
  ])('%s', (_name, segment, quantity, typed, validity, instrument, sent) =>
    expect(calculateDiscQty(quantity, typed, validity, segment, instrument)).toBe(sent),
  )

  test('the ticket fills it in for orders that exist, and not where stop-loss orders hide nothing', () => {
    const order = { ModifyFlag: true }
    expect(getDiscQtyFillValue(c.C_V_NSE_DERIVATIVES, 'DAY', 'RL')).toBe(false)
    expect(getDiscQtyFillValue(c.C_V_NSE_DERIVATIVES, 'DAY', 'SL', {})).toBe(true)
    expect(getDiscQtyFillValue(c.C_V_NSE_CASH, 'DAY', 'RL', order)).toBe(true)
    expect(getDiscQtyFillValue(c.C_V_NSE_CASH, 'DAY', 'SL', order)).toBe(false)
    expect(getDiscQtyFillValue(c.C_V_NSE_CASH, 'IOC', 'RL', order)).toBe(false)
  })
})
