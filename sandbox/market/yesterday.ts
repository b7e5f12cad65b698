import { clock, DAY, momentOf } from '../clock'
import type { Instrument } from './instrument'
import { prices, type Candle } from './prices'

const SESSION = 6.25 * 3_600_000

/** The whole of the day before, as one candle. */
export function yesterday(instrument: Instrument): Candle | undefined {
  const bell = momentOf(clock.today(), '09:15') - DAY
  return prices.history(instrument, bell, bell + SESSION, SESSION)[0]
}
