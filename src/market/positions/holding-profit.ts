import { CommonMethods } from '@/core/common'
import type { clsScripDetail, HoldingSummary } from '@/core/records'
import { clsTradingMethod } from '..'

export interface Profit {
  /** "+1,234.50" */
  PNL: string
  /** "+2.31%" */
  PNLPer: string
  PNLTrend: string
}

/** The profit or loss of a holding at a price. Undefined until there is a price, and without an average buy price. */
export function profitOf(
  { nBuyAvgPrice, TOTALFREEQUANTITY }: HoldingSummary,
  price: string,
  decimals: number,
): Profit | undefined {
  const quantity = Number(TOTALFREEQUANTITY)
  const invested = Number(nBuyAvgPrice) * quantity
  const value = Number(price) * quantity
  if (!invested || !value) return undefined
  const [change, PNLPer, PNLTrend] = clsTradingMethod.getChangeInRswithoutBracket(
    value.toFixed(2),
    invested.toFixed(2),
    decimals,
  )
  return { PNL: CommonMethods.getNumberWithCurrencyFormat(change), PNLPer, PNLTrend }
}

/** The number of decimals in a scrip's prices. */
export const decimalsOf = ({ DecimalLocator, scripDet, InstrumentName }: clsScripDetail) =>
  clsTradingMethod.priceDecimals(String(DecimalLocator), scripDet.MktSegId, InstrumentName)
