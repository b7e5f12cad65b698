import type { clsScripKey } from '@/core/records'

/** One level of the market depth, best first. A side without orders reads "". */
export interface DepthLevel {
  RowIndex: number
  sBuyers: string
  sBidQty: string
  sBid: string
  sSellers: string
  sAskQty: string
  sAsk: string

  // What screens add: the lengths of the bars.
  sBidPer?: number | string
  sAskPer?: number | string
}

/** A scrip's market depth, kept and published like the touchline record. All values are texts, "" for none. */
export class clsBestFiveResponse {
  declare Scrip?: clsScripKey
  declare LTP?: string
  declare PercNetChg?: string
  declare ClosePrc?: string
  declare OpenPrc?: string
  declare LowPrc?: string
  declare HighPrc?: string
  declare LTQ?: string
  /** "10:15:30 2024-06-27" */
  declare LUT?: string
  declare LTT?: string
  declare Volume?: string
  declare TotBuyQty?: string
  declare TotSellQty?: string
  declare ATPPrc?: string
  declare YrLowPrc?: string
  declare YrHighPrc?: string
  declare DPR?: string
  /** Five levels once a depth has come. */
  BestFiveData: DepthLevel[] = []
  declare DecimalLocator?: string
  declare IsSpread?: string
  declare TER?: string
  /** The open interest. */
  declare OI?: string
  declare PercOpenInt?: string
  declare HighOpenInt?: string
  declare LowOpenInt?: string
  declare NetChangeInRs?: string
  PriceFormat = 2

  // What screens add.
  declare PercNetChange?: string
  declare LTPTrend?: string
  declare PercNetChangeRaw?: number | string
  declare totalBidQtyPer?: string
  declare totalAskQtyPer?: string
}

/** The prices between which a scrip's orders are executed. */
export class clsTERResponse {
  declare Scrip?: clsScripKey
  declare TER?: string
}
