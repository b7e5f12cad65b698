import { clock, dayText, momentOf } from '../clock'
import { depthOf, type Level } from './depth'
import { fairPrice, floorOf, type PriceAt } from './fair-price'
import { tickOf, toTick, type Instrument } from './instrument'
import { keyOf } from './instruments'
import { openInterestAt, volumeAt } from './volumes'

/** Everything about the price of one instrument now. Prices in rupees, quantities in units (not lots). */
export interface Quote {
  last: number
  lastQuantity: number
  /** Milliseconds since 1970. */
  lastTime: number
  open: number
  high: number
  low: number
  /** Yesterday's. */
  close: number
  volume: number
  /** Average price of the day's trades. */
  average: number
  openInterest: number
  openInterestChange: number
  /** Orders outside of this band are refused. */
  lowest: number
  highest: number
  yearHigh: number
  yearLow: number
  totalBuy: number
  totalSell: number
  /** Best first; empty for an index. */
  buy: Level[]
  sell: Level[]
}

export interface Candle {
  time: number
  open: number
  high: number
  low: number
  close: number
  volume: number
}

interface Day {
  start: number
  open: number
  high: number
  low: number
  close: number
  yearHigh: number
  yearLow: number
  /** Up to here the day's high and low are known. */
  seenUntil: number
  /** What was traded here beside the market's own trades. */
  traded: number
  lastQuantity: number
}

type TickListener = (instrument: Instrument, quote: Quote) => void

const days = new Map<number, Day>()
const held = new Map<number, number>()
const untraded = new Set<number>()
const halted = new Map<number, number>()
const listeners = new Set<TickListener>()
const haltListeners = new Set<() => void>()
const key = (instrument: Instrument) => keyOf(instrument.nSegmentId, instrument.nToken)

const MINUTE = 60_000

/** When today's trading began. The practice market never closes, so the night has a day of its own. */
export function dayStart(moment: number): number {
  const day = dayText(moment)
  const bell = momentOf(day, '09:15')
  return moment >= bell ? bell : momentOf(day)
}

const atHaltOr = (instrument: Instrument, moment: number) =>
  Math.min(moment, halted.get(instrument.nSegmentId) ?? moment)

/** Set prices hold for everything that follows them too. */
const priceNow: PriceAt = (instrument, moment) =>
  held.get(key(instrument)) ?? fairPrice(instrument, atHaltOr(instrument, moment), priceNow)

const pricePast: PriceAt = (instrument, moment) => fairPrice(instrument, moment, pricePast)

function traded(instrument: Instrument, price: number): number {
  const rounded = Number(toTick(instrument, price).toFixed(4))
  return instrument.nSpread ? rounded : Math.max(rounded, tickOf(instrument))
}

function dayOf(instrument: Instrument, now: number): Day {
  const known = days.get(key(instrument))
  const start = dayStart(now)
  if (known?.start === start && known.seenUntil <= now) return known
  const open = traded(instrument, pricePast(instrument, start))
  const past = Array.from({ length: 12 }, (_, month) =>
    pricePast(instrument, start - month * 30 * 86_400_000),
  )
  const day: Day = {
    start,
    open,
    high: open,
    low: open,
    close: traded(instrument, pricePast(instrument, momentOf(dayText(start - 86_400_000), '15:30'))),
    yearHigh: traded(instrument, Math.max(...past) * 1.02),
    yearLow: traded(instrument, Math.min(...past) * 0.98),
    seenUntil: start,
    traded: 0,
    lastQuantity: 0,
  }
  days.set(key(instrument), day)
  return day
}

/** Looks at the time since the last look; a long gap is sampled. */
function extend(instrument: Instrument, day: Day, now: number, last: number): void {
  const gap = now - day.seenUntil
  if (gap > 5 * MINUTE && !held.has(key(instrument))) {
    const step = Math.max(gap / 40, MINUTE)
    for (let moment = day.seenUntil + step; moment < now; moment += step) {
      const price = traded(instrument, pricePast(instrument, moment))
      day.high = Math.max(day.high, price)
      day.low = Math.min(day.low, price)
    }
  }
  day.seenUntil = now
  day.high = Math.max(day.high, last)
  day.low = Math.min(day.low, last)
  day.yearHigh = Math.max(day.yearHigh, day.high)
  day.yearLow = Math.min(day.yearLow, day.low)
}

/** Shares with derivatives may move 10 % a day, others 20 %; an option may lose everything, and its band grows with it. */
function band(instrument: Instrument, { close, high, low }: Day): [number, number] {
  const room = Math.abs(close) * 3 + 100 * tickOf(instrument)
  if (instrument.nSpread) return [low - room, high + room]
  if (instrument.sOptionType) return [tickOf(instrument), Math.max(room, 2 * high)]
  const width = instrument.nFOExists || instrument.nAssetToken ? 0.1 : 0.2
  return [Math.max(close * (1 - width), floorOf(instrument)), close * (1 + width)]
}

export const prices = {
  quote(instrument: Instrument): Quote {
    const now = clock.now()
    const last = traded(instrument, priceNow(instrument, now))
    const day = dayOf(instrument, now)
    extend(instrument, day, now, last)
    const lastTime = atHaltOr(instrument, now)
    const volume = instrument.nIsIndex ? 0 : volumeAt(instrument, dayStart(now), lastTime) + day.traded
    const [lowest, highest] = band(instrument, day)
    const openInterest = openInterestAt(instrument, lastTime)
    return {
      last,
      lastQuantity: day.lastQuantity || instrument.nRegularLot,
      lastTime,
      open: day.open,
      high: day.high,
      low: day.low,
      close: day.close,
      volume,
      average: traded(instrument, (day.open + day.high + day.low + 2 * last) / 5),
      openInterest,
      openInterestChange: openInterest - openInterestAt(instrument, dayStart(now)),
      lowest: traded(instrument, lowest),
      highest: traded(instrument, highest),
      yearHigh: day.yearHigh,
      yearLow: day.yearLow,
      ...depthOf(instrument, last, lastTime, floorOf(instrument)),
    }
  },

  /** The quote as the feed publishes it: an untraded instrument has a close, bids and offers, and nothing of today. */
  published(instrument: Instrument): Quote {
    const quote = prices.quote(instrument)
    if (!untraded.has(key(instrument))) return quote
    return {
      ...quote,
      last: 0,
      lastQuantity: 0,
      open: 0,
      high: 0,
      low: 0,
      average: 0,
      volume: 0,
      openInterestChange: 0,
    }
  },

  /** Publishes an instrument as not yet traded today, until a client trades it or its price is set or released. */
  setUntraded(instrument: Instrument): void {
    untraded.add(key(instrument))
    prices.tick(instrument)
  },

  /** Only the last price, for those who need thousands. */
  last: (instrument: Instrument): number => traded(instrument, priceNow(instrument, clock.now())),

  /** Yesterday's close. */
  close: (instrument: Instrument): number => dayOf(instrument, clock.now()).close,

  /** The price's past between two moments; what a chart draws agrees with the ticks that were sent. */
  history(instrument: Instrument, from: number, to: number, step: number): Candle[] {
    const candles: Candle[] = []
    for (let time = from; time < to; time += step) {
      const points = [0, 0.3, 0.6, 0.999].map((part) =>
        traded(instrument, pricePast(instrument, Math.min(time + part * step, to))),
      )
      candles.push({
        time,
        open: points[0] ?? 0,
        high: Math.max(...points),
        low: Math.min(...points),
        close: points[3] ?? 0,
        volume: instrument.nIsIndex ? 0 : volumeAt(instrument, time, Math.min(time + step, to)),
      })
    }
    return candles
  },

  /** Puts the price where a test wants it, and holds it there until `release`. What follows it moves along. */
  set(instrument: Instrument, price: number): void {
    held.set(key(instrument), price)
    untraded.delete(key(instrument))
    prices.tick(instrument)
  },

  /** Lets one held price, or all of them, go back to the market. */
  release(instrument?: Instrument): void {
    for (const kept of [held, untraded]) {
      if (instrument) kept.delete(key(instrument))
      else kept.clear()
    }
  },

  /** A trade between practice clients counts as one of the market's. */
  trade(instrument: Instrument, quantity: number): void {
    const day = dayOf(instrument, clock.now())
    day.traded += quantity
    day.lastQuantity = quantity
    untraded.delete(key(instrument))
    prices.tick(instrument)
  },

  /** A halted segment takes no orders and fills none, and its prices stand still. */
  halt(segmentId: number): void {
    if (!halted.has(segmentId)) halted.set(segmentId, clock.now())
    haltListeners.forEach((listener) => listener())
  },

  resume(segmentId: number): void {
    if (halted.delete(segmentId)) haltListeners.forEach((listener) => listener())
  },

  isHalted: (segmentId: number): boolean => halted.has(segmentId),

  /** Told when a segment halts or goes on. */
  onHalt: (listener: () => void): void => void haltListeners.add(listener),

  /** Told of every price that is sent out. Returns the function that ends it. */
  onTick(listener: TickListener): () => void {
    listeners.add(listener)
    return () => listeners.delete(listener)
  },

  /** Sends an instrument's present price to all who listen. */
  tick(instrument: Instrument): void {
    if (!listeners.size) return
    const quote = prices.published(instrument)
    listeners.forEach((listener) => listener(instrument, quote))
  },
}

clock.onSet(() => days.clear())
