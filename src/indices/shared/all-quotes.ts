import type { clsScripKey } from '@/core/records'
import { g } from '@/core/state'
import type { clsTouchlineResponse } from '@/feed'
import { beforePriceFrame } from '@/feed/quotes/frame'

/** How long the next quote is waited for. What is not traded may never have one. */
const patience = 1000

/**
 * Resolves when a new quote of each of these scrips has come, and rows have taken it over, or when no more of them
 * come. The scrips must be subscribed by then.
 */
export function quotesOfAll(keys: readonly clsScripKey[]): Promise<void> {
  const missing = new Set(keys.map(String))
  if (!missing.size) return Promise.resolve()
  return new Promise((resolve) => {
    const end = () => {
      clearTimeout(timer)
      g.pubsub.unsubscribe('MTLRES', receive)
      beforePriceFrame(resolve)
    }
    const receive = ({ Scrip }: clsTouchlineResponse) => {
      if (!missing.delete(String(Scrip))) return
      clearTimeout(timer)
      if (missing.size) timer = setTimeout(end, patience)
      else end()
    }
    let timer = setTimeout(end, 2 * patience)
    g.pubsub.subscribe('MTLRES', receive)
  })
}
