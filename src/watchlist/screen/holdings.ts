import { getHoldingsData, heldShares, holdingOf, type OwnHolding } from '@/account/holdings'
import { Model } from '@/core/screen'
import { isSameList, myHoldingsId } from '../lists/kinds-of-list'
import type { WatchlistPage } from './watchlist.page'

const namesOf = (holdings: readonly OwnHolding[]) =>
  holdings
    .map(({ ISIN }) => ISIN)
    .sort()
    .join()

/** The user's holdings, which make up a built-in list and add a line to the rows of every list. */
export class WatchlistHoldings extends Model {
  constructor(private readonly page: WatchlistPage) {
    super()
  }

  /** "My Holdings" loses what was sold, and gains what was bought. */
  async refresh() {
    await getHoldingsData()
    const { lists, selProfileId } = this.page
    if (isSameList(selProfileId, myHoldingsId) && namesOf(lists.shownHoldings) !== namesOf(heldShares()))
      await lists.load()
  }

  getHoldingsData() {
    return getHoldingsData()
  }

  applyHoldingToWatchlist() {
    for (const row of this.page.watchListScripts) row.holding = holdingOf(row.scripDetail)
  }
}
