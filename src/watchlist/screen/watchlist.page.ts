import type { clsScripDetail, WatchlistProfileEntry } from '@/core/records'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { WatchlistFunds } from '../funds/funds'
import { WatchlistSharing } from '../sharing/sharing'
import type { WatchlistParams } from '../watchlist.routes'
import { WatchlistEvents } from './events'
import { WatchlistFilter } from './filter'
import { WatchlistManagement } from './management'
import { WatchlistQuotes } from './quotes'
import { WatchlistSheets } from './sheets'
import type { WatchlistRow } from './watchlist-row'

export type Segment = 'Equityandothers' | 'mutualfunds'

/** The lists of scrips and funds that clients follow: the first screen, and the one that stays open. */
export class WatchlistPage extends Screen<WatchlistParams> {
  /** Which lists are shown. */
  scrip: Segment = 'Equityandothers'
  mfAllowed = g.mfAllowed

  /** The client's own lists, in the order of the sync. */
  ownLists: WatchlistProfileEntry[] = []
  /** The list on show. */
  selProfile?: WatchlistProfileEntry
  /** As it is stored: text, or the number of a built-in list. */
  defaultWatchListID: string | number = '0'

  /** The scrips of the shown list, in its order. */
  profileScrips: clsScripDetail[] = []
  /** One row for each of them that can still be traded. */
  watchListScripts: WatchlistRow[] = []
  /** The rows as they are shown, filtered and sorted. */
  filterWatchlistScripts: WatchlistRow[] = []
  showWatchlistLoader = false

  readonly quotes = new WatchlistQuotes(this)
  readonly filter = new WatchlistFilter(this)
  readonly events = new WatchlistEvents(this)
  readonly management = new WatchlistManagement(this)
  readonly sheets = new WatchlistSheets(this)
  readonly funds = new WatchlistFunds(this)
  readonly sharing = new WatchlistSharing(this)

  get mfSegmentSelected() {
    return this.scrip === 'mutualfunds'
  }
  get selProfileId() {
    return this.selProfile?.nWatchListId
  }
  get selProfileName() {
    return this.selProfile?.sWatchListName ?? ''
  }
}
