import { handover } from '@/core/browser/handover'
import type { clsScripDetail } from '@/core/records'
import type { ListBasket } from '@/scripmaster/scripmaster.routes'
import { later, route, type NoParams } from '@/ui/stack'

export interface OptionChainParam extends ListBasket {
  /** The underlying, in upper case. */
  selectContractForOption: { sSymbol: string; sExchange: string }
  /** The expiries on offer, such as "27JUN2024". */
  distinctOptExpiryDate: string[]
  /** The index of the expiry that is shown first. */
  selectedIdxOptnChain: number
}

declare module '@/ui/stack/routes' {
  interface Screens {
    'advance-chart-iq': NoParams
    'option-chain': NoParams
  }
}

route('advance-chart-iq', later('Chart'))
route('option-chain', later('Option chain'))

export const chartScreen = handover<'advance-chart-iq', clsScripDetail>('advance-chart-iq')
export const optionChainScreen = handover<'option-chain', OptionChainParam>('option-chain')
