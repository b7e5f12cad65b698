import { clsConstants as c } from '@/core/constants'
import { clsScripKey } from '@/core/records'
import type { SpreadLegDetail } from '@/exchange/orders/spread-leg'
import { expiryText, strikeLabel } from '@/scrips/public/scrip-names'
import { keyOfRow, type RowOfScrip } from '@/services/scrips'

export const [fewestLegs, mostLegs] = [2, 3]

export const rowOfLeg = ({ legmapmktsegid, legToken }: SpreadLegDetail): RowOfScrip => ({
  nMarketSegmentId: legmapmktsegid,
  nToken: legToken,
})

/** Tokens repeat across exchanges, so a leg is known by its segment too. */
export const keyOfLeg = (leg: SpreadLegDetail) => keyOfRow(rowOfLeg(leg))

export const feedKeyOfLeg = ({ legmktsegid, legToken }: SpreadLegDetail) =>
  new clsScripKey(legmktsegid, legToken)

export const isLimitLeg = (leg: SpreadLegDetail) => leg.legpricetoggle === 'limitlegPrice'

export const words = (...parts: (string | number)[]) => parts.filter((part) => part !== '').join(' ')

export const futureWord = (instrument: string) => (instrument.startsWith('FUT') ? 'FUT' : '')

/** "30JAN2025" → "30 JAN" */
export const dayAndMonth = (expiry: string) => expiryText(expiry).slice(0, 6)

const commodities: string[] = [c.C_S_NSE_COMM_DESC, c.C_S_BSE_COMM_DESC]

/** What follows a leg's symbol: "30 JAN'25 FUT", "30 JAN'25 800 CE". NSE and BSE commodities name their instrument. */
export function contractOfLeg(leg: SpreadLegDetail) {
  const { leginstrumentName: instrument } = leg
  const kind = commodities.includes(leg.legexchangename) ? instrument : futureWord(instrument)
  return words(expiryText(leg.legexpiryDate), kind, strikeLabel(leg.legstrikePrice), leg.legoptionType)
}

/** "100 Qty". A unit that begins with a number of its own gives "100 × 10 GRAMS". */
export function unitsText(leg: SpreadLegDetail) {
  const unit = leg.sQtyUnit.trim() || 'Qty'
  return words((Number(leg.totallegLot) || 0) * leg.originallegLot, /^\d/.test(unit) ? '×' : '', unit)
}
