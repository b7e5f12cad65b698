/*
 * Turns a margin record into the buy and sell texts for one lot. spanFigures settles the decimals,
 * the exposure pair and whether the contract is an option, then formats each figure in the same
 * way.
 */
import { clsConstants as c } from '@/core/constants'
import type { ScripRow } from '@/core/database'
import { clsTradingMethod } from '@/market'
import type { Numeric } from '@/market/figures/numbers'
import type { SpanMargin } from '@/services'

export const marginNames = ['Initial Margin', 'Exposure Margin', 'Total Margin'] as const

/** Texts; "" for a figure that is not known. */
export type SpanFigures = Record<(typeof marginNames)[number], { buy: string; sell: string }>

/**
 * A price base that is missing, zero or not a number counts as 100.
 */
const decimalsOf = ({ nMarketSegmentId, nPriceBdAttribute, sInstrumentName }: ScripRow) =>
  clsTradingMethod.priceDecimals(
    String(Number(nPriceBdAttribute) || 100),
    clsTradingMethod.GetMarketSegmentID(nMarketSegmentId),
    sInstrumentName,
  )

/**
 * The order is a ranking: special margins win over a single exposure margin, which serves both
 * sides. The NCDEX fields come last, and an empty pair leaves both figures unknown.
 */
function exposureOf(margin: SpanMargin): [buy?: Numeric, sell?: Numeric] {
  if (margin['Special Long Margin'] !== undefined)
    return [margin['Special Long Margin'], margin['Special Short Margin']]
  if (margin['Exposure Margin'] !== undefined) return [margin['Exposure Margin'], margin['Exposure Margin']]
  if (margin['Market Segment'] === c.C_S_NCDEX_EXCHANGE_TEXT)
    return [margin['Exposure/ Special Margin Long'], margin['Exposure/ Special Margin Short']]
  return []
}

/** The margin to buy and to sell one lot. The buyer of an option pays its price and no margin. */
export function spanFigures(row: ScripRow, margin: SpanMargin, price: number): SpanFigures {
  const decimals = decimalsOf(row)
  const text = (value?: Numeric) => {
    const number = parseFloat(String(value ?? ''))
    return Number.isFinite(number) ? number.toFixed(decimals) : ''
  }
  const exposure = exposureOf(margin)
  const isOption = (margin['Instrument Type'] || row.sInstrumentName).startsWith(c.C_S_INSTRUMENT_OPT)
  const { 'Lot Size': lot, CVF } = margin
  // Without a positive price, a lot size and a CVF the premium is unknown, and the buyer's initial
  // and total figures stay empty instead of showing 0.
  const premium = price > 0 && lot && CVF ? price * lot * CVF : undefined
  return {
    'Initial Margin': {
      buy: text(isOption ? premium : margin['Initial Margin Long']),
      sell: text(margin['Initial Margin Short']),
    },
    'Exposure Margin': { buy: text(isOption ? 0 : exposure[0]), sell: text(exposure[1]) },
    'Total Margin': {
      buy: text(isOption ? premium : margin['Total Margin Long']),
      sell: text(margin['Total Margin Short']),
    },
  }
}
