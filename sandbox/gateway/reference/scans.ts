/*
 * Holds the table of scans that the screener offers and the function that ranks instruments by one
 * of them. A scan is little more than a scoring function: `run` fetches a quote for each
 * candidate, works out the change, hands both to the score and keeps the best of what is above 0.
 * A scan therefore says that a scrip does not fit by returning 0 or less, and needs no filter of
 * its own. Nothing is kept between runs.
 */
import type { Instrument } from '../../market/instrument'
import { prices, type Quote } from '../../market/prices'

/** One measure by which scrips are sought. */
export interface Scan {
  id: number
  name: string
  /**
   * Made from the id by `scan`, and the name by which a screener call picks its scan, so it must
   * be unique across all groups.
   */
  key: string
  /** The highest come first; what has none above 0 is not among them. */
  score: (quote: Quote, change: number) => number
  /** Which figure is written beside the scrip. */
  shows: keyof Quote | ''
  /** The only kind of contract it is about. */
  kind?: string
}

/**
 * Has no argument for `kind`; the few scans that need one add it by spreading the result.
 */
const scan = (id: number, name: string, score: Scan['score'], shows: Scan['shows'] = ''): Scan => ({
  id,
  name,
  key: `SCAN_${id}`,
  score,
  shows,
})

export interface ScanGroup {
  name: string
  /**
   * The first word, in lower case, is also sent as the image path, so 'OI Based' gives 'oi'.
   */
  category: 'Price Based' | 'Volume Based' | 'OI Based' | 'Market Diary'
  /** E for shares, D for their derivatives, C for commodities, X for currencies. */
  markets: string
  description: string
  /**
   * Only the first two are sent in the group's row; a third could be run by its key but would not
   * be listed.
   */
  scans: readonly Scan[]
  /**
   * The group is still sent, marked as not enabled, so it keeps its place and the numbers of the
   * others stay the same.
   */
  isOff?: boolean
}

const group = (
  name: string,
  category: ScanGroup['category'],
  markets: string,
  description: string,
  ...scans: Scan[]
): ScanGroup => ({ name, category, markets, description, scans })

/**
 * Below 0 when open interest shrinks. The scans for shrinking interest turn the sign, so that the
 * greatest loss comes first.
 */
const built = ({ openInterestChange }: Quote) => openInterestChange
/**
 * Above 0 only while the price is over 90% of the goal: 95 against 100 gives 0.05, and 89 gives
 * -0.01 and drops out. For a low the two are swapped, so a price of 105 over a low of 100 gives
 * about 0.052, while 112 is already too far away.
 */
const near = (price: number, goal: number) => price / goal - 0.9

/** All that the screener offers. Groups without scans have screens of their own, which fetch their data elsewhere. */
export const scanGroups: readonly ScanGroup[] = [
  group(
    'Top Gainers / Losers',
    'Price Based',
    'EDCX',
    'What has moved most today',
    scan(1, 'Gainers', (_quote, change) => change),
    scan(2, 'Losers', (_quote, change) => -change),
  ),
  group(
    '52 Week High/Low',
    'Price Based',
    'E',
    'Near the highest or the lowest price of a year',
    scan(3, '52 Week High', ({ last, yearHigh }) => near(last, yearHigh), 'yearHigh'),
    scan(4, '52 Week Low', ({ last, yearLow }) => near(yearLow, last), 'yearLow'),
  ),
  group(
    'Upper/Lower Circuit',
    'Price Based',
    'E',
    'On the way to the end of the price band',
    scan(6, 'Upper Circuit', ({ last, highest }, change) => (change > 0 ? last / highest : 0), 'highest'),
    scan(7, 'Lower Circuit', ({ last, lowest }, change) => (change < 0 ? lowest / last : 0), 'lowest'),
  ),
  group(
    'Rising / Falling from Open',
    'Price Based',
    'EDCX',
    'Since this morning',
    scan(8, 'Rising', ({ open, last }) => last / open - 1),
    scan(9, 'Falling', ({ open, last }) => open / last - 1),
  ),
  group(
    'Most Active',
    'Volume Based',
    'EDCX',
    'By quantity and by value',
    scan(5, 'By Volume', ({ volume }) => volume, 'volume'),
    scan(12, 'By Value', ({ volume, average }) => volume * average, 'volume'),
  ),
  group(
    'Most Active Index/Stocks Options',
    'Volume Based',
    'D',
    'Options that are traded most',
    { ...scan(13, 'Index Options', ({ volume }) => volume, 'volume'), kind: 'OPTIDX' },
    { ...scan(16, 'Stock Options', ({ volume }) => volume, 'volume'), kind: 'OPTSTK' },
  ),
  group(
    'Future OI Gainers/losers',
    'OI Based',
    'DCX',
    'Open interest that grew or shrank most',
    scan(14, 'OI Gainers', built, 'openInterest'),
    scan(15, 'OI Losers', (quote) => -built(quote), 'openInterest'),
  ),
  group(
    'Long Built Up / Unwinding',
    'OI Based',
    'DCX',
    'Price and open interest move together',
    scan(18, 'Long Built Up', (quote, change) => (change > 0 ? built(quote) : 0), 'openInterest'),
    scan(19, 'Long Unwinding', (quote, change) => (change < 0 ? -built(quote) : 0), 'openInterest'),
  ),
  group(
    'Short Built Up / Covering',
    'OI Based',
    'DCX',
    'Price and open interest part',
    scan(20, 'Short Built Up', (quote, change) => (change < 0 ? built(quote) : 0), 'openInterest'),
    scan(21, 'Short Covering', (quote, change) => (change > 0 ? -built(quote) : 0), 'openInterest'),
  ),
  group(
    'Advance / Decline',
    'Market Diary',
    'E',
    'What rises and what falls',
    scan(22, 'Advance', (_quote, change) => change),
    scan(23, 'Decline', (_quote, change) => -change),
  ),
  group('FII/DII/MF ACTIVITY', 'Market Diary', 'E', 'What big investors buy and sell'),
  group('BULK/BLOCK DEALS', 'Market Diary', 'E', 'Big deals, and who made them'),
  group('MERGER & ACQUISITION', 'Market Diary', 'E', 'Companies that join or part'),
  group('PREMIUM / DISCOUNT', 'Market Diary', 'D', 'Futures dearer or cheaper than the share'),
  // New ones come last: their places are their numbers, by which phones remember favourites.
  group(
    'Near Day High / Low',
    'Price Based',
    'EDCX',
    'At the edge of what was paid today',
    scan(24, 'Day High', ({ last, high }) => near(last, high), 'high'),
    scan(25, 'Day Low', ({ last, low }) => near(low, last), 'low'),
  ),
  {
    ...group('Delivery Leaders', 'Volume Based', 'E', 'Shares that are bought to be kept'),
    isOff: true,
  },
]

/**
 * Carries the quote and the change along with the score, so that the rows are written from the
 * same figures by which the scrip was ranked.
 */
export interface Found {
  instrument: Instrument
  quote: Quote
  change: number
  score: number
}

/** Those among the candidates that fit, the best of them first. */
export const run = (score: Scan['score'], candidates: readonly Instrument[], count = 50): Found[] =>
  candidates
    .map((instrument) => {
      // Quoted once for each candidate; score and row then can't disagree.
      const quote = prices.quote(instrument)
      // In percent of the close: from 200 to 205 is 2.5. A close of 0 counts as no change, because
      // dividing by it would give no usable number.
      const change = quote.close ? (100 * (quote.last - quote.close)) / quote.close : 0
      // From here on the work is done on new arrays, so sorting leaves the caller's candidates in
      // their order.
      return { instrument, quote, change, score: score(quote, change) }
    })
    .filter((found) => found.score > 0)
    .sort((a, b) => b.score - a.score)
    .slice(0, count)
