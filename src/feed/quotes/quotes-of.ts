import { hasInjectionContext, inject, markRaw } from 'vue'
import type { Screen, Widget } from '@/core/screen'
import { entryKey } from '@/ui/stack'
import { QuoteHolder } from './quote-holder'

interface Options {
  /** Sets `FullLtpReq` on the requests, which leaves out the cumulative open interest. */
  fullLtp?: boolean
}

/**
 * The live prices of a screen or widget: `readonly quotes = quotesOf(this)`. They pause while another screen covers
 * it. An owner with several lists for the same purpose creates a holder for each. While a holder's screen is shown, the
 * app displays its notice whenever prices are not live.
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
  const leaveEntry = entry?.join(visitor)
  if (entry) entry.catchUp(visitor)
  else quotes.resume()
  owner.lifespan.begin(() => () => {
    leaveEntry?.()
    quotes.pause()
  })
  return quotes
}
