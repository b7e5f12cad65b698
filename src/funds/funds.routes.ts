import { handover } from '@/core/browser/handover'
import type { Numeric } from '@/market/figures/numbers'
import type { IPOBidRequest, IPOBidRow, PeriodicityFundsRow, ProductFundsRow } from '@/services'
import { route, type NoParams } from '@/ui/stack'
import type { BuyingPowerGroup } from './home/buying-power'

/** The product to pay into, or an amount as text ("5000", "1,234.50"; "" for none). */
export type AddFundsParam = ProductFundsRow | string

/** What the IPO bid entry hands over. */
export interface BidHandover {
  ipoOEObj: IPOBidRequest
  /** In rupees. */
  totalPayableAmount: number
  OfferName: string
  /** Shares. */
  LotSize: number
  /** The client's applications for the issue, as the form knew them. */
  applications: readonly IPOBidRow[]
}

declare module '@/ui/stack/routes' {
  interface Screens {
    fundsmain: NoParams
    /** The limits of a periodicity or its buying-power groups; `id` is the section or group to open. */
    fundsavailable: { periodicity?: PeriodicityFundsRow; groups?: BuyingPowerGroup[]; id?: Numeric }
    fundsadd: NoParams
    fundsbid: BidHandover
    fundswithdraw: NoParams
    fundstransfer: NoParams
    fundstransaction: NoParams
  }
}

route('fundsmain', () => import('./home/fundsmain.page.vue'))
route('fundsavailable', () => import('./details/fundsavailable.page.vue'))
route('fundsadd', () => import('./add/fundsadd.page.vue'))
route('fundsbid', () => import('./bid/fundsbid.page.vue'), 'needsRecord')
route('fundswithdraw', () => import('./withdraw/fundswithdraw.page.vue'))
route('fundstransfer', () => import('./transfer/fundstransfer.page.vue'))
route('fundstransaction', () => import('./transactions/fundstransaction.page.vue'))

export const addFundsScreen = handover<'fundsadd', AddFundsParam>('fundsadd')
export const withdrawScreen = handover<'fundswithdraw', ProductFundsRow | undefined>('fundswithdraw')
export const transferScreen = handover<'fundstransfer', ProductFundsRow | undefined>('fundstransfer')
