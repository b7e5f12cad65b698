import type { Order } from '@/account/order-rows'
import { CommonMethods } from '@/core/common'
import { AlertService } from '@/core/dialogs'
import { clsTradingMethod } from '@/market'

export { checkSipFacility } from '@/orderentry/public/sip-facility'

/** Returns whether the user may go on, and otherwise tells them why not. */
export function checkSegment({ mktSegId }: Order) {
  if (CommonMethods.isLoginAllowed(mktSegId)) return true
  clsTradingMethod.showTradingNotAllowedAlert(AlertService)
  return false
}
