/*
 * Supplies the currency market with spot rows and their closing prices, and with the descriptions
 * from which `contractsOn` makes futures and options. Both number the pairs as `FIRST_TOKEN` plus
 * position, so an underlying's `assetToken` is the token of its spot row. The cross pair has two
 * functions of its own and takes the next number.
 */
import { instrumentOf, type Underlying } from './contracts'
import { monthlyExpiries, weeklyExpiries } from './expiries'
import { segments, type Segment } from './segments'
import type { Listing } from './shares'

const pairs = [
  { symbol: 'USDINR', name: 'US Dollar - Rupee', price: 83.065, step: 0.25 },
  { symbol: 'EURINR', name: 'Euro/Rupee', price: 90.4275, step: 0.25 },
  { symbol: 'GBPINR', name: 'Pound Sterling - Rupee', price: 105.58, step: 0.25 },
  { symbol: 'JPYINR', name: 'Japanese Yen - Rupee', price: 56.19, step: 0.25 },
] as const

const FRIDAY = 5
/**
 * Tokens run from 501 to 504 in the order of `pairs`, alike in each spot segment, and the cross
 * pair gets 505. Reordering `pairs` renumbers the spot rows.
 */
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

/**
 * `strikes` counts one side only: USDINR at 83.065 with a step of 0.25 has its middle at 83, so 24
 * a side reach from 77 to 89.
 */
const markets: readonly { segment: Segment; strikes: number; weeks: number }[] = [
  { segment: segments.nseCurrency, strikes: 24, weeks: 10 },
  { segment: segments.bseCurrency, strikes: 16, weeks: 8 },
  { segment: segments.msxCurrency, strikes: 8, weeks: 0 },
]

export const currencyUnderlyings = (): Underlying[] =>
  markets.flatMap(({ segment, strikes, weeks }) =>
    pairs.map(({ symbol, name, price, step }, index) => ({
      segment,
      symbol,
      name,
      price,
      assetToken: FIRST_TOKEN + index,
      kind: 'CUR',
      lot: 1000,
      tick: 0.0025,
      freeze: 1_000_000,
      futures: (now) => monthlyExpiries(now, 12, FRIDAY),
      spreads: 1,
      options: {
        // A month's last Friday can be in both lists with the same closing time; the `Set` in
        // `contractsOn` then keeps one.
        expiries: (now) => [...weeklyExpiries(now, FRIDAY, weeks), ...monthlyExpiries(now, 3, FRIDAY)],
        step,
        strikes,
      },
    })),
  )

/** A pair that is priced in dollars; profit and loss are converted at the reference rate `DOLLAR`. */
export const CROSS_PAIR = 'EURUSD'
export const DOLLAR = 83.065

const cross = { name: 'Euro/US Dollar', token: FIRST_TOKEN + pairs.length, price: 1.0886, tick: 0.0001 }

export const crossListing = (): Listing => ({
  close: cross.price,
  instrument: instrumentOf(segments.nseCurrencySpot, {
    nToken: cross.token,
    sSymbol: CROSS_PAIR,
    sInstrumentName: 'UNDCUR',
    nPriceTick: Math.round(cross.tick * segments.nseCurrencySpot.locator),
    sDerivitiveDesc: `${cross.name}--${CROSS_PAIR} SPOT`,
    nFOExists: 1,
  }),
})

export const crossUnderlying = (): Underlying => ({
  segment: segments.nseCurrency,
  symbol: CROSS_PAIR,
  name: cross.name,
  price: cross.price,
  assetToken: cross.token,
  kind: 'CUR',
  lot: 1000,
  tick: cross.tick,
  freeze: 1_000_000,
  // Without `options` and `spreads`, `contractsOn` makes just these three futures.
  futures: (now) => monthlyExpiries(now, 3, FRIDAY),
})
