/*
 * Fills in what a client would have gathered before today: payments of earlier days, price alerts
 * and a cart of orders. Everything is added to the client or the ledger directly, so the cash
 * balance isn't touched. The helpers for payments and alerts are exported and take any client,
 * while the last function picks the data for the practice client.
 */
import { clock, DAY } from '../clock'
import { firmOfSymbol, shareOf } from '../corporate/firms'
import { cartOrder } from '../corporate/recommendations'
import { newCart } from '../exchange/carts'
import { FUNDS, TRADING, type Movement } from '../exchange/movements'
import { nextNumber } from '../exchange/numbers'
import { TENANT } from '../gateway/tenant'
import { locatorOf, toTick, type Instrument } from '../market/instrument'
import { prices } from '../market/prices'
import type { Client } from './client'

function shareOfSymbol(symbol: string): Instrument {
  const firm = firmOfSymbol(symbol)
  if (!firm) throw new Error(`There is no share ${symbol}`)
  return shareOf(firm)
}

/** Money that came and went on earlier days. The opening balance already includes it. */
export function addEarlierMovements({ ledger }: Client, count: number): void {
  const kinds = [
    ['added', 'SUCCESS'],
    ['withdrawn', 'ACCEPTED'],
    ['added', 'SUCCESS'],
    ['moved', 'SUCCESS'],
    ['added', 'FAILED'],
    ['withdrawn', 'CANCELLED'],
  ] as const
  // Index 0 is the latest movement and has the highest number; kinds repeat after six, so twelve
  // movements hold each of them twice.
  const earlier = Array.from({ length: count }, (_, i): Movement => {
    const [kind, status] = kinds[i % kinds.length] ?? kinds[0]
    // Amounts run from 2500 to 50000 in steps of 2500: for index 3, 21 % 20 is 1, which gives
    // 5000. In a short list the gaps widen with age, so index 3 lies 1 + 9 * 0.7 = 7.3 days back.
    return {
      no: String(80_000 - i),
      kind,
      status,
      amount: 2500 * (1 + ((i * 7) % 20)),
      productId: kind === 'moved' ? FUNDS : TRADING,
      fromProductId: kind === 'moved' ? TRADING : '',
      bank: kind === 'moved' ? '' : 'Practice Bank',
      bankRef: kind === 'added' ? String(40_000_000 - i) : '',
      // A long list stays within the last week, which every report's range includes.
      at: clock.now() - DAY - Math.round(count > 50 ? (i * 5 * DAY) / count : i * i * 0.7 * DAY),
    }
  })
  // Reversed to run from oldest to latest, then put in front of the movements that the ledger has
  // already.
  ledger.movements.unshift(...earlier.reverse())
}

/** An alert as the app writes it. */
export function addAlert(
  client: Client,
  instrument: Instrument,
  [watched, operator, compared]: readonly [watched: string, operator: string, compared: string],
  details: { value?: number; kind?: string; remarks?: string; forToday?: boolean; triggeredAt?: number } = {},
): void {
  // Without a kind, the alert's type is the compared field as it was passed in, before it is put
  // into capitals.
  const { value = 0, kind = compared, remarks = '', forToday, triggeredAt = 0 } = details
  const scrip = { marketsegment: instrument.nMarketSegmentId, token: String(instrument.nToken) }
  // The fields are in capitals on the alert itself, while the record keeps the caller's spelling.
  // An alert for today carries the day and expires with -1; any other has no day and is "GTC".
  client.alerts.push({
    id: nextNumber('alert'),
    instrument,
    watched: watched.toUpperCase(),
    operator,
    compared: compared.toUpperCase(),
    value,
    day: forToday ? clock.today() : undefined,
    triggeredAt,
    record: {
      condition: [
        {
          operand1: { ...scrip, field: watched },
          operand2: { ...scrip, field: compared, value },
          operator,
        },
      ],
      data: {
        remarks,
        userid: client.userId,
        tenantid: TENANT,
        symbol: instrument.sSymbol,
        alertType: kind,
        category: instrument.nExpiryDate ? 'FAO' : 'EQ',
      },
      expiration: forToday ? -1 : 'GTC',
      createDate: new Date(clock.now() - 2 * DAY).toISOString(),
    },
  })
}

/** The alerts of ZOLT01, one of which has gone off already, a cart and the money of earlier days. */
export function prepare(client: Client): void {
  addEarlierMovements(client, 12)
  for (const [symbol, operator, part, hoursAgo] of [
    ['RELIANCE', '>=', 1.05, 0],
    ['TCS', '<=', 0.94, 0],
    ['INFY', '>=', 0.98, 20],
  ] as const) {
    const instrument = shareOfSymbol(symbol)
    // The price is scaled by the instrument's locator and rounded to a whole number. With a
    // locator of 100, a close of 1000 and a part of 1.05 the value is 105000, which the remark
    // shows as 1050.
    const value = Math.round(toTick(instrument, prices.close(instrument) * part) * locatorOf(instrument))
    // Zero hours passes through the && as 0, which marks an alert that hasn't gone off; only INFY
    // gets a real moment, 20 hours ago.
    addAlert(client, instrument, ['LASTTRADEDPRICE', operator, 'USE_VALUE'], {
      value,
      kind: 'PRICE',
      remarks: `${symbol} ${operator} ${value / 100}`,
      triggeredAt: hoursAgo && clock.now() - hoursAgo * (DAY / 24),
    })
  }
  const orders = ['HDFCBANK', 'ICICIBANK', 'SBIN'].map((symbol) => cartOrder(shareOfSymbol(symbol), 5))
  client.carts.push(newCart('BANKS', orders, client.userId))
}
