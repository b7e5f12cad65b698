import { amount, record, text, token, type Read } from '@/core/kinds'
import type { Numeric } from '@/market/figures/numbers'
import { fieldsOf } from './shapes'

/** `mkt` is the gateway's name of the segment. */
export type QuoteRequest = { scrips: { mkt: string; token: Numeric }[] }
export type IndexRequest = { scrips: { mkt: string; token: Numeric; indexName: string }[] }

/** A quote in rupees. */
export const snapshotRow = record({
  MarketSegment: text,
  Token: token,
  /** Of an index. */
  IndexName: text,
  UpdateTime: text,
  Price: amount,
  /** In per cent; `PriceDifference` in rupees. */
  Change: amount,
  PriceDifference: amount,
  /** The previous close. */
  OldPrice: amount,
  ...fieldsOf(
    amount,
    ...(['OpenPrice', 'HighPrice', 'LowPrice', 'FiftyTwoWeekHigh', 'FiftyTwoWeekLow'] as const),
    ...(['BestBuyPrice', 'BestBuyQuantity', 'BestSellPrice', 'BestSellQuantity', 'Volume'] as const),
  ),
})
export type SnapshotRow = Read<typeof snapshotRow>
