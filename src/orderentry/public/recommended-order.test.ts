import { beforeEach, expect, test } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { clsScripDetail, clsUser } from '@/core/records'
import { g } from '@/core/state'
import { recommendedOrder } from './recommended-order'

const share = new clsScripDetail()
const [limit, market] = [c.C_S_ORDER_REGULARLOT_TEXT, c.C_S_ORDER_REGULARLOT_MARKET_TEXT]

beforeEach(() => {
  g.User = Object.assign(new clsUser(), { productTypesList: ['INTRADAY', 'COVER', 'BRACKET'] })
})

test.each([
  [{ price: '100.50' }, [limit, '', 0, 0]],
  [{ price: '0.00' }, [market, '', 0, 0]],
  [{ price: '100', slprice: '95', sqprice: '' }, [market, 'COVER', 95, 0]],
  [{ price: '100', slprice: '95', sqprice: '110' }, [limit, 'BRACKET', 95, 110]],
  [{ price: '0', slprice: '95', sqprice: '110' }, [market, 'BRACKET', 95, 110]],
])('%o becomes the order %o', (prices, expected) => {
  const order = recommendedOrder('BUY', { scrip: '', ...prices }, share)
  expect([order.orderType, order.productType, order.recoSLprice, order.recoSQprice]).toEqual(expected)
  expect([order.buySell, order.buyPrice]).toEqual([c.C_V_ORDER_BUY, Number(prices.price)])
})

test('cover and bracket orders only for those who may place them', () => {
  g.User.productTypesList = ['COVER', 'INTRADAY']
  const order = recommendedOrder('SELL', { scrip: '', price: '100', slprice: '95' }, share)
  expect([order.productType, order.buySell]).toEqual(['', c.C_V_ORDER_SELL])
})

test.each([
  ['MTF', 'MTF'],
  ['SIP', ''],
  // An older app has stored its prompt.
  ['Select Product Type', ''],
])("the user's default %s is handed over as '%s'", (productType, handed) => {
  const sExchange = JSON.stringify([{ marketSegmentId: 1, productType }])
  g.User.userPreference = { sExchange } as typeof g.User.userPreference
  share.scripDet.MktSegId = c.C_V_NSE_CASH
  expect(recommendedOrder('SELL', { scrip: '', price: '1' }, share).productType).toBe(handed)
})
