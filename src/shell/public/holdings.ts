import type { HoldingSummary } from '@/core/records'
import { clsTradingMethod } from '@/market'
import type { HoldingRow } from '@/services/records'

/** A holding that names its segment as the app does and keeps the gateway's number beside it. */
export type OwnHolding = HoldingRow & { nMapMarketSegmentId: number }

export const withOwnSegment = (row: HoldingRow): OwnHolding => ({
  ...row,
  nMapMarketSegmentId: row.nMarketSegmentId,
  nMarketSegmentId: clsTradingMethod.GetMarketSegmentID(row.nMarketSegmentId),
  ISIN: row.ISIN.trim(),
})

/** What other screens look up of a holding, under segment and token and under the ISIN. */
export function summaries(row: OwnHolding): [key: string, summary: HoldingSummary][] {
  const { nMarketSegmentId, nMapMarketSegmentId, nToken, ISIN, TOTALFREEQUANTITY } = row
  const price = Number(row.nBuyAvgPrice)
  const summary: HoldingSummary = {
    nMarketSegmentId,
    nMapMarketSegmentId,
    nToken,
    ISIN,
    TOTALFREEQUANTITY,
    nBuyAvgPrice: price,
    // Shares come whole; a fraction is the back office's rounding.
    InvestedValue: (price * Math.trunc(Number(TOTALFREEQUANTITY))).toFixed(2),
  }
  return [
    [`${nMarketSegmentId}_${nToken}`, summary],
    [ISIN, summary],
  ]
}
