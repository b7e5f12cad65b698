import { priceText } from '../figures/price-text'

export interface PricePoint {
  /** Seconds of the Indian wall clock since 1 January 1980, as the gateway and the feed count them. */
  time: number
  close: number
  /** For candles; each defaults to `close`. */
  open?: number
  high?: number
  low?: number
}

/** A point as it is drawn. Its `time` counts from 1970 and gives the Indian wall clock when it is read as UTC. */
export type Bar = Required<PricePoint>

const secondsUntil1980 = Date.UTC(1980, 0, 1) / 1000

/** Returns undefined for a point with a time or a price that is not a number. */
export function barOf({ time, close, open = close, high = close, low = close }: PricePoint): Bar | undefined {
  if (![time, open, high, low, close].every(Number.isFinite)) return undefined
  return { time: time + secondsUntil1980, open, high, low, close }
}

/** The chart library needs strictly rising times. Of two points with the same time the later one counts. */
export function barsOf(points: readonly PricePoint[]): Bar[] {
  const byTime = new Map<number, Bar>()
  for (const bar of points.map(barOf)) if (bar) byTime.set(bar.time, bar)
  return [...byTime.values()].sort((a, b) => a.time - b.time)
}

/** Returns a date whose local fields show the bar's Indian time, whatever the phone's time zone. */
export function wallClock(time: number) {
  const utc = new Date(time * 1000)
  const day = [utc.getUTCFullYear(), utc.getUTCMonth(), utc.getUTCDate()] as const
  return new Date(...day, utc.getUTCHours(), utc.getUTCMinutes(), utc.getUTCSeconds())
}

const dayOf = (bar: Bar) => Math.floor(bar.time / 86_400)

/** True unless there are several bars and each is on a day of its own. */
export const isIntraday = (bars: readonly Bar[]) =>
  bars.length < 2 || bars.some((bar, at) => at > 0 && dayOf(bar) === dayOf(bars[at - 1]!))

/** "27 Jun 09:15" or "27 Jun 2025". */
export function momentText(time: number, intraday: boolean) {
  const [, day, month, year, clock] = new Date(time * 1000).toUTCString().split(' ')
  return [day, month, intraday ? clock?.slice(0, 5) : year].join(' ')
}

export const figureText = (price: number, decimals: number) => priceText(price.toFixed(decimals))
