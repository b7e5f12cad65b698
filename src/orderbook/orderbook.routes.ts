import type { ListedKind, MultilegOrder, NormalOrder } from '@/account/order-rows'
import { handover } from '@/core/browser/handover'
import type { MFSchemeRow } from '@/services'
import { route, type NoParams } from '@/ui/stack'
import type { OrderChoices } from './filter/narrow-orders'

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
  /** Sent after an order was changed, and without a meaning here. */
  openMFOE?: false
}

/** The open orders that the orders screen shows, and what the next screen needs to continue that list. */
export interface CancelOrdersParam {
  kind: ListedKind
  orders: (NormalOrder | MultilegOrder)[]
  choices: OrderChoices
  /** The gateway's count of open orders. */
  count: number
  /** The last page that was loaded. */
  pageNo: number
  hasMore: boolean
}

declare module '@/ui/stack/routes' {
  interface Screens {
    transaction: NoParams
    'cancel-orders': NoParams
  }
}

route('transaction', () => import('./screen/transaction.page.vue'))
route('cancel-orders', () => import('./cancel/cancel-orders.page.vue'))

export const ordersScreen = handover<'transaction', OrdersPageParam>('transaction')
export const cancelOrdersScreen = handover<'cancel-orders', CancelOrdersParam>('cancel-orders')
