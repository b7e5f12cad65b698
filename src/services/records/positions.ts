import type { SideText } from '@/core/constants'
import type { DeviceRecord } from '@/core/state'
import type { Numeric } from '@/market/numbers'

export type NetPositionRow = {
  /** The gateway's name of the segment, or "EQ Combined", "FNO Combined", "CDS Combined". */
  exchange: string
  scrip_token: Numeric
  /** The pair by which a combined position is quoted and traded. */
  preferred_exchange: string
  preferred_scrip_token: Numeric
  symbol: string
  series: string
  instrument: string
  expiry_date: string
  strike_price: string
  option_type: string
  product_type: string
  /** The day's view of a position, or the one until the contract expires. */
  daily_or_expiry: 'DAILY' | 'EXPIRY'
  /** Below 0 for a short position. */
  net_quantity: number
  buy_quantity: number
  sell_quantity: number
  buy_value: Numeric
  sell_value: Numeric
  net_value: Numeric
  net_price: Numeric
  avg_buy_price: Numeric
  avg_sell_price: Numeric
  /** Carried forward from earlier days. */
  cf_buy_value: Numeric
  cf_sell_value: Numeric
  cf_net_price: Numeric
  /** Spelled as the gateway does. */
  unsetteled_quantity: number
  market_lot: number
  /** Factors of the contract value; a missing one counts as 1. */
  price_num?: number
  price_den?: number
  gen_num?: number
  gen_den?: number
  reference_rate: number
  /** The most that one order may carry. */
  max_single_transaction_qty: number
}

export type PositionConversion = {
  exchange: string
  scrip_token: Numeric
  transaction_type: SideText
  quantity: number
  old_product_type: string
  new_product_type: string
  bo_order_id: string
  Is_Spread: Numeric
  bo_gatewayorderno: Numeric
  deviceinfo: DeviceRecord
}

export type HoldingRow = {
  /** The mapped id, until its reader replaces it. */
  nMarketSegmentId: number
  nToken: number
  sSymbol: string
  /** May carry blanks at its ends. */
  ISIN: string
  TOTALFREEQUANTITY: number
  /** What is available in all places together. */
  sAllAvailable: number
  nBuyAvgPrice: Numeric
  /** Average price of today's purchases. */
  nTodayAvgBuyPrice?: number
  /** 1: it trades in the normal market. */
  nNormal_MarketAllowed: number
  /** Whose price values the holding, when it is not its own. */
  nPreferredMTMMarketSegmentId: number
  nPreferredMTMToken: number
  /** The same share elsewhere: mapped segment id, ":" and token, joined by ",". */
  OtherSegmentTokens?: string
} & Partial<HoldingPlaces>

/** Where the shares lie; comes when one ISIN is asked for. */
export type HoldingPlaces = Record<
  | 'sCurRecvAvailable'
  | 'sCurRecvBlock'
  | 'sCurvRecvFree'
  | 'sCurRecvPledge'
  | 'sRecvAvailable'
  | 'nTotalRecvBlock'
  | 'sRecvFree'
  | 'sRecvPledge'
  | 'sPOOLAvailable'
  | 'nTotalPOOLBlock'
  | 'sPOOLFree'
  | 'nPOOLPledgeCollateralQty'
  | 'sDPAvailable'
  | 'nTotalDPBlock'
  | 'sDPFree'
  | 'nDPPledgeCollateralQty',
  number
>

/** Whether positions of an instrument on two exchanges count as one. */
export type InteropSetting = {
  /** -1: they don't. */
  nInteropPreferredCCL: number
  nCombinedSegmentId: number
  sSegment: string
}
