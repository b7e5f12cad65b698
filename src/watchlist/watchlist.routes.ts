import { route } from '@/ui/stack'
import type { FilterParams } from './filter/watchlistfilter.page'

export interface WatchlistParams {
  /** Opens on the lists of mutual funds. */
  mfSegmentSelected?: boolean
  /** The shown list of funds has changed: its schemes are loaded anew. */
  updateScrip?: boolean
}

declare module '@/ui/stack/routes' {
  interface Screens {
    watchlist: WatchlistParams
    watchlistfilter: FilterParams
  }
}

route('watchlist', () => import('./screen/watchlist.page.vue'))
route('watchlistfilter', () => import('./filter/watchlistfilter.page.vue'), 'needsRecord')
