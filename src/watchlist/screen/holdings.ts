import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { getHoldingsData, holdingOf, markHeld } from '@/account/holdings'
import type { WatchlistPage } from './watchlist.page'

/** The user's holdings, which make up a built-in list and add a line to the rows of every list. */
export class WatchlistHoldings extends Model {
  constructor(private readonly page: WatchlistPage) {
    super()
  }

  getHoldingsData() {
    return getHoldingsData()
  }

  applyHoldingToWatchlist() {
    for (const row of this.page.watchListScripts) row.holding = holdingOf(row.scripDetail)
    for (const scrip of g.EventListScrip) markHeld(scrip)
  }
}
