import { clsConstants } from '@/core/constants'
import { route } from '@/ui/stack'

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
