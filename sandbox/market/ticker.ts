import type { Instrument } from './instrument'
import { prices, type Quote } from './prices'

const CALM_STEP = 250
const BUSY_STEP = 40

type Watcher = (due: readonly Due[]) => void

/** One scrip whose turn has come, with as many updates as the rate asks for. */
export interface Due {
  instrument: Instrument
  quotes: readonly Quote[]
}

let rate = 1
let timer: ReturnType<typeof setInterval> | undefined
const watched = new Map<Instrument, number>()
const watchers = new Set<Watcher>()

/** How many updates fall into this step; the odd ones by chance, so that scrips do not tick in step. */
const turns = (milliseconds: number) => Math.floor((rate * milliseconds) / 1000 + Math.random())

function step(milliseconds: number): void {
  const due: Due[] = []
  for (const instrument of watched.keys()) {
    const count = turns(milliseconds)
    if (count)
      due.push({ instrument, quotes: Array.from({ length: count }, () => prices.published(instrument)) })
  }
  if (due.length) watchers.forEach((watcher) => watcher(due))
}

function run(): void {
  clearInterval(timer)
  timer = undefined
  if (!watched.size || !watchers.size || rate <= 0) return
  const milliseconds = rate > 4 ? BUSY_STEP : CALM_STEP
  timer = setInterval(() => {
    try {
      step(milliseconds)
    } catch (error) {
      console.error('ticker', error)
    }
  }, milliseconds)
  timer.unref()
}

/** Moves the prices that somebody looks at; all others cost nothing until they are asked for. */
export const ticker = {
  /** Counted: a scrip ticks until everybody who watches it has let go. */
  watch(instrument: Instrument): void {
    watched.set(instrument, (watched.get(instrument) ?? 0) + 1)
    if (!timer) run()
  },

  release(instrument: Instrument): void {
    const count = (watched.get(instrument) ?? 0) - 1
    if (count > 0) watched.set(instrument, count)
    else watched.delete(instrument)
    if (!watched.size) run()
  },

  onDue(watcher: Watcher): () => void {
    watchers.add(watcher)
    if (!timer) run()
    return () => watchers.delete(watcher)
  },

  /** Updates a second for each scrip; 0 stops the market's own movement. */
  setRate(perSecond: number): void {
    rate = perSecond
    run()
  },
}
