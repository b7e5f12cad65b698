import { expect, test } from 'vitest'
import { withGaps } from '@/services/testing/gaps'
import { legDetailsObject } from './cart-margin'
import {
  cartOrderOf,
  getCartScripObject,
  getOrderCartReqBody,
  hasExpired,
  isWhole,
  type CartOrder,
} from './cart-order'
import { lotNoteOf, termsOf } from './order-texts'

const share = {
  symbol: 'SBIN',
  _Series: 'EQ',
  _InstrumentName: 'EQUITIES',
  _ExchangeName: 'NSE',
  _ExpiryDate: 'NA',
  _OptionType: 'NA',
  _StrikePrice: 'NA',
  MarketLot: 1,
  PriceTick: 5,
  DecimalLocator: 100,
  SecurityDesc: 'STATE BANK',
  ISIN: 'INE062A01020',
  TransactionType: 'BUY',
  OrderType: 'RL-MKT',
  Quantity: 10,
  Price: 0,
  TriggerPrice: 0,
  ProductType: 'DELIVERY',
  sSurvMeasureDescription: null,
  is_amo: false,
  disclosed_quantity: 0,
  validity: 'DAY',
  scripDet: { token: '3045', _MktSegId: 1, _MapMktSegId: 1 },
}
const sale = { TransactionType: 'SELL', OrderType: 'RL', Price: 650, ProductType: 'INTRADAY' }
const option = {
  symbol: 'NIFTY',
  _Series: '',
  _InstrumentName: 'OPTIDX',
  _ExpiryDate: '26JUN2025',
  _OptionType: 'CE',
  _StrikePrice: '25000.00',
  MarketLot: 50,
  Quantity: 100,
  scripDet: { token: '41', _MktSegId: 2, _MapMktSegId: 2 },
}
const stopLoss = { TransactionType: 'SELL', OrderType: 'SL', Price: 95, TriggerPrice: 96 }
const requestBody = {
  scrip_info: { scrip_token: 3045 },
  transaction_type: 'SELL',
  product_type: 'INTRADAY',
  order_type: 'RL',
  quantity: 7,
  price: 640,
  trigger_price: 0,
  disclosed_quantity: 0,
  validity: 'GTD',
  validity_days: 10,
  is_amo: false,
}
const orders: [string, object][] = [
  ['a purchase', { scripDetail: share }],
  ['a sale at a limit', { scripDetail: { ...share, ...sale } }],
  ['an option with a stop-loss', { scripDetail: { ...share, ...option, ...stopLoss } }],
  ['an order of another channel', { scripDetail: share, requestBody }],
]

/** The row's words, and everything that is sent, by name. Without its caution a scrip is only less explained. */
function partsOf({ scripDetail: scrip }: CartOrder): [name: string, value: unknown][] {
  const words = [termsOf(scrip), lotNoteOf(scrip), scrip.TransactionType ?? ''].join(' ').split(/\s+/)
  const { scrip_info, ...order } = isWhole(scrip) ? getOrderCartReqBody(scrip, '1') : {}
  const legs = legDetailsObject([{ scripDetail: scrip }], 'limit') ?? []
  return [
    ...words.map((word): [string, unknown] => [`the word ${word}`, word]),
    ...Object.entries({ ...scrip_info, ...order, ...legs[0] }),
  ]
}

const stored = ({ scripDetail }: CartOrder) =>
  cartOrderOf(JSON.parse(JSON.stringify({ scripDetail: getCartScripObject(scripDetail) })) as object)

const isNothing = (value: unknown) => value === undefined || value === '' || value === '–'

test.each(orders)('%s with a gap is never placed as another order, also after a save', (_, whole) => {
  const right = Object.fromEntries(partsOf(cartOrderOf(whole)))
  expect(right.quantity).toBeGreaterThan(0)
  const faults: string[] = []
  for (const [gap, odd] of withGaps(whole)) {
    // Nothing tells that a request was there.
    if (/^requestBody is/.test(gap)) continue
    const order = cartOrderOf(odd)
    for (const [name, value] of [order, stored(order)].flatMap(partsOf))
      if (!isNothing(value) && String(value) !== String(right[name]))
        faults.push(`${gap}: ${name} is ${String(value)}, not ${String(right[name])}`)
  }
  expect([...new Set(faults)]).toEqual([])
})

test('an order of another channel is placed as that has written it, and not without its days', () => {
  const { scripDetail: scrip } = cartOrderOf({ scripDetail: share, requestBody })
  expect(isWhole(scrip) && getOrderCartReqBody(scrip, '1')).toMatchObject({
    transaction_type: 'SELL',
    quantity: 7,
    price: '640.00',
    validity: 'GTD',
    validity_days: 10,
  })
  const daysMissing = { ...requestBody, validity_days: undefined }
  expect(isWhole(cartOrderOf({ scripDetail: share, requestBody: daysMissing }).scripDetail)).toBe(false)
})

test.each([
  [{ validity: 'DAY' }, /MKT$/],
  [{ validity: 'EOSESS' }, /MKT$/],
  [{ validity: 'IOC' }, /MKT IOC$/],
  [{ validity: 'GTD', validity_days: 10 }, /MKT GTD for\s10\sdays$/],
])('the confirmation names a validity other than the day: %o', (terms, text) => {
  expect(termsOf(cartOrderOf({ scripDetail: { ...share, ...terms } }).scripDetail)).toMatch(text)
})

test("margin is asked for under the ticket's name for a product, and the order keeps its own", () => {
  const { scripDetail: scrip } = cartOrderOf({ scripDetail: { ...share, ProductType: 'PTST' } })
  expect(legDetailsObject([{ scripDetail: scrip }], 'limit')).toMatchObject([{ ProductType: 'PT' }])
  expect(isWhole(scrip) && getOrderCartReqBody(scrip, '1').product_type).toBe('PTST')
})

test.each<[string, object, boolean]>([
  ['26JUN2020', { expiryInMilliSec: Date.UTC(2020, 5, 26) }, true],
  ['26JUN2020', { maturityDate: '26JUN2020' }, true],
  ['26JUN2099', { maturityDate: '20990626' }, false],
  ['', { expiryInMilliSec: 1 }, true],
  ['', { expiryInMilliSec: 4_000_000_000 }, false],
  ['', {}, false],
])('a contract that ends on "%s", with %o, has expired: %s', (_ExpiryDate, counted, expected) => {
  const order = cartOrderOf({ scripDetail: { ...share, ...option, _ExpiryDate, ...counted } })
  expect(hasExpired(order)).toBe(expected)
})
