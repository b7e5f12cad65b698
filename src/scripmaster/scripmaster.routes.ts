/*
 * Registers four lookup screens by name, each with a loader that imports its page only when it is
 * called, and declares the parameters each one takes. The constituents screen gets its rows
 * through a handover instead of its parameters.
 */
import { handover } from '@/core/browser/handover'
import { route, type NoParams } from '@/ui/stack'
import type { IndexLookupParams } from './indices-lookup/indices-lookup.page'
import type { LookupParams } from './lookup/lookup-params'
import type { IndexConstituentRow } from './public/constituent-row'

/**
 * Merges into the `Screens` interface of the stack, so the names here have to match those given to
 * `route`.
 */
declare module '@/ui/stack/routes' {
  interface Screens {
    lookup: LookupParams
    'chart-lookup': NoParams
    indicesLookup: IndexLookupParams
    /** `data` is the index. Open it through `constituentsLookup`, which carries the rows. */
    'index-constituents-lookup': { data?: unknown }
  }
}

route('lookup', () => import('./lookup/lookup.page.vue'))
route('chart-lookup', () => import('./chart-lookup/chart-lookup.page.vue'))
route('indicesLookup', () => import('./indices-lookup/indices-lookup.page.vue'))
route('index-constituents-lookup', () => import('./constituents/constituents.page.vue'), 'needsRecord')

export const constituentsLookup = handover<'index-constituents-lookup', IndexConstituentRow[]>(
  'index-constituents-lookup',
)
