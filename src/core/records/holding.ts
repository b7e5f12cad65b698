/** What the rest of the app knows of a holding, by segment and token and by ISIN. */
export interface HoldingSummary {
  nMarketSegmentId: number
  nMapMarketSegmentId: number
  nToken: number | string
  ISIN: string
  TOTALFREEQUANTITY: number
  nBuyAvgPrice: number
  /** With two decimals. */
  InvestedValue: string
  PNL?: number | string
  PNLPer?: number | string
}
