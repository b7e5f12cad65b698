import type { WatchlistProfileEntry } from '@/core/records'
import type { ListedScheme, MFWatchlistProfile } from '@/services'

/** What the search is opened for; without any of it, to look a scrip up. */
export interface LookupParams {
  /** A new watchlist, or further scrips for one that is there. */
  type?: 'NEW' | 'UPDATE'
  /** The new list's name, in capitals. */
  name?: string
  /** The list to be added to; with `mfSegmentSelected` a list of funds. */
  profile?: WatchlistProfileEntry | MFWatchlistProfile
  /** The funds that are in it. */
  scrips?: ListedScheme[]
  mfSegmentSelected?: boolean
  /** From the tab bar: funds can be looked up too. */
  lookupAll?: boolean
}
