import { clsConstants as c } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import { noFigure } from '@/market/figures/money'
import type { Numeric } from '@/market/figures/numbers'
import { getQtyIncVal, getQtyLotCaption } from '../quantities-and-prices'

// An order's quantity counts lots in some segments and units in the others. The quantity box may show either, so
// every conversion goes through these functions.

export type QuantityUnit = 'Quantity' | 'Lot' | 'Amount'
export type Direction = 'minus' | 'plus'

/** Shares, also those of an offer for sale. Everything else is a contract. */
export const isShare = ({ InstrumentName, scripDet }: clsScripDetail) =>
  InstrumentName.trim().toUpperCase() === c.C_S_INSTRUMENT_EQUITIES_TEXT ||
  scripDet.MktSegId === c.C_V_OFS_IPO_BONDS

/** Without its lot no order for a contract can be right: 50 units may be one lot, or no whole one. */
export const hasLot = (scrip: clsScripDetail) => isShare(scrip) || Number(scrip.MarketLot) > 0
export const noLotText =
  'The lot size of this contract is not known at the moment, so it cannot be ordered. Please try again later.'

export const countsLots = (scrip: clsScripDetail) => getQtyLotCaption(scrip.scripDet.MktSegId) === 'Lot'

export const lotSizeOf = (scrip: clsScripDetail) => Math.max(1, Number(scrip.MarketLot) || 1)

/** "1 Lot = 50 Qty", "1 Lot = 10 × 10 GRAMS": some units begin with a number. */
export function lotText(scrip: clsScripDetail) {
  const unit = scrip.sQtyUnit?.trim() || 'Qty'
  return `1 Lot = ${hasLot(scrip) ? lotSizeOf(scrip) : noFigure} ${/^\d/.test(unit) ? '× ' : ''}${unit}`
}

/** The order quantity of one lot. Every valid quantity is a multiple of it. */
export const quantityStep = (scrip: clsScripDetail) => getQtyIncVal(scrip.scripDet.MktSegId, scrip.MarketLot)

export const lotsOf = (scrip: clsScripDetail, quantity: number) => quantity / quantityStep(scrip)

export const quantityOfLots = (scrip: clsScripDetail, lots: number) => lots * quantityStep(scrip)

/** Rounded, because a fraction of a lot (29 of 100) does not multiply back exactly. */
export const unitsOf = (scrip: clsScripDetail, quantity: number) =>
  countsLots(scrip) ? Math.round(quantity * lotSizeOf(scrip)) : quantity

/** The order quantity for what the box shows. Part of a lot stays a fraction, which `checkQuantity` refuses. */
export function orderQuantityOf(scrip: clsScripDetail, unit: QuantityUnit, box: Numeric) {
  const typed = Number(box) || 0
  if (unit !== 'Quantity') return quantityOfLots(scrip, typed)
  return countsLots(scrip) ? typed / lotSizeOf(scrip) : typed
}

/** What the box shows for an order quantity. */
export function boxOf(scrip: clsScripDetail, unit: QuantityUnit, quantity: number) {
  const shown = unit === 'Quantity' ? unitsOf(scrip, quantity) : Number(lotsOf(scrip, quantity).toFixed(4))
  return shown ? String(shown) : ''
}

/** Callers that don't care hand over 1, 0 or nothing, which means one lot. With `isOwn` the quantity stays as it is. */
export function startQuantity(scrip: clsScripDetail, handed: Numeric | null | undefined, isOwn: boolean) {
  const quantity = Number(handed) || 0
  return isOwn ? quantity : Math.max(quantity, quantityStep(scrip))
}

/** One tap on the box's minus or plus button. Units move to the next whole lot. */
export function stepBox(
  scrip: clsScripDetail,
  unit: QuantityUnit,
  box: Numeric,
  direction: Direction,
): { box: string; objection?: string } {
  const value = Number(box) || 0
  const step = unit === 'Quantity' ? lotSizeOf(scrip) : 1
  if (direction === 'plus') return { box: String((Math.floor(value / step) + 1) * step) }
  if (!value) return { box: '' }
  if (unit === 'Quantity' && value < step)
    return { box: String(box), objection: 'Entered quantity should be greater than or equal to Lot Size .' }
  return { box: String((Math.ceil(value / step) - 1) * step) }
}
