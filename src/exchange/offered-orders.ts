import { clsConstants as c, type OrderType, type Validity } from '@/core/constants'
import {
  C_S_VALUE_AON as aon,
  C_S_VALUE_DAY as day,
  C_S_VALUE_EOS as eos,
  C_S_VALUE_EOSESS as eosess,
  C_S_VALUE_EOTODY as eotody,
  C_S_ORDER_FOK as fok,
  C_S_VALUE_GTC as gtc,
  C_S_VALUE_GTD as gtd,
  C_S_VALUE_GTT as gtt,
  C_S_VALUE_IOC as ioc,
} from '@/core/constants/validities'
import { settings } from '@/core/settings'

const usual: OrderType[] = [
  c.C_S_ORDER_REGULARLOT_TEXT,
  c.C_S_ORDER_REGULARLOT_MARKET_TEXT,
  c.C_S_ORDER_STOPLOSS_TEXT,
  c.C_S_ORDER_STOPLOSS_MARKET_TEXT,
]
const withAuction: OrderType[] = [...usual, c.C_S_ORDER_CALLAUCTION_TEXT]
const limitOnly: OrderType[] = [c.C_S_ORDER_REGULARLOT_TEXT]

/**
 * The order types and validities that each segment takes, in the order in which a ticket offers them: the first one
 * is chosen at the start. Nobody trades on a spot market.
 */
// prettier-ignore
const offers = new Map<number, [orderTypes: OrderType[], validities: Validity[]]>([
  [c.C_V_NSE_CASH,            [withAuction, [day, ioc, gtd]]],
  [c.C_V_NSE_DERIVATIVES,     [usual,       [day, ioc]]],
  [c.C_V_BSE_CASH,            [usual,       [eosess, eotody, ioc, gtd]]],
  [c.C_V_BSE_DERIVATIVES,     [usual,       [day, ioc]]],
  [c.C_V_NSX_DERIVATIVES,     [usual,       [day, ioc]]],
  [c.C_V_BSECDX_DERIVATIVES,  [usual,       [day, ioc]]],
  [c.C_V_MCX_DERIVATIVES,     [usual,       [day, ioc, gtd, gtc, eos]]],
  [c.C_V_NCDEX_DERIVATIVES,   [usual,       [day, ioc, gtd, gtc]]],
  [c.C_V_NSECOMM_DERIVATIVES, [usual,       [day, ioc]]],
  [c.C_V_BSECOMM_DERIVATIVES, [usual,       [day, ioc, eos]]],
  [c.C_V_OFS_IPO_BONDS,       [limitOnly,   [day]]],
  [c.C_V_MSX_CASH,            [usual,       [day, eos, ioc]]],
  [c.C_V_MSX_FAO,             [usual,       [day, eos, ioc]]],
  [c.C_V_MSX_DERIVATIVES,     [usual,       [day, ioc, eos]]],
  [c.C_V_NSEL_DERIVATIVES,    [usual,       [day, ioc, eos, fok]]],
  [c.C_V_ICEX_DERIVATIVES,    [usual,       [day, ioc]]],
  [c.C_V_NMCE_DERIVATIVES,    [usual,       []]],
  [c.C_V_UCX_DERIVATIVES,     [usual,       []]],
  [c.C_V_DSE_CASH,            [usual,       [day, eos, ioc, gtd, gtc]]],
  [c.C_V_DGCX_DERIVATIVES,    [usual,       [day, ioc, gtd, gtc, gtt]]],
  [c.C_V_BFX_DERIVATIVES,     [usual,       [day, ioc, gtd, gtc]]],
])

type SegmentId = number | string

// Screens may do with their list what they like, so each gets its own.

export const orderTypesOf = (segment: SegmentId) => [...(offers.get(Number(segment))?.[0] ?? [])]

export const validitiesOf = (segment: SegmentId) =>
  (offers.get(Number(segment))?.[1] ?? []).filter(
    (validity) => validity !== gtt || settings.dgcxTillTriggered,
  )

/** The validities of a spread (`spread` 1) and of other orders with several legs. Takes the mapped segment id. */
export function populateValidityForSpread(mappedSegment: SegmentId, spread: SegmentId | boolean): Validity[] {
  const segment = Number(mappedSegment)
  if (Number(spread) === 1) return segment === c.C_V_MAPPED_NSE_DERIVATIVES ? [day] : [day, ioc]
  return allOrNone.includes(segment) ? [ioc, aon] : [ioc]
}
const allOrNone: number[] = [c.C_V_MAPPED_BSE_DERIVATIVES, c.C_V_MAPPED_BSECDX_DERIVATIVES]
