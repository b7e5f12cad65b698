import { handover } from '@/core/browser/handover'
import type { clsOrderEntryFormDetl } from '@/core/records'
import type { SipOrder } from '@/orderbook/public/order-rows'
import { later, route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    orderentry: NoParams
    'eqsip-order-modify': NoParams
  }
}

route('orderentry', () => import('./ticket/ticket.page.vue'))
route('eqsip-order-modify', later('Modify SIP'))

/** Opens the ticket without any check. For a new order use `openOrder` of public/open-order.ts. */
export const orderTicket = handover<'orderentry', clsOrderEntryFormDetl>('orderentry')

/** Takes the row of the orders screen's SIP list. */
export const sipModifyScreen = handover<'eqsip-order-modify', SipOrder>('eqsip-order-modify')
