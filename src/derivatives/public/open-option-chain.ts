import type { OptionExpiryRow } from '@/core/database'
import type { ScripCollection } from '@/scripmaster/public/scrip-collection'
import { optionChainScreen } from '../derivatives.routes'

/** Opens an underlying's option chain at the expiry with the given index. `basket` is a watchlist that is being filled. */
export function openOptionChain(
  { sSymbol, sExchange, expryDates }: Omit<OptionExpiryRow, 'sDesc'>,
  expiryIndex: number,
  basket?: ScripCollection,
) {
  optionChainScreen.go({
    selectContractForOption: { sSymbol: sSymbol.toUpperCase(), sExchange: sExchange.toUpperCase() },
    distinctOptExpiryDate: expryDates.map(({ key }) => key),
    selectedIdxOptnChain: expiryIndex,
    basket,
  })
}
