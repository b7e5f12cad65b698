import type { WatchlistProfileEntry } from '@/core/records'
import { route, type NoParams } from '@/ui/stack'

export interface CreateParams {
  /** The way back leads to the watchlists, whatever the value: a guest's first screen has none below it. */
  showBackButton?: boolean
  /** A list of mutual funds. */
  mfSegmentSelected?: boolean
}

export interface ReviewParams {
  /** The broker's list, or what the link to somebody else's list says of it. */
  profile: WatchlistProfileEntry
  /** Only gives the list another name. */
  type?: 'RENAME'
}

declare module '@/ui/stack/routes' {
  interface Screens {
    'create-watchlist-existing': CreateParams
    'create-watch-list': NoParams
    'create-watch-list-global': ReviewParams
  }
}

route('create-watchlist-existing', () => import('./create-watchlist.page.vue'))
route('create-watch-list', () => import('./first-watchlist.page.vue'))
route('create-watch-list-global', () => import('./review-watchlist.page.vue'), 'needsRecord')
