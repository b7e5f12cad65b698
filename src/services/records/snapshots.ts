import type { Numeric } from '@/market/numbers'

/** `mkt` is the gateway's name of the segment. */
export type QuoteRequest = { scrips: { mkt: string; token: Numeric }[] }
export type IndexRequest = { scrips: { mkt: string; token: Numeric; indexName: string }[] }

/** A quote in rupees; what is missing is "" or "-". */
export type SnapshotRow = {
  MarketSegment: string
  Token: Numeric
  /** Of an index. */
  IndexName?: string
  UpdateTime: string
  Price: Numeric
  /** In per cent; `PriceDifference` in rupees. */
  Change: Numeric
  PriceDifference: Numeric
  /** The previous close. */
  OldPrice: Numeric
  OpenPrice: Numeric
  HighPrice: Numeric
  LowPrice: Numeric
  FiftyTwoWeekHigh: Numeric
  FiftyTwoWeekLow: Numeric
  BestBuyPrice: Numeric
  BestBuyQuantity: Numeric
  BestSellPrice: Numeric
  BestSellQuantity?: Numeric
  Volume: Numeric
}
