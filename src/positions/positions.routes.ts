import { handover } from '@/core/browser/handover'
import { route, type NoParams } from '@/ui/stack'
import type { WholePosition } from '@/account/position'

declare module '@/ui/stack/routes' {
  interface Screens {
    'squareoff-orders': NoParams
    'introp-orderentry': NoParams
  }
}

route('squareoff-orders', () => import('./square-off/squareoff-orders.page.vue'))
route('introp-orderentry', () => import('./square-off/introp-orderentry.page.vue'))

// Both screens get copies of open per-exchange rows that were read just before, and never a combined row.

/** Closes several positions at the market price. */
export const squareOffOrders = handover<'squareoff-orders', WholePosition[]>('squareoff-orders')
/** Closes one position with an order for each of its legs, which the user can edit. */
export const squareOffTicket = handover<'introp-orderentry', WholePosition[]>('introp-orderentry')
