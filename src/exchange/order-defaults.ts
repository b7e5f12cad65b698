import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'

type SegmentId = number | string

/** Under which id the client takes part in a segment, as a field of the platform's messages. */
export function fillParticipantId(ownCurrencyId: number, segment: SegmentId, otherwise: string) {
  const { bsePartType, nseEqParticipantID, nseDervParticipantID, nsxParticipantID } = g.User
  const participant = (id: string) => `${c.C_V_TAG_PARTICIPANTID}|${id}`
  switch (Number(segment)) {
    case c.C_V_BSE_CASH:
    case c.C_V_BSE_DERIVATIVES:
      return `${c.C_V_TAG_BSEPARTTYPE}|${bsePartType}`
    case c.C_V_NSE_CASH:
    case c.C_V_OFS_IPO_BONDS:
      return participant(nseEqParticipantID)
    case c.C_V_NSE_DERIVATIVES:
      return participant(nseDervParticipantID)
    case c.C_V_NSX_DERIVATIVES:
      return participant(ownCurrencyId === 0 ? nsxParticipantID : otherwise)
    default:
      return participant(otherwise)
  }
}

/**
 * The quantity with which a ticket begins. Of the ways to choose it only one gives a number: what is on offer at the
 * best price of the other side. The eleven arguments in front are for the other ways.
 */
export function setPreferences(...args: unknown[]) {
  const [forBuyers, forSellers, side, mode] = args.slice(11)
  if (mode !== c.C_V_QTYCOUNTERTOUCHLINEBASED) return 0
  const quantity = parseInt(String(side === 'BUY' ? forBuyers : forSellers), 10)
  return quantity > 0 ? quantity : 0
}
