import { clsConstants } from '@/core/constants'
import type { WatchlistProfileEntry } from '@/core/records'
import { route } from '@/ui/stack'

export interface CreateParams {
  /** The way back leads to the watchlists, whatever the value: a guest's first screen has none below it. */
  showBackButton?: boolean
  /** A list of mutual funds. */
  mfSegmentSelected?: boolean
}

export const createWatchlist = route<CreateParams>(
  clsConstants.C_S_PAGE_ROUTE_CREATE_WATCHLIST_EXISTING,
  () => import('./create-watchlist.page.vue'),
)

export const createFirstWatchlist = route('create-watch-list', () => import('./first-watchlist.page.vue'))

export interface ReviewParams {
  /** The broker's list, or what the link to somebody else's list says of it. */
  profile: WatchlistProfileEntry
  /** Only gives the list another name. */
  type?: 'RENAME'
}

export const reviewWatchlist = route<ReviewParams>(
  'create-watch-list-global',
  () => import('./review-watchlist.page.vue'),
)
