import { handover } from '@/core/browser/handover'
import type { clsOrderEntryFormDetl } from '@/core/records'
import { later, route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    'spread-orderentry': NoParams
  }
}

route('spread-orderentry', later('Spread order'))

/** The ticket reverses `buySell`, so callers pass the opposite of the side that the user chose. */
export const spreadTicket = handover<'spread-orderentry', clsOrderEntryFormDetl>('spread-orderentry')
