import { Model } from '@/core/screen'
import type { WatchlistPage } from './watchlist.page'

/** Which of the sheets over the list are open. */
export class WatchlistSheets extends Model {
  /** The choice of a list. */
  showWatchListSelection = false
  /** What can be done with the shown list. */
  showContext = false
  /** Sort and filter, of scrips or of funds; `showExpandedFilter` while it stands at the top. */
  showFilterPopup = false
  showExpandedFilter = false
  showRename = false

  constructor(private readonly page: WatchlistPage) {
    super()
  }
}
