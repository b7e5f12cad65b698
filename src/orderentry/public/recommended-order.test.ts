import { beforeEach, expect, test } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { clsScripDetail, clsUser } from '@/core/records'
import { g } from '@/core/state'
import { recommendedOrder } from './recommended-order'

function scrip(segment: number) {
  const detail = new clsScripDetail()
  detail.scripDet.MktSegId = segment
  detail.InstrumentName = segment === c.C_V_NSE_CASH ? 'EQUITIES' : 'FUTSTK'
  return detail
}
const share = scrip(c.C_V_NSE_CASH)
const future = scrip(c.C_V_NSE_DERIVATIVES)
const [limit, market] = [c.C_S_ORDER_REGULARLOT_TEXT, c.C_S_ORDER_REGULARLOT_MARKET_TEXT]

beforeEach(() => {
  g.User = Object.assign(new clsUser(), {
    productTypesList: ['INTRADAY', 'COVER', 'BRACKET'],
    exchangeWiseProductTypes: { NSE_EQ: ['DELIVERY', 'MARGIN'], NSE_FO: ['DELIVERY', 'INTRADAY'] },
    exchangesList: ['NSE_EQ', 'NSE_FO'],
  })
  g.dConfigMaster.Clear()
})

test.each([
  [{ price: '100.50' }, share, [limit, 'DELIVERY', 0, 0]],
  [{ price: '0.00' }, share, [market, 'DELIVERY', 0, 0]],
  [{ price: '100' }, future, [limit, 'CARRYFORWARD', 0, 0]],
  [{ price: '100', slprice: '95', sqprice: '' }, share, [market, 'COVER', 95, 0]],
  [{ price: '100', slprice: '95', sqprice: '110' }, share, [limit, 'BRACKET', 95, 110]],
  [{ price: '0', slprice: '95', sqprice: '110' }, share, [market, 'BRACKET', 95, 110]],
])('%o becomes the order %o', (prices, instrument, expected) => {
  const order = recommendedOrder('BUY', { scrip: '', ...prices }, instrument)
  expect([order.orderType, order.productType, order.recoSLprice, order.recoSQprice]).toEqual(expected)
  expect([order.buySell, order.buyPrice]).toEqual([c.C_V_ORDER_BUY, Number(prices.price)])
})

test('cover and bracket orders only for those who may place them', () => {
  g.User.productTypesList = ['COVER', 'INTRADAY']
  const order = recommendedOrder('SELL', { scrip: '', price: '100', slprice: '95' }, share)
  expect([order.productType, order.buySell]).toEqual(['DELIVERY', c.C_V_ORDER_SELL])
})

test.each([
  ['the client has chosen', { sExchange: '[{"marketSegmentId":"1","productType":"MTF"}]' }, 'MTF'],
  ['the user has chosen none', { sExchange: '[{"marketSegmentId":1,"productType":""}]' }, 'MARGIN'],
  ['the user has no preferences', undefined, 'MARGIN'],
])('the product when %s', (_, preference, product) => {
  g.User.userPreference = preference as typeof g.User.userPreference
  g.User.dynamicproductTypes = [{ sDefaultProductType: 'MARGIN', sDescription: 'Margin' }]
  g.dConfigMaster.Add('APP_DEFAULT_PRODUCT', '{"BSE_EQ":"MTF","NSE_EQ":"INTRADAY"}')
  expect(recommendedOrder('BUY', { scrip: '', price: '1' }, share).productType).toBe(product)
})
