import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { g } from '@/core/state'

/** Returns whether the user may enter or change SIPs, and otherwise tells them. No user status counts as active. */
export function checkSipFacility() {
  const { userStatus, ClientFacilityTemplate } = g.User
  const isActive = !userStatus || userStatus === c.C_S_TRANDING_ACTIVE_USER
  if (isActive && Number(ClientFacilityTemplate.getItem('SIPORSWP')) === 1) return true
  toastservice.showAtBottom('User is Inactive, SIP Order Entry not allowed')
  return false
}
