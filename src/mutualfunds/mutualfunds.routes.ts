import { handover } from '@/core/browser/handover'
import type { headlineReturn, MFProfileScheme, MFSchemeRow } from '@/services'
import { later, route, type NoParams } from '@/ui/stack'

/** A scheme from the scheme master or from a watchlist, with its headline return if the caller has loaded it. */
export type SchemeInfoParam = (MFSchemeRow | MFProfileScheme) & Partial<ReturnType<typeof headlineReturn>>

declare module '@/ui/stack/routes' {
  interface Screens {
    mfschemeinfo: NoParams
    'mf-mandate': NoParams
  }
}

route('mfschemeinfo', later('Fund'))
route('mf-mandate', later('Mutual fund mandates'))

export const schemeInfoScreen = handover<'mfschemeinfo', SchemeInfoParam>('mfschemeinfo')
