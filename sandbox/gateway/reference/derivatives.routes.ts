/*
 * Answers two questions about derivatives: which options lie nearest to the price of their
 * underlying, and how price and open interest of a contract moved together today. The first picks
 * one expiry and a band of strikes, then writes each option with its quote as a JSON text. The
 * second runs through the day's candles in three step sizes. Nothing is stored; both depend on the
 * present prices and clock.
 */
import { clock, DAY, secondsSince1980 } from '../../clock'
import { volatilityOf } from '../../market/fair-price'
import type { Instrument } from '../../market/instrument'
import { instruments } from '../../market/instruments'
import { dayStart, prices } from '../../market/prices'
import { openInterestAt } from '../../market/volumes'
import { byMask, reference, result } from './reference'

const STRIKES = 10

/** The options of the next expiry around the price of what they are about. */
export function nearestOptions(mask: number, symbol: string): Instrument[] {
  const options = instruments
    .bySymbol(symbol)
    .filter((row) => row.nMarketSegmentId === mask && row.sOptionType)
    .sort((a, b) => a.nExpiryDate - b.nExpiryDate)
  // Sorted by expiry, the first row sets the expiry for all. It is undefined when the symbol has
  // no options in this segment, which ends in an empty list, as does an unknown underlying.
  const [first] = options
  const spot = first && instruments.underlying(first)
  if (!spot) return []
  const price = prices.last(spot)
  const away = (row: Instrument) => Math.abs(Number(row.nStrikePrice1) - price)
  // Sorted twice on purpose: by distance from the price to cut off all but the nearest 20, then by
  // strike for the order in which they are shown. With a call and a put at each strike, 20 rows
  // are ten strikes.
  return options
    .filter(({ nExpiryDate }) => nExpiryDate === first.nExpiryDate)
    .sort((a, b) => away(a) - away(b))
    .slice(0, 2 * STRIKES)
    .sort((a, b) => a.nStrikePrice - b.nStrikePrice)
}

function optionText(option: Instrument): string {
  const quote = prices.quote(option)
  const spot = instruments.underlying(option)
  // The client gets a list of texts, each to be parsed on its own. Volatility is given in percent
  // with two decimals, or 0 without an underlying.
  return JSON.stringify({
    sOptionType: option.sOptionType,
    nStrikePrice: Number(option.nStrikePrice1),
    nLastTradedPrice: quote.last,
    nTotalQtyTraded: quote.volume,
    nOpenInterest: quote.openInterest,
    nImpliedVolatility: spot ? Number((100 * volatilityOf(option, prices.last(spot))).toFixed(2)) : 0,
  })
}

const MINUTE = DAY / 1440
/**
 * Position 0 is for open interest that does not grow, 1 for growing. A step from 100 to 102 with
 * growing interest is a "Long Build Up", with shrinking interest "Short Covering". An unchanged
 * price counts as up.
 */
const words = { up: ['Short Covering', 'Long Build Up'], down: ['Long Unwinding', 'Short Build Up'] }

/** What price and open interest say together about every step of the day, the earliest first. */
function buildUp(contract: Instrument, minutes: number) {
  const start = dayStart(clock.now())
  const step = minutes * MINUTE
  return prices.history(contract, start, clock.now(), step).map(({ time, open, close }) => {
    // For the step still running, the end lies ahead of the clock.
    const grows = openInterestAt(contract, time + step) > openInterestAt(contract, time)
    return {
      Key: secondsSince1980(time),
      Value: words[close >= open ? 'up' : 'down'][grows ? 1 : 0],
    }
  })
}

export const routes = [
  reference('GET', 'v1/PutCallMasterData/:mask/:symbol/*rest', ({ params }) =>
    result(nearestOptions(Number(params.mask), params.symbol ?? '').map(optionText)),
  ),
  reference('GET', 'v1/OIDataForScrip/:mask/:token/:column', ({ params }) => {
    const contract = byMask(params.mask, params.token)
    if (!contract) return result([])
    return result([
      {
        sOIBuilUP: buildUp(contract, 15),
        sOIBuilUP30Min: buildUp(contract, 30),
        sOIBuilUP60Min: buildUp(contract, 60),
      },
    ])
  }),
]
