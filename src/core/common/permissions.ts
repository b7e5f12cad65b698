import { clsConstants as c } from '@/core/constants'
import { safely } from '@/core/screen/guard'
import { settings } from '@/core/settings'
import { g } from '@/core/state'

/** Spot markets show prices; nobody trades on them. */
const neverTraded: number[] = [
  c.C_V_MCX_SPOT,
  c.C_V_NCDEX_SPOT,
  c.C_V_NSEL_SPOT,
  c.C_V_MSX_SPOT,
  c.C_V_UCX_SPOT,
  c.C_V_DGCX_SPOT,
  c.C_V_BFX_SPOT,
  c.C_V_NSX_SPOT,
  c.C_V_BSECDX_SPOT,
]

/** May the client trade on the segment? */
export function isLoginAllowed(segment: number | string | undefined | null) {
  const id = parseInt(String(segment), 10)
  const allowed = g.ExchManager?.loginAllowed
  // -1 is what the conversions answer for a segment that they don't know.
  if (Number.isNaN(id) || id === -1 || !allowed?.Count() || neverTraded.includes(id)) return false
  return allowed.getItem(String(id)) !== c.C_S_OFF
}

/** May the client see prices of the segment? */
export const isMktDataAllowed = (segment: number | string) =>
  safely('CommonMethods', 'isMktDataAllowed', false, () =>
    g.User.isGuestUser
      ? settings.guestSegments.includes(String(segment))
      : g.ExchManager?.exchangeAllowed.getItem(String(segment)) === c.C_S_ON,
  )
