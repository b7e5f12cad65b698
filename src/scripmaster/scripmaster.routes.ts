import { route } from '@/ui/stack'
import type { LookupParams } from './lookup/lookup-params'

export const lookup = route<LookupParams>('lookup', () => import('./lookup/lookup.page.vue'))
export const chartLookup = route('chart-lookup', () => import('./chart-lookup/chart-lookup.page.vue'))
export const indicesLookup = route('indicesLookup', () => import('./indices-lookup/indices-lookup.page.vue'))

/** The constituents' rows go into `ParamService.myParam` just before. */
export const indexConstituentsLookup = route<{ data?: unknown }>(
  'index-constituents-lookup',
  () => import('./constituents/constituents.page.vue'),
)
