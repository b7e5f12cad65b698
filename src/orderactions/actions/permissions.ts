import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { AlertService, toastservice } from '@/core/dialogs'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import type { Order } from '@/orderbook/public/order-rows'

// Both checks return whether the user may go on, and otherwise tell them why not.

export function checkSegment({ mktSegId }: Order) {
  if (CommonMethods.isLoginAllowed(mktSegId)) return true
  clsTradingMethod.showTradingNotAllowedAlert(AlertService)
  return false
}

/** A login that names no user status counts as active. */
export function checkSipFacility() {
  const { userStatus, ClientFacilityTemplate } = g.User
  const isActive = !userStatus || userStatus === c.C_S_TRANDING_ACTIVE_USER
  if (isActive && Number(ClientFacilityTemplate.getItem('SIPORSWP')) === 1) return true
  toastservice.showAtBottom('User is Inactive, SIP Order Entry not allowed')
  return false
}
