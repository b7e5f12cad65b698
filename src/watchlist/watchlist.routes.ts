import { clsConstants } from '@/core/constants'
import { route } from '@/ui/stack'
import type { FilterParams } from './filter/watchlistfilter.page'

export interface WatchlistParams {
  /** Opens on the lists of mutual funds. */
  mfSegmentSelected?: boolean
  /** The shown list of funds has changed: its schemes are loaded anew. */
  updateScrip?: boolean
}

export const watchlist = route<WatchlistParams>(
  clsConstants.C_S_PAGE_ROUTE_WATCHLIST,
  () => import('./screen/watchlist.page.vue'),
)

export const watchlistFilter = route<FilterParams>(
  'watchlistfilter',
  () => import('./filter/watchlistfilter.page.vue'),
)
