import { hasInjectionContext, inject, markRaw } from 'vue'
import type { Screen, Widget } from '@/core/screen'
import { entryKey } from '@/ui/stack'
import { QuoteHolder } from './quote-holder'

interface Options {
  /** Leaves the cumulative open interest out: for the few scrips that a screen follows in depth. */
  fullLtp?: boolean
}

/**
 * The live prices of a screen or widget: `readonly quotes = quotesOf(this)`. They stop while another screen stands
 * above it and come back with it. One with several lists for the same purpose makes a holder for each.
 */
export function quotesOf(owner: Screen | Widget, { fullLtp = false }: Options = {}) {
  const quotes = markRaw(new QuoteHolder(owner, fullLtp))
  const entry = hasInjectionContext() ? inject(entryKey, undefined) : undefined
  const visitor = {
    willEnter: () => quotes.resume(),
    didEnter: () => {},
    willLeave: () => quotes.pause(),
    back: () => false,
  }
  const part = entry?.join(visitor)
  if (entry) entry.catchUp(visitor)
  else quotes.resume()
  owner.lifespan.begin(() => () => {
    part?.()
    quotes.pause()
  })
  return quotes
}
