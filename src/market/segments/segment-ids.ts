import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { toWhole, type Numeric } from '../figures/numbers'
import { segmentOfId, segmentOfMappedId } from './segments'

// Each conversion leaves out some segments, and callers count on the default that they get for those.
const notToMapped = new Set<number>([
  c.C_V_NMCE_DERIVATIVES,
  c.C_V_UCX_DERIVATIVES,
  c.C_V_ADX_CASH,
  c.C_V_DFM_CASH,
  c.C_V_ICEX_DERIVATIVES,
  c.C_V_MUTUAL_FUND,
])
const notFromMapped = new Set<number>([...notToMapped, c.C_V_UCX_SPOT, c.C_V_DGCX_SPOT, c.C_V_BFX_SPOT])
const notToNormal = new Set<number>([
  c.C_V_NSECOMM_DERIVATIVES,
  c.C_V_BSECOMM_DERIVATIVES,
  c.C_V_ICEX_DERIVATIVES,
  c.C_V_MUTUAL_FUND,
])

/** Segment id → mapped id; -1 for a segment without one. */
export function getMappedMarketSegmentId(segment: Numeric) {
  const found = segmentOfId(toWhole(segment))
  return found && !notToMapped.has(found.id) ? found.mappedId : -1
}

/** Mapped id, as scrip-master rows, index lists and alerts carry it → segment id; -1 for an unknown one. */
export function GetMarketSegmentID(mappedId: Numeric) {
  const found = segmentOfMappedId(toWhole(mappedId))
  return found && !notFromMapped.has(found.id) ? found.id : -1
}

/** The same for the market-events list: knows other segments, takes no texts and returns NSE cash for the rest. */
export function ConvertFromMappedSegmentIdToNormal(mappedId: Numeric) {
  const found = typeof mappedId === 'number' ? segmentOfMappedId(mappedId) : undefined
  return found && !notToNormal.has(found.id) ? found.id : c.C_V_MAPPED_NSE_CASH
}

const mainSegments = new Map<string, number>([
  [c.C_S_NSE_EQ_API_NAME, c.C_V_NSE_CASH],
  [c.C_S_NSE_DERV_API_NAME, c.C_V_NSE_DERIVATIVES],
  [c.C_S_BSE_EQ_API_NAME, c.C_V_BSE_CASH],
  [c.C_S_BSE_DERV_API_NAME, c.C_V_BSE_DERIVATIVES],
])

/** Segment id of an NSE or BSE name in any case; nothing for other exchanges. */
export const GetSegmentId = (gatewayName: string) => mainSegments.get(gatewayName.toUpperCase())

type Pair = [derivatives: number, spot: number]

// Derivatives and the segment in which their underlying is traded, by mapped id.
const onShares: Pair[] = [
  [c.C_V_MAPPED_NSE_DERIVATIVES, c.C_V_MAPPED_NSE_CASH],
  [c.C_V_MAPPED_BSE_DERIVATIVES, c.C_V_MAPPED_BSE_CASH],
  [c.C_V_MAPPED_MSX_FAO, c.C_V_MAPPED_MSX_CASH],
]
const others: Pair[] = [
  [c.C_V_MAPPED_MCX_DERIVATIVES, c.C_V_MAPPED_MCX_SPOT],
  [c.C_V_MAPPED_NCDEX_DERIVATIVES, c.C_V_MAPPED_NCDEX_SPOT],
  [c.C_V_MAPPED_NSEL_DERIVATIVES, c.C_V_MAPPED_NSEL_SPOT],
  [c.C_V_MAPPED_MSX_DERIVATIVES, c.C_V_MAPPED_MSX_SPOT],
  [c.C_V_MAPPED_NSX_DERIVATIVES, c.C_V_MAPPED_NSX_SPOT],
  [c.C_V_MAPPED_BSECDX_DERIVATIVES, c.C_V_MAPPED_BSECDX_SPOT],
]
const abroad: Pair[] = [
  [c.C_V_MAPPED_UCX_DERIVATIVES, c.C_V_MAPPED_UCX_SPOT],
  [c.C_V_MAPPED_DGCX_DERIVATIVES, c.C_V_MAPPED_DGCX_SPOT],
  [c.C_V_MAPPED_BFX_DERIVATIVES, c.C_V_MAPPED_BFX_SPOT],
]
const spots = new Map([...onShares, ...others])
const futures = new Map([...others, ...abroad].map(([derivatives, spot]) => [spot, derivatives]))

/** Mapped id of a derivatives segment → that of its spot or cash segment, else -1. */
export const getSpotMarketSegmentId = (mappedId: Numeric) => spots.get(toWhole(mappedId)) ?? -1

/** Mapped id of a spot segment → that of its derivatives; any other id comes back as it is, cash segments too. */
export const getSpotFutureSegmentId = (mappedId: number) => futures.get(mappedId) ?? mappedId

const commodityDerivatives = new Set<number>([
  c.C_V_MAPPED_MCX_DERIVATIVES,
  c.C_V_MAPPED_NCDEX_DERIVATIVES,
  c.C_V_MAPPED_NSECOMM_DERIVATIVES,
  c.C_V_MAPPED_BSECOMM_DERIVATIVES,
])

export const isCommodityExchange = (mappedId: Numeric) => commodityDerivatives.has(Number(mappedId))

/** Exchanges whose contracts are looked up in both of their segments, by mapped id. */
const searchedWhole: Pair[] = [
  [c.C_V_MAPPED_NSE_DERIVATIVES, c.C_V_MAPPED_NSE_CASH],
  [c.C_V_MAPPED_BSE_DERIVATIVES, c.C_V_MAPPED_BSE_CASH],
  [c.C_V_MAPPED_MCX_DERIVATIVES, c.C_V_MAPPED_MCX_SPOT],
  [c.C_V_MAPPED_NCDEX_DERIVATIVES, c.C_V_MAPPED_NCDEX_SPOT],
]

/**
 * The mask with which futures and option chains are searched. It covers these exchanges whatever the user may see
 * there; elsewhere it is the user's own, or every segment (-1) without one.
 */
export function getViewAllowedOptnChain(mappedId: Numeric) {
  const pair = searchedWhole.find((ids) => ids.includes(toWhole(mappedId)))
  return pair ? pair[0] + pair[1] : Number(g.User.viewAllowed) || -1
}
