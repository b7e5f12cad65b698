import { handover } from '@/core/browser/handover'
import type { clsOrderEntryFormDetl } from '@/core/records'
import { route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    orderentry: NoParams
  }
}

route('orderentry', () => import('./ticket/ticket.page.vue'))

/** Opens the ticket without any check. For a new order use `openOrder` of public/open-order.ts. */
export const orderTicket = handover<'orderentry', clsOrderEntryFormDetl>('orderentry')
