import { clsConstants as c } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import { clsTradingMethod } from '@/market'
import type { Numeric } from '@/market/figures/numbers'
import { calculateDiscQty } from '../disclosed-quantity'
import type { OrderDraft } from './draft'
import { isShare, lotSizeOf, lotsOf, quantityOfLots, type Direction } from './quantity'

// The disclosed-quantity field counts shares for a share and lots for a contract, whatever the quantity box shows.

/** The least part of an order that must be disclosed, in per cent. Other exchanges have no rule. */
const leastPercentage = new Map<string, number>([
  [c.C_S_NSE_EQ_API, 10],
  [c.C_S_BSE_EQ_API, 10],
  [c.C_S_NSX_DERV_API, 10],
  [c.C_S_BSECDX_DERV_API, 10],
  [c.C_S_MCXSX_CURR_API, 10],
  [c.C_S_NCDEX_DERV_API, 10],
  [c.C_S_NCDEX_SPOT_API, 10],
  [c.C_S_BSE_COMM_API, 10],
  [c.C_S_NSE_COMM_API, 10],
  [c.C_S_MCX_DERV_API, 25],
  [c.C_S_MCX_SPOT_API, 25],
  [c.C_S_MCXSX_EQ_API, 20],
])

const percentageOf = (scrip: clsScripDetail) =>
  leastPercentage.get(clsTradingMethod.getApiExchangeName(scrip.scripDet.MktSegId)) ?? 0

export const disclosedCaption = (scrip: clsScripDetail) => (isShare(scrip) ? 'Quantity' : 'Lot')

/** One lot, and the whole order, as the field counts. */
const stepOf = (scrip: clsScripDetail) => (isShare(scrip) ? lotSizeOf(scrip) : 1)
const wholeLotsOf = ({ scrip, quantity }: OrderDraft) => Math.floor(lotsOf(scrip, quantity))
const maxDisclosed = (draft: OrderDraft) => wholeLotsOf(draft) * stepOf(draft.scrip)

export const minDisclosed = (draft: OrderDraft) =>
  Math.ceil((wholeLotsOf(draft) * percentageOf(draft.scrip)) / 100) * stepOf(draft.scrip)

const rangeMessage = (draft: OrderDraft) =>
  `Enter Disclosed ${disclosedCaption(draft.scrip)} Between min ${minDisclosed(draft)}-${maxDisclosed(draft)}`

/** Returns "" when the disclosed quantity is empty or acceptable. */
export function disclosedError(draft: OrderDraft) {
  const { scrip, quantity } = draft
  const disclosed = Number(draft.disclosed) || 0
  if (!disclosed || !quantity || !percentageOf(scrip)) return ''
  if (disclosed < minDisclosed(draft) || disclosed > maxDisclosed(draft)) return rangeMessage(draft)
  if (disclosed % stepOf(scrip))
    return `Disclosed ${disclosedCaption(scrip)} must be multiple of lot size ${stepOf(scrip)}`
  return ''
}

/** One tap on the field's minus or plus button. */
export function stepDisclosed(
  draft: OrderDraft,
  direction: Direction,
): { disclosed: string; objection?: string } {
  const value = Number(draft.disclosed) || 0
  const step = stepOf(draft.scrip)
  const least = minDisclosed(draft)
  const refused = { disclosed: draft.disclosed, objection: rangeMessage(draft) }
  const isWholeLots = value % step === 0
  const grid = least || step
  if (direction === 'minus') {
    if (!value) return { disclosed: '' }
    if (value <= least) return refused
    return { disclosed: String(isWholeLots ? value - step : Math.floor(value / grid) * grid) }
  }
  if (!isWholeLots) return { disclosed: String(Math.ceil(value / grid) * grid) }
  if (value >= maxDisclosed(draft)) return refused
  return { disclosed: String(value ? value + step : grid) }
}

/** What the field shows for the disclosed quantity of an order or a cart line. */
export function disclosedBoxOf(scrip: clsScripDetail, disclosed: Numeric | null | undefined) {
  const quantity = Number(disclosed) || 0
  return quantity ? String(isShare(scrip) ? quantity : lotsOf(scrip, quantity)) : ''
}

/** The field's value as the order counts; 0 when it is empty. */
export function typedDisclosedOf({ scrip, disclosed }: OrderDraft) {
  const typed = Number(disclosed) || 0
  return isShare(scrip) ? typed : quantityOfLots(scrip, typed)
}

/** The disclosed quantity with which the order goes out. */
export function disclosedQuantityOf(draft: OrderDraft) {
  const { scrip, quantity, validity } = draft
  const typed = typedDisclosedOf(draft) || ''
  return calculateDiscQty(quantity, typed, validity, scrip.scripDet.MktSegId, scrip.InstrumentName)
}
