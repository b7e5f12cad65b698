import { clsConstants as c } from '@/core/constants'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import type { Numeric } from '../figures/numbers'
import { getApiExchangeName } from './exchange-names'
import { segmentOfId, shareSegments } from './segments'

const mappedIdOf = (segment: number) => segmentOfId(segment)?.mappedId ?? 0

/** Segments that a permission mask can name, in the order in which lists of them are shown. */
const inMasks = [
  c.C_V_NSE_CASH,
  c.C_V_NSE_DERIVATIVES,
  c.C_V_BSE_CASH,
  c.C_V_BSE_DERIVATIVES,
  c.C_V_MCX_DERIVATIVES,
  c.C_V_MCX_SPOT,
  c.C_V_NCDEX_DERIVATIVES,
  c.C_V_NCDEX_SPOT,
  c.C_V_NSEL_DERIVATIVES,
  c.C_V_NSEL_SPOT,
  c.C_V_MSX_DERIVATIVES,
  c.C_V_MSX_SPOT,
  c.C_V_NSX_DERIVATIVES,
  c.C_V_NSX_SPOT,
  c.C_V_BSECDX_DERIVATIVES,
  c.C_V_BSECDX_SPOT,
  c.C_V_MSX_CASH,
  c.C_V_MSX_FAO,
  c.C_V_BSECOMM_DERIVATIVES,
  c.C_V_NSECOMM_DERIVATIVES,
  c.C_V_OFS_IPO_BONDS,
]

/** The segments of a permission mask, as texts: 9 → ["1", "3"]. -1 allows all of them, "" and 0 none. */
export function getAllowedSegmentList(mask: Numeric) {
  const bits = Number(mask)
  return inMasks.filter((id) => (bits & mappedIdOf(id)) === mappedIdOf(id)).map(String)
}

const derivatives = [
  c.C_V_NSE_DERIVATIVES,
  c.C_V_BSE_DERIVATIVES,
  c.C_V_MCX_DERIVATIVES,
  c.C_V_NCDEX_DERIVATIVES,
  c.C_V_MSX_DERIVATIVES,
  c.C_V_MSX_FAO,
  c.C_V_BSECOMM_DERIVATIVES,
  c.C_V_NSX_DERIVATIVES,
  c.C_V_BSECDX_DERIVATIVES,
  c.C_V_NSECOMM_DERIVATIVES,
  c.C_V_ICEX_DERIVATIVES,
]

/** Gateway names that permission masks are built from, with their bits. */
const bits = new Map<string, number>([
  ...[...shareSegments, ...derivatives, c.C_V_OFS_IPO_BONDS].map(
    (id) => [getApiExchangeName(id), mappedIdOf(id)] as const,
  ),
  [c.C_S_MUTUAL_FUND, c.C_V_MAPPED_MUTUAL_FUND],
])

/** The permission mask of a list of gateway names: ["NSE_EQ", "BSE_EQ"] → 9. Unknown names add nothing. */
export const getApiExchangeMktSegment = (names: string[]) =>
  names.reduce((mask, name) => mask | (bits.get(name) ?? 0), 0)

/** True when the user may see market data of at least one segment for shares. */
export const getAllowedEquityExchange = () => maySeeOneOf(shareSegments)
/** True when the user may see market data of at least one segment for derivatives. */
export const getAllowedDerivativeExchange = () => maySeeOneOf(derivatives)

function maySeeOneOf(ids: readonly number[]) {
  if (g.User.isGuestUser) return ids.some((id) => settings.guestSegments.includes(String(id)))
  return ids.some((id) => g.User.bcastExchangeAllowed?.includes(getApiExchangeName(id)))
}
