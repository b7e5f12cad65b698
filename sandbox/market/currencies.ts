import { future, instrumentOf, optionChain, spread, type Underlying } from './contracts'
import { monthlyExpiries, weeklyExpiries } from './expiries'
import type { Instrument } from './instrument'
import { segments, type Segment } from './segments'
import type { Listing } from './shares'

const pairs = [
  { symbol: 'USDINR', name: 'US Dollar - Rupee', price: 83.065, step: 0.25 },
  { symbol: 'EURINR', name: 'Euro/Rupee', price: 90.4275, step: 0.25 },
  { symbol: 'GBPINR', name: 'Pound Sterling - Rupee', price: 105.58, step: 0.25 },
  { symbol: 'JPYINR', name: 'Japanese Yen - Rupee', price: 56.19, step: 0.25 },
] as const

const FRIDAY = 5
const FIRST_TOKEN = 501

const spots: readonly Segment[] = [segments.nseCurrencySpot, segments.bseCurrencySpot, segments.msxSpot]

export const currencyListings = (): Listing[] =>
  spots.flatMap((segment) =>
    pairs.map(({ symbol, name, price }, index) => ({
      close: price,
      instrument: instrumentOf(segment, {
        nToken: FIRST_TOKEN + index,
        sSymbol: symbol,
        sInstrumentName: 'UNDCUR',
        nPriceTick: Math.round(0.0025 * segment.locator),
        sDerivitiveDesc: `${name}--${symbol} SPOT`,
        nFOExists: 1,
      }),
    })),
  )

const markets: readonly { segment: Segment; strikes: number; weeks: number }[] = [
  { segment: segments.nseCurrency, strikes: 24, weeks: 10 },
  { segment: segments.bseCurrency, strikes: 16, weeks: 8 },
  { segment: segments.msxCurrency, strikes: 8, weeks: 0 },
]

export function* currencyDerivatives(now: number): Generator<Instrument[]> {
  for (const { segment, strikes, weeks } of markets) {
    for (const [index, { symbol, name, price, step }] of pairs.entries()) {
      const of: Underlying = {
        segment,
        symbol,
        name,
        assetToken: FIRST_TOKEN + index,
        kind: 'CUR',
        lot: 1000,
        tick: 0.0025,
        freeze: 10_000,
      }
      const months = monthlyExpiries(now, 12, FRIDAY)
      const [near, next] = months
      yield months.map((expiry) => future(of, expiry))
      if (near && next) yield [spread(of, near, next)]
      for (const expiry of new Set([...weeklyExpiries(now, FRIDAY, weeks), ...months.slice(0, 3)]))
        yield optionChain(of, expiry, price, step, strikes)
    }
  }
}
