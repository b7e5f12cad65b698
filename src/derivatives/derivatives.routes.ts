import { handover } from '@/core/browser/handover'
import type { clsScripDetail } from '@/core/records'
import type { ScripCollection } from '@/scripmaster/public/scrip-collection'
import { route, type NoParams } from '@/ui/stack'
import type { ChainSource } from './public/chain-input'

export interface OptionChainParam {
  /** The underlying, in upper case. */
  selectContractForOption: { sSymbol: string; sExchange: string }
  /** The expiries on offer, such as "27JUN2024". */
  distinctOptExpiryDate: string[]
  /** The index of the expiry that is shown first. */
  selectedIdxOptnChain: number
  /** The watchlist that the search is filling. Both screens change the same picks. */
  basket?: ScripCollection
}

declare module '@/ui/stack/routes' {
  interface Screens {
    'advance-chart-iq': NoParams
    'option-chain': NoParams
    /** The chain from which legs are picked, open at its `expiry`. */
    'create-multileg': { source?: ChainSource }
  }
}

route('advance-chart-iq', () => import('./chart/advance-chart-iq.page.vue'))
route('option-chain', () => import('./screen/option-chain.page.vue'))
route('create-multileg', () => import('./multileg/create-multileg.page.vue'))

export const chartScreen = handover<'advance-chart-iq', clsScripDetail>('advance-chart-iq')
export const optionChainScreen = handover<'option-chain', OptionChainParam>('option-chain')
