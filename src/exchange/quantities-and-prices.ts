import { clsConstants as c } from '@/core/constants'
import { clsTradingMethod } from '@/market'

type SegmentId = number | string

/** Segments whose orders are for so many lots; in the others they are for so many units. */
export const segmentsInLots: readonly number[] = [
  c.C_V_MCX_DERIVATIVES,
  c.C_V_NSEL_DERIVATIVES,
  c.C_V_MSX_DERIVATIVES,
  c.C_V_NSX_DERIVATIVES,
  c.C_V_BSECDX_DERIVATIVES,
  c.C_V_DGCX_DERIVATIVES,
  c.C_V_BFX_DERIVATIVES,
  c.C_V_NSECOMM_DERIVATIVES,
  c.C_V_BSECOMM_DERIVATIVES,
  c.C_V_MSX_CASH,
  c.C_V_MSX_FAO,
  c.C_V_ICEX_DERIVATIVES,
]

/** The word after a quantity. MSX counts its shares in lots too, but people buy shares. */
export const getQtyLotCaption = (segment: SegmentId, _marketLot?: number | string, _flag?: boolean) =>
  segmentsInLots.includes(Number(segment)) && Number(segment) !== c.C_V_MSX_CASH ? 'Lot' : 'Qty'

/** The quantity with which an order for one lot goes out. It is the smallest, and all others are multiples of it. */
export const getQtyIncVal = (segment: SegmentId, marketLot: number | string) =>
  getQtyLotCaption(segment) === 'Lot' ? 1 : Math.max(1, Number(marketLot) || 1)

/**
 * With how many decimals the prices of a segment are written. `digits` are the zeros of the scrip's decimal locator;
 * it may have none.
 */
export function returnPrecisionForPrice(segment: SegmentId, digits: number) {
  const locator = digits > 0 ? `1${'0'.repeat(digits)}` : '0'
  return clsTradingMethod.priceDecimals(locator, segment) || 2
}
