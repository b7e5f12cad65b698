import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { shareSegments } from '@/market/segments/segments'
import type { ScreenerPermissions, SegmentNumber } from '../screeners.routes'

/** The segments of each kind of market. */
const markets: Record<keyof ScreenerPermissions, readonly number[]> = {
  eqAllowed: shareSegments,
  dervAllowed: [c.C_V_NSE_DERIVATIVES, c.C_V_BSE_DERIVATIVES],
  commAllowed: [c.C_V_MCX_DERIVATIVES, c.C_V_NCDEX_DERIVATIVES],
  currAllowed: [c.C_V_NSX_DERIVATIVES, c.C_V_MSX_DERIVATIVES, c.C_V_BSECDX_DERIVATIVES],
}

/** Which kinds of markets the client, or a guest, may see. None before the exchange rules are there. */
export function screenerPermissions(): ScreenerPermissions {
  const isAllowed = (kind: keyof ScreenerPermissions) =>
    Boolean(g.ExchManager) && markets[kind].some(CommonMethods.isMktDataAllowed)
  return {
    eqAllowed: isAllowed('eqAllowed'),
    dervAllowed: isAllowed('dervAllowed'),
    commAllowed: isAllowed('commAllowed'),
    currAllowed: isAllowed('currAllowed'),
  }
}

/** The segment that screeners open with when the caller has none selected. */
export function firstSegment(allowed = screenerPermissions()): SegmentNumber {
  if (allowed.eqAllowed) return 1
  if (allowed.dervAllowed) return 2
  if (allowed.commAllowed) return 3
  return allowed.currAllowed ? 4 : 1
}
