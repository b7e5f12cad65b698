/*
 * Serves two kinds of price chart for one instrument, both drawn from the same price history. The
 * chart of today comes as rows of numbers scaled by the instrument's locator. The chart of past
 * days comes as one packed text a day: prices in hundredths, written as differences and then
 * shortened with the table of chart symbols. The two do not overlap, since the past ends with
 * yesterday.
 */
import { chartSymbols } from '@/core/constants/market/chart-symbols'
import { clock, DAY, dayText, indianTime, momentOf, secondsSince1980 } from '../../clock'
import { locatorOf } from '../../market/instrument'
import { dayStart, prices, type Candle } from '../../market/prices'
import { fieldsOf, numberOf } from '../gateway'
import { byMask, known, reference, result } from './reference'

const MINUTE = 60_000
/** Twenty years of trading days. */
const MOST_DAYS = 5000

/**
 * Longer pieces have to be tried first, or a short piece that begins a longer one would always win
 * and the longer one would never be used.
 */
const longestFirst = Object.entries(chartSymbols).sort(([, a], [, b]) => b.length - a.length)

/** Whole pieces become letters; a letter once written is not looked at again. */
function packed(text: string): string {
  let [rest, written] = [text, '']
  while (rest) {
    // Without a match both defaults apply: the first character is written as it is and also counts
    // as the piece. So every round takes at least one character off, and the loop ends.
    const [letter = rest.slice(0, 1), piece = letter] =
      longestFirst.find(([, one]) => rest.startsWith(one)) ?? []
    written += letter
    rest = rest.slice(piece.length)
  }
  return written
}

const hundredths = (price: number) => Math.round(price * 100)

/**
 * Order and signs matter to whoever unpacks this: high counts from open, low is how far open lies
 * above it, and close counts from low. Open 100, high 102.5, low 99, close 101 and volume 5000
 * give "10000,250,100,200,5000" before packing.
 */
const packedDay = ({ open, high, low, close, volume }: Candle) =>
  packed(
    [
      hundredths(open),
      hundredths(high) - hundredths(open),
      hundredths(open) - hundredths(low),
      hundredths(close) - hundredths(low),
      volume,
    ].join(),
  )

export const routes = [
  /** The day so far; the last point stands where the price stands now. */
  reference('POST', 'v1/getChartData', ({ body }) => {
    const { MktSegId, Token, TimeInterval } = fieldsOf(body)
    const instrument = known(byMask(MktSegId, Token))
    // An interval of 0 would make steps of no length, so a minute is the least.
    const step = Math.max(1, numberOf(TimeInterval)) * MINUTE
    const now = clock.now()
    const candles = prices.history(instrument, dayStart(now), now, step)
    const [last, price] = [candles.at(-1), prices.last(instrument)]
    // High and low are widened along with the close, so that the candle still encloses its own
    // closing price.
    if (last)
      Object.assign(last, { close: price, high: Math.max(last.high, price), low: Math.min(last.low, price) })
    const scaled = (amount: number) => Math.round(amount * locatorOf(instrument))
    return result([
      candles.map(({ time, open, high, low, close, volume }) => ({
        Time: String(secondsSince1980(time)),
        nOpen: scaled(open),
        nHigh: scaled(high),
        nLow: scaled(low),
        nClose: scaled(close),
        nTotalQtyTraded: volume,
      })),
    ])
  }),

  /** The last so many days of trading, 0 for all that there are. */
  reference('POST', 'v1/getHistoricChartData', ({ body }) => {
    const { MktSegId, Token, Records } = fieldsOf(body)
    const instrument = known(byMask(MktSegId, Token))
    const count = Math.min(numberOf(Records) || MOST_DAYS, MOST_DAYS)
    const days: number[] = []
    // Walks back from yesterday and counts weekdays only, so 5 records always span a weekend.
    // Holidays are not skipped.
    for (let day = momentOf(clock.today(), '09:15') - DAY; days.length < count; day -= DAY)
      if (![0, 6].includes(indianTime(day).weekday)) days.push(day)
    // The days were gathered latest first and are turned to run forward. The step of 6.25 hours is
    // the whole session from 09:15 to 15:30, which makes one candle a day.
    return result([
      days.reverse().flatMap((day) =>
        prices
          .history(instrument, day, momentOf(dayText(day), '15:30'), 6.25 * 60 * MINUTE)
          .map((candle) => ({
            nLastUpdatedDate: String(secondsSince1980(day)),
            sData: packedDay(candle),
          })),
      ),
    ])
  }),
]
