import { clsConstants as c } from '@/core/constants'
import type { Dictionary } from '@/core/dictionary'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { segmentOfId } from '@/market/segments/segments'
import { dictionaryOf } from './dictionary-of'
import { exchanges, type Segment } from './exchanges'

type Mask = number | string | undefined

/** -1 stands for every segment; "", 0 and nothing for none. */
export const allowsAnything = (mask: Mask) => Boolean(Number(mask))

export const segmentsIn = (mask: Mask) =>
  allowsAnything(mask) ? clsTradingMethod.getAllowedSegmentList(mask ?? 0).map(Number) : []

/** "ON" or "OFF" for every segment, by its id. */
export function switchesOf(mask: Mask) {
  const allowed = segmentsIn(mask)
  return dictionaryOf<string>(allSegments.map(({ id }) => [id, allowed.includes(id) ? c.C_S_ON : c.C_S_OFF]))
}

/** The segments that such a dictionary switches on. */
export const segmentsOn = (switches: Dictionary<string>) =>
  allSegments.filter(({ id }) => switches.getItem(id) === c.C_S_ON).map(({ id }) => id)

const allSegments = exchanges.flatMap(({ segments }) => segments)

const exchangesWith = (wanted: (segment: Segment) => boolean) =>
  exchanges.filter(({ segments }) => segments.some(wanted)).map(({ text }) => text)

/** Exchanges in one of whose segments orders can be placed. NSE is always offered. */
export const tradingExchanges = (allowed: number[]) =>
  exchangesWith(({ id, kind }) => id === c.C_V_NSE_CASH || (kind !== 'spot' && allowed.includes(id)))

export const derivativeExchanges = (allowed: number[]) =>
  exchangesWith(({ id, kind }) => kind === 'derivatives' && allowed.includes(id))

/** Exchanges whose prices can be seen. */
export const visibleExchanges = (visible: number[]) =>
  exchangesWith(({ id, kind }) => kind !== 'spot' && visible.includes(id))

export const visibleDerivativeExchanges = (visible: number[]) =>
  exchangesWith(({ id, kind, name }) => kind === 'derivatives' && name !== '' && visible.includes(id))

const mappedId = (segment: number) => segmentOfId(segment)?.mappedId ?? -1

const named = (visible: number[]) => allSegments.filter(({ id, name }) => name && visible.includes(id))

/** Names of the visible segments, by mapped id and by id. */
export const namesByMappedId = (visible: number[]) =>
  dictionaryOf(named(visible).map(({ id, name }) => [mappedId(id), name]))
export const namesById = (visible: number[]) => dictionaryOf(named(visible).map(({ id, name }) => [id, name]))

/** "ON" for the visible segments and the markets beneath them, by mapped id. */
export function visibleMarkets(visible: number[]) {
  const markets = named(visible).flatMap(({ id, beneath }) => (beneath ? [id, beneath] : [id]))
  return dictionaryOf<string>(markets.map((id) => [mappedId(id), c.C_S_ON]))
}

/** Whether the client's stop-losses may follow the price there. */
export function allowsTrail(mappedSegment: number) {
  if (mappedSegment <= 0) return false
  // The masks have more bits than the bitwise operators.
  const segment = BigInt(mappedSegment)
  return (BigInt(Number(g.User.TSLAllowed) || 0) & segment) === segment
}

/** Carts are hidden from NSDL users without a power of attorney who must authorise each scrip separately. */
export function offersOrderCarts() {
  const { POAStatus, DPDetails } = g.User
  const isNsdl = DPDetails[0]?.sDepository === c.C_S_EDIS_ODRREQ_DEPOSITORY_NSDL
  return settings.offersOrderCarts && !(!POAStatus && settings.nsdlMultiIsinRefused && isNsdl)
}
