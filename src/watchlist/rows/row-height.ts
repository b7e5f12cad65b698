import { scripName } from '@/core/widgets'
import { isLargeFont } from '@/ui/design/look'
import type { WatchlistRow } from './watchlist-row'

/** Two lines in the normal font. */
const twoLines = 60
/** A symbol of this length fits beside its exchange and a six-figure price on a screen of 320 px. */
const longestSymbol = 10

/** Returns the height of a row in which nothing can wrap. Contracts, holdings, events and the large font all may. */
export function fixedHeightOf({ scripDetail, holding, hots }: WatchlistRow) {
  if (isLargeFont.value || holding || hots.length) return undefined
  const name = scripName(scripDetail, 'Watchlist')
  return name && !name.contract && name.symbol.length <= longestSymbol ? twoLines : undefined
}
