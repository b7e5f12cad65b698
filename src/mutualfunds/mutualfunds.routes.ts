import { handover } from '@/core/browser/handover'
import type { Numeric } from '@/market/figures/numbers'
import type { MFProfileScheme, MFSchemeRow, SchemePerformance } from '@/services'
import { route, type NoParams } from '@/ui/stack'

export interface SchemeInfoParam {
  /** From the scheme master or from a watchlist, with its headline return if the caller has loaded it. */
  scheme: (MFSchemeRow | MFProfileScheme) & { return_of_investment?: Numeric; performanceLabel?: string }
  /** The scheme's returns, if the caller has loaded them. */
  mfPerformanceData?: SchemePerformance
}

declare module '@/ui/stack/routes' {
  interface Screens {
    mfschemeinfo: NoParams
    'mf-mandate': NoParams
    mutualfund: NoParams
  }
}

route('mfschemeinfo', () => import('./scheme/mf-scheme-info.page.vue'), 'needsRecord')
route('mf-mandate', () => import('./mandates/mf-mandate.page.vue'))
route('mutualfund', () => import('./home/mutualfund.page.vue'))

export const schemeInfoScreen = handover<'mfschemeinfo', SchemeInfoParam>('mfschemeinfo')
