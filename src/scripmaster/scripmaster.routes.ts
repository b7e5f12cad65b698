import { route, type NoParams } from '@/ui/stack'
import type { LookupParams } from './lookup/lookup-params'

declare module '@/ui/stack/routes' {
  interface Screens {
    lookup: LookupParams
    'chart-lookup': NoParams
    indicesLookup: NoParams
    /** The constituents' rows go into `ParamService.myParam` just before. */
    'index-constituents-lookup': { data?: unknown }
  }
}

route('lookup', () => import('./lookup/lookup.page.vue'))
route('chart-lookup', () => import('./chart-lookup/chart-lookup.page.vue'))
route('indicesLookup', () => import('./indices-lookup/indices-lookup.page.vue'))
route('index-constituents-lookup', () => import('./constituents/constituents.page.vue'))
