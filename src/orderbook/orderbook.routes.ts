import { handover } from '@/core/browser/handover'
import type { MFSchemeRow } from '@/services'
import { laterTab } from '@/shell/public/later-tab'
import { route, type NoParams } from '@/ui/stack'

export type OrderMode = 'open' | 'completed' | 'all'

/** What the orders screen shows. Without a record it opens on the normal orders, and a return keeps kind and mode. */
export type OrdersPageParam =
  /** Normal orders, in the mode that the user saved. */
  | ''
  /** A ticket or a square-off was closed unsent: everything stays as it was, the filters too. */
  | 'stop'
  /** Normal orders, after a ticket, a cart or a square-off. */
  | { type?: 'squareOffAll'; mode: OrderMode; reqBody?: { type?: '' } }
  /** Equity SIPs. */
  | { type: 'SIP'; mode: OrderMode; reqBody?: undefined }
  /** Spread orders, or multileg orders of two or three legs. */
  | { type?: undefined; mode: OrderMode; reqBody: { type: 'SPREAD' | '2L' | '3L' } }
  | MutualFundOrdersParam

/** Mutual fund orders. Any `scrip` but "systematicorders" means the list "orders". */
export interface MutualFundOrdersParam {
  type: 'mutualfund'
  mode?: 'all'
  reqBody?: Record<string, never>
  scrip?: 'orders' | 'systematicorders' | MFSchemeRow
  /** Opens the fund order entry above the list. */
  openMFOE?: boolean
}

declare module '@/ui/stack/routes' {
  interface Screens {
    transaction: NoParams
  }
}

route('transaction', laterTab('Orders', 3))

export const ordersScreen = handover<'transaction', OrdersPageParam>('transaction')
