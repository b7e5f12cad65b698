import { handover } from '@/core/browser/handover'
import type { ScreenerGroupRow } from '@/services/records'
import { later, route, type NoParams } from '@/ui/stack'

/** Equity, derivatives, commodity, currency. */
export type SegmentNumber = 1 | 2 | 3 | 4

/** Which kinds of markets the client may see. */
export interface ScreenerPermissions {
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

route('screener-main', later('Screeners'))
route('screener-view', later('Screener'))
route('bulk-block-deals', later('Bulk / Block Deals'))
route('merger-demerger-details', later('Merger & Acquisitions'))
route('fii-dii-mf', later('FII/DII/MF Activity'))
route('premium-discount', later('Premium / Discount'))

export const resultsScreen = handover<'screener-view', ScreenerParam>('screener-view')
export const bulkBlockScreen = handover<'bulk-block-deals', ScreenerParam>('bulk-block-deals')
export const mergersScreen = handover<'merger-demerger-details', ScreenerParam>('merger-demerger-details')
export const institutionsScreen = handover<'fii-dii-mf', ScreenerParam>('fii-dii-mf')
export const premiumScreen = handover<'premium-discount', ScreenerParam>('premium-discount')
