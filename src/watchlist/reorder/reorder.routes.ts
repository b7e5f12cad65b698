import type { WatchlistProfileEntry } from '@/core/records'
import type { MFProfileScheme, MFWatchlistProfile } from '@/services'
import { route } from '@/ui/stack'

export interface ScripListParams {
  profile: WatchlistProfileEntry
  /** What can be done: take scrips out, or that and put them in another order. */
  type: 'REMOVE' | 'REORDER'
  mfSegmentSelected?: false
}
export interface FundListParams {
  profile: Pick<MFWatchlistProfile, 'profile_id' | 'profile_name'>
  /** Funds are either taken out or put in another order. */
  type: 'REMOVE' | 'REORDER'
  mfSegmentSelected: true
  /** All schemes of the list: what is saved takes their place. */
  mfScripList: readonly MFProfileScheme[]
}

declare module '@/ui/stack/routes' {
  interface Screens {
    'watchlist-remove-reorder': ScripListParams | FundListParams
  }
}

route('watchlist-remove-reorder', () => import('./remove-reorder.page.vue'), 'needsRecord')
