import { handover } from '@/core/browser/handover'
import { checkGuestMode } from '@/core/guest-gate'
import { go } from '@/ui/stack'
import type { BidHandover } from '../funds.routes'

export type { BidHandover }

/**
 * What the payment screen leaves for the screen that it returns to, when a bid was placed or may have been. With an
 * `IPOCode` the client wants to see that issue again.
 */
export const sentBid = handover<'fundsbid', { IPOCode?: string }>('fundsbid')

/** Opens the screen that takes the UPI id for an IPO bid, confirms the bid and places it. */
export function openBidPayment(ipoorderentry: BidHandover) {
  if (!checkGuestMode()) go('fundsbid', ipoorderentry)
}
