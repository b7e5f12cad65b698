import { cartOrder } from '../corporate/recommendations'
import { firmOfSymbol, shareOf } from '../corporate/firms'
import { newCart } from '../exchange/carts'
import { nextNumber } from '../exchange/numbers'
import { TENANT } from '../gateway/tenant'
import { clock, DAY } from '../clock'
import { locatorOf, toTick, type Instrument } from '../market/instrument'
import { prices } from '../market/prices'
import type { Client } from './client'

function shareOfSymbol(symbol: string): Instrument {
  const firm = firmOfSymbol(symbol)
  if (!firm) throw new Error(`There is no share ${symbol}`)
  return shareOf(firm)
}

/** The alerts of ZOLT01, one of which has gone off already, and a cart. */
export function prepare(client: Client): void {
  for (const [symbol, operator, part, hoursAgo] of [
    ['RELIANCE', '>=', 1.05, 0],
    ['TCS', '<=', 0.94, 0],
    ['INFY', '>=', 0.98, 20],
  ] as const) {
    const instrument = shareOfSymbol(symbol)
    const value = Math.round(toTick(instrument, prices.close(instrument) * part) * locatorOf(instrument))
    const scrip = { marketsegment: instrument.nMarketSegmentId, token: String(instrument.nToken) }
    client.alerts.push({
      id: nextNumber('alert'),
      instrument,
      watched: 'LASTTRADEDPRICE',
      operator,
      compared: 'USE_VALUE',
      value,
      triggeredAt: hoursAgo && clock.now() - hoursAgo * (DAY / 24),
      record: {
        condition: [
          {
            operand1: { ...scrip, field: 'LASTTRADEDPRICE' },
            operand2: { ...scrip, field: 'USE_VALUE', value },
            operator,
          },
        ],
        data: {
          remarks: `${symbol} ${operator} ${value / 100}`,
          userid: client.userId,
          tenantid: TENANT,
          symbol,
          alertType: 'PRICE',
          category: 'EQ',
        },
        expiration: 'GTC',
        createDate: new Date(clock.now() - 2 * DAY).toISOString(),
      },
    })
  }
  const orders = ['HDFCBANK', 'ICICIBANK', 'SBIN'].map((symbol) => cartOrder(shareOfSymbol(symbol), 5))
  client.carts.push(newCart('BANKS', orders, client.userId))
}
