import { Model } from '@/core/screen'
import type { WatchlistPage } from '../screen/watchlist.page'

/** The lists of mutual funds on the watchlist screen. */
export class WatchlistFunds extends Model {
  selMFProfileName = ''

  constructor(private readonly page: WatchlistPage) {
    super()
  }

  /** The screen has been opened, or mutual funds have just been allowed. Not called for guests. */
  async loadMFProfileList() {}

  /** Each time the screen comes into view. */
  async loadMFPortfolio() {}

  addMFScripToWatchlist() {}

  // The sheet "Sort & Filter" while funds are shown
  isMFFilterApplied = false
  mfGoBack() {}
  clearMFFilter() {}
}
