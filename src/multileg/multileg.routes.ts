import { handover } from '@/core/browser/handover'
import type { clsOrderEntryFormDetl } from '@/core/records'
import type { MultilegOrderRequest, Outcome } from '@/services'
import { route, type NoParams } from '@/ui/stack'
import type { SingleOrderRequest } from './results/sentences'

/** An order that has been sent, with what became of it. */
export interface PlacedOrderRecord<Request> {
  reqBody: Request
  outcome: Outcome<unknown>
  /** The lots of a spread. */
  totallot?: number
}

declare module '@/ui/stack/routes' {
  interface Screens {
    'spread-orderentry': NoParams
    orderconfirmation: NoParams
    'multileg-result': NoParams
  }
}

route('spread-orderentry', () => import('./spread/spread-orderentry.page.vue'), 'needsRecord')
route('orderconfirmation', () => import('./results/orderconfirmation.page.vue'), 'needsRecord')
route('multileg-result', () => import('./results/multileg-result.page.vue'), 'needsRecord')

/** The ticket reverses `buySell`, so callers pass the opposite of the side that the user chose. */
export const spreadTicket = handover<'spread-orderentry', clsOrderEntryFormDetl>('spread-orderentry')

// Open a result page directly above the form that sent the order: it closes that too.
export const orderResultScreen = handover<'orderconfirmation', PlacedOrderRecord<SingleOrderRequest>>(
  'orderconfirmation',
)
export const multilegResultScreen = handover<'multileg-result', PlacedOrderRecord<MultilegOrderRequest>>(
  'multileg-result',
)
