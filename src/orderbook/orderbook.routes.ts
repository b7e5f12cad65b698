import { handover } from '@/core/browser/handover'
import type { MFSchemeRow } from '@/services'
import { laterTab } from '@/shell/public/later-tab'
import { route, type NoParams } from '@/ui/stack'

/** What the orders screen shows first. A folder that opens it in another way adds its record here. */
export type OrdersPageParam =
  /** Normal orders, in the mode that the user saved. */
  | ''
  /** Mutual fund orders. */
  | { type: 'mutualfund'; mode: 'all'; reqBody: Record<string, never>; scrip: MFSchemeRow }

declare module '@/ui/stack/routes' {
  interface Screens {
    transaction: NoParams
  }
}

route('transaction', laterTab('Orders', 3))

export const ordersScreen = handover<'transaction', OrdersPageParam>('transaction')
