import { shallowReactive } from 'vue'
import { clsTradingMethod } from '@/market'
import type { Quote } from './purposes'

/** A price as a row shows it: ready texts, the colour class of the change, and the tint of the last tick. */
export interface Tick {
  LTP: string
  /** "+12.50" */
  NetChangeInRs: string
  /** "(+1.25%)" */
  PercNetChange: string
  /** For sorting. */
  PercNetChangeRaw: number
  LTPTrend: 'color-positive' | 'color-negative' | ''
  /** For 300 ms after a rise or a fall. */
  BGChangeCSS: 'uptrend-bg' | 'downtrend-bg' | 'nochange-bg'
}

export const newTick = (): Tick =>
  shallowReactive({
    LTP: '0.00',
    NetChangeInRs: '0.00',
    PercNetChange: '(0.00)',
    PercNetChangeRaw: 0,
    LTPTrend: '',
    BGChangeCSS: 'nochange-bg',
  })

const tintMilliseconds = 300
/** The latest ticks, in the order in which their tints end. */
const tinted = new Map<Tick, number>()
let timer: ReturnType<typeof setTimeout> | undefined

/** Ends the tints that are due until then, and answers when the next one is. */
function endTints(until: number) {
  for (const [tick, end] of tinted) {
    if (end > until) return end
    tinted.delete(tick)
    tick.BGChangeCSS = 'nochange-bg'
  }
}

/** One timer for all rows. */
function onTimer() {
  const now = performance.now()
  const next = endTints(now)
  timer = next === undefined ? undefined : setTimeout(onTimer, next - now)
}

/** For a frame that is drawn anyway: tints that are nearly over go with it, and need no frame of their own. */
export const endFadingTints = () => void endTints(performance.now() + 50)

function tint(tick: Tick, before: number, now: number) {
  // The first price is no rise from nothing.
  if (!before || !now || before === now) return
  tick.BGChangeCSS = now > before ? 'uptrend-bg' : 'downtrend-bg'
  tinted.delete(tick)
  tinted.set(tick, performance.now() + tintMilliseconds)
  timer ??= setTimeout(onTimer, tintMilliseconds)
}

/** Writes a price into a row's texts. Without a last price the close stands there, unchanged. */
export function show(tick: Tick, quote: Quote) {
  const close = 'BestFiveData' in quote ? quote.ClosePrc : quote.ClosePrice
  const price = Number(quote.LTP) ? quote.LTP : close
  const [change, percent, trend, percentage] = clsTradingMethod.getChangeInRs(price, close, quote.PriceFormat)
  const before = Number(tick.LTP)
  tick.LTP = String(price || '0.00')
  tick.NetChangeInRs = change
  tick.PercNetChange = percent
  tick.PercNetChangeRaw = percentage
  tick.LTPTrend = trend
  tint(tick, before, Number(price))
}
