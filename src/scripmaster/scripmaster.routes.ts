import { handover } from '@/core/browser/handover'
import { route, type NoParams } from '@/ui/stack'
import type { PickedScrip } from './lookup/list-picks'
import type { LookupParams } from './lookup/lookup-params'
import type { IndexConstituentRow } from './public/constituent-row'

/** The scrips picked for a watchlist so far. The search passes them to the option chain, where picking goes on. */
export interface ListBasket {
  /** The watchlist that is being filled; "" for none. */
  watchlistData: LookupParams | ''
  scripIndex: number
  selecteScrips: PickedScrip[]
  deletedScrips: PickedScrip[]
}

declare module '@/ui/stack/routes' {
  interface Screens {
    lookup: LookupParams
    'chart-lookup': NoParams
    indicesLookup: NoParams
    /** `data` is the index. Open it through `constituentsLookup`, which carries the rows. */
    'index-constituents-lookup': { data?: unknown }
  }
}

route('lookup', () => import('./lookup/lookup.page.vue'))
route('chart-lookup', () => import('./chart-lookup/chart-lookup.page.vue'))
route('indicesLookup', () => import('./indices-lookup/indices-lookup.page.vue'))
route('index-constituents-lookup', () => import('./constituents/constituents.page.vue'))

export const constituentsLookup = handover<'index-constituents-lookup', IndexConstituentRow[]>(
  'index-constituents-lookup',
)
