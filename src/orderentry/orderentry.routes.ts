import type { WholeSip } from '@/account/order-rows'
import { handover } from '@/core/browser/handover'
import type { clsOrderEntryFormDetl } from '@/core/records'
import { route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    orderentry: NoParams
    'eqsip-order-modify': NoParams
    'order-product-type': NoParams
    'order-protection': NoParams
  }
}

route('orderentry', () => import('./ticket/ticket.page.vue'))
route('eqsip-order-modify', () => import('./sip/sip-modify.page.vue'), 'needsRecord')
route('order-product-type', () => import('./preferences/order-product-type.page.vue'))
route('order-protection', () => import('./preferences/order-protection.page.vue'))

/** Opens the ticket without any check. For a new order use `openOrder` of public/open-order.ts. */
export const orderTicket = handover<'orderentry', clsOrderEntryFormDetl>('orderentry')

/** Takes the row of the orders screen's SIP list. */
export const sipModifyScreen = handover<'eqsip-order-modify', WholeSip>('eqsip-order-modify')
