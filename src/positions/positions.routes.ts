import type { Leg } from '@/account/legs'
import { handover } from '@/core/browser/handover'
import { route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    'squareoff-orders': NoParams
    'introp-orderentry': NoParams
  }
}

route('squareoff-orders', () => import('./square-off/squareoff-orders.page.vue'))
route('introp-orderentry', () => import('./square-off/introp-orderentry.page.vue'))

// Both screens get the open legs as they were read just before.

/** Closes several positions at the market price. */
export const squareOffOrders = handover<'squareoff-orders', Leg[]>('squareoff-orders')
/** Closes one position with an order for each of its legs, which the user can edit. */
export const squareOffTicket = handover<'introp-orderentry', Leg[]>('introp-orderentry')
