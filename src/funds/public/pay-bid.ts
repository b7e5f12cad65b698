import { checkGuestMode } from '@/core/guest-gate'
import { go } from '@/ui/stack'
import type { BidHandover } from '../funds.routes'

export type { BidHandover }

/**
 * Opens the screen that takes the UPI id for an IPO bid, confirms the bid and places it. It returns to the caller's
 * screen, with `g.IPOOrderConfirm` set if the list of applications may have changed.
 */
export function openBidPayment(ipoorderentry: BidHandover) {
  if (!checkGuestMode()) go('fundsbid', ipoorderentry)
}
