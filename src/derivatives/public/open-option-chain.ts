import type { OptionExpiryRow } from '@/core/database'
import type { ListBasket } from '@/scripmaster/scripmaster.routes'
import { optionChainScreen } from '../derivatives.routes'

/** Opens an underlying's option chain at the expiry with the given index. */
export function openOptionChain(
  { sSymbol, sExchange, expryDates }: Omit<OptionExpiryRow, 'sDesc'>,
  expiryIndex: number,
  basket: ListBasket = { watchlistData: '', scripIndex: 0, selecteScrips: [], deletedScrips: [] },
) {
  optionChainScreen.go({
    selectContractForOption: { sSymbol: sSymbol.toUpperCase(), sExchange: sExchange.toUpperCase() },
    distinctOptExpiryDate: expryDates.map(({ key }) => key),
    selectedIdxOptnChain: expiryIndex,
    ...basket,
  })
}
