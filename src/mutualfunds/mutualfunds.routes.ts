import { handover } from '@/core/browser/handover'
import type { headlineReturn, MFProfileScheme, MFSchemeRow, SchemePerformance } from '@/services'
import { later, route, type NoParams } from '@/ui/stack'

export interface SchemeInfoParam {
  /** From the scheme master or from a watchlist, with its headline return if the caller has loaded it. */
  scheme: (MFSchemeRow | MFProfileScheme) & Partial<ReturnType<typeof headlineReturn>>
  /** The scheme's returns, if the caller has loaded them. */
  mfPerformanceData?: SchemePerformance
}

declare module '@/ui/stack/routes' {
  interface Screens {
    mfschemeinfo: NoParams
    'mf-mandate': NoParams
  }
}

route('mfschemeinfo', later('Fund'))
route('mf-mandate', later('Mutual fund mandates'))

export const schemeInfoScreen = handover<'mfschemeinfo', SchemeInfoParam>('mfschemeinfo')
