/** What the rest of the app knows of a holding, by segment and token and by ISIN. */
export interface HoldingSummary {
  nMarketSegmentId: number
  nMapMarketSegmentId: number
  nToken: number | string
  ISIN: string
  TOTALFREEQUANTITY: number
  nBuyAvgPrice: number
  InvestedValue: number
  PNL?: number | string
  PNLPer?: number | string
}
