/*
 * Registers the screener screens and the typed handovers that carry a `ScreenerParam` to five of
 * them. An opener puts the parameter and the new page takes it, so the routes themselves have no
 * parameters.
 */
import { handover } from '@/core/browser/handover'
import type { ScreenerGroupRow } from '@/services/records'
import { route, type NoParams } from '@/ui/stack'

/** Equity, derivatives, commodity, currency. */
export type SegmentNumber = 1 | 2 | 3 | 4

/** Which kinds of markets the client may see. */
export interface ScreenerPermissions {
  /**
   * `segments.ts` looks these flags up by name, so renaming one means changing its table too.
   */
  eqAllowed: boolean
  dervAllowed: boolean
  commAllowed: boolean
  currAllowed: boolean
}

/** What the screen of a screener group is opened with. */
export interface ScreenerParam extends ScreenerPermissions {
  segSelcted: SegmentNumber
  scannerItem: ScreenerGroupRow
}

/**
 * Adds the names to the router's own interface. A new screen needs an entry here and a `route`
 * call with the same name.
 */
declare module '@/ui/stack/routes' {
  interface Screens {
    'screener-main': NoParams
    'screener-view': NoParams
    'bulk-block-deals': NoParams
    'merger-demerger-details': NoParams
    'fii-dii-mf': NoParams
    'premium-discount': NoParams
  }
}

// The import sits inside a function, so a page's code is loaded when the function is called, not
// at start.
route('screener-main', () => import('./home/screener-main.page.vue'))
route('screener-view', () => import('./results/screener-view.page.vue'))
route('bulk-block-deals', () => import('./deals/bulk-block-deals.page.vue'))
route('merger-demerger-details', () => import('./mergers/merger-demerger-details.page.vue'))
route('fii-dii-mf', () => import('./institutions/fii-dii-mf.page.vue'))
route('premium-discount', () => import('./premium/premium-discount.page.vue'))

export const resultsScreen = handover<'screener-view', ScreenerParam>('screener-view')
export const bulkBlockScreen = handover<'bulk-block-deals', ScreenerParam>('bulk-block-deals')
export const mergersScreen = handover<'merger-demerger-details', ScreenerParam>('merger-demerger-details')
export const institutionsScreen = handover<'fii-dii-mf', ScreenerParam>('fii-dii-mf')
export const premiumScreen = handover<'premium-discount', ScreenerParam>('premium-discount')
