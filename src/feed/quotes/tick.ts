import { computed, markRaw, shallowRef, type ShallowRef } from 'vue'
import { clsTradingMethod } from '@/market'
import { isScrollStrained } from '@/ui/components/lists/scroll-strain'
import { beforePriceFrame } from './frame'
import type { Quote } from './purposes'

/** A price as a row shows it: formatted texts, the colour class of the change, and the tint of the last tick. */
export interface Tick {
  /** False until the first quote. The texts read "0.00" meanwhile, which is not a price. */
  hasQuote: boolean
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

type Tint = ShallowRef<Tick['BGChangeCSS']>

const tintMilliseconds = 300
/** The active tints with their end times, earliest first. */
const tinted = new Map<Tint, number>()
let timer: ReturnType<typeof setTimeout> | undefined

/** Ends the tints that are due by `until`, and returns the end time of the next one. */
function endTints(until: number) {
  for (const [tint, end] of tinted) {
    if (end > until) return end
    tinted.delete(tint)
    tint.value = 'nochange-bg'
  }
}

/** One timer serves all rows. While scrolling misses frames, tints end only in the frames that change prices. */
function onTimer() {
  if (isScrollStrained.value) beforePriceFrame(endDueTints)
  else endDueTints()
}

function endDueTints() {
  const now = performance.now()
  const next = endTints(now)
  timer = next === undefined ? undefined : setTimeout(onTimer, next - now)
}

/** Ends the tints that are nearly over in a frame that is drawn anyway, so that they need no frame of their own. */
export const endFadingTints = () => void endTints(performance.now() + 50)

function startTint(tint: Tint, before: number, now: number) {
  // The first price is not a rise.
  if (!before || !now || before === now) return
  tint.value = now > before ? 'uptrend-bg' : 'downtrend-bg'
  tinted.delete(tint)
  tinted.set(tint, performance.now() + tintMilliseconds)
  timer ??= setTimeout(onTimer, tintMilliseconds)
}

interface Prices {
  price?: string | number
  close?: string | number
  decimals: number
}

export interface TickSource {
  readonly tick: Readonly<Tick>
  /** Applies a quote. Without a last price, the close is shown with no change. */
  show(quote: Quote): void
}

/** The texts are computed only when they are read: most rows of a long list are out of sight. */
export function tickSource(): TickSource {
  const last = shallowRef<Prices>({ decimals: 2 })
  const tint: Tint = shallowRef('nochange-bg')
  const change = computed(() =>
    clsTradingMethod.getChangeInRs(last.value.price, last.value.close, last.value.decimals),
  )
  return {
    tick: markRaw({
      get hasQuote() {
        return Boolean(last.value.price)
      },
      get LTP() {
        return String(last.value.price || '0.00')
      },
      get NetChangeInRs() {
        return change.value[0]
      },
      get PercNetChange() {
        return change.value[1]
      },
      get LTPTrend() {
        return change.value[2]
      },
      get PercNetChangeRaw() {
        return change.value[3]
      },
      get BGChangeCSS() {
        return tint.value
      },
    }),
    show(quote) {
      const close = 'BestFiveData' in quote ? quote.ClosePrc : quote.ClosePrice
      const price = [quote.LTP, close].find(Number)
      const before = last.value
      // A message may leave the prices out.
      if (!price && before.price) return
      if (price === before.price && close === before.close) return
      last.value = { price, close, decimals: quote.PriceFormat }
      startTint(tint, Number(before.price), Number(price))
    },
  }
}
