import { clsConstants as c } from '@/core/constants'
import { settings } from '@/core/settings'
import { g } from '@/core/state'

/** Carts are hidden from NSDL users without a power of attorney who must authorise each scrip separately. */
export function offersOrderCarts() {
  const { POAStatus, DPDetails } = g.User
  const isNsdl = DPDetails[0]?.sDepository === c.C_S_EDIS_ODRREQ_DEPOSITORY_NSDL
  return settings.offersOrderCarts && !(!POAStatus && settings.nsdlMultiIsinRefused && isNsdl)
}
