import type { SideText } from '@/core/constants'
import { amount, count, id, oneOf, record, text, token, typed, type Read } from '@/core/kinds'
import type { DeviceRecord } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'
import { product } from './order-kinds'

export const netPosition = record({
  /** The gateway's name of the segment, or "EQ Combined", "FNO Combined", "CDS Combined". */
  exchange: text,
  scrip_token: token,
  /** The pair by which a combined position is quoted and traded. */
  preferred_exchange: text,
  preferred_scrip_token: token,
  symbol: text,
  series: typed,
  instrument: text,
  expiry_date: text,
  strike_price: text,
  option_type: text,
  product_type: product,
  /** The day's view of a position, or the one until the contract expires. */
  daily_or_expiry: oneOf('DAILY', 'EXPIRY'),
  /** Below 0 for a short position. */
  net_quantity: count,
  buy_quantity: count,
  sell_quantity: count,
  buy_value: amount,
  sell_value: amount,
  net_value: amount,
  net_price: amount,
  avg_buy_price: amount,
  avg_sell_price: amount,
  /** Carried forward from earlier days. */
  cf_buy_value: amount,
  cf_sell_value: amount,
  cf_net_price: amount,
  /** Spelled as the gateway does. */
  unsetteled_quantity: count,
  market_lot: count,
  /** Factors of the contract value; a missing one counts as 1. */
  price_num: count,
  price_den: count,
  gen_num: count,
  gen_den: count,
  reference_rate: count,
  /** The most that one order may carry. */
  max_single_transaction_qty: count,
})
export type NetPositionRow = Read<typeof netPosition>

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

/** Where the shares lie; comes when one ISIN is asked for. */
const holdingPlaces = {
  sCurRecvAvailable: count,
  sCurRecvBlock: count,
  sCurvRecvFree: count,
  sCurRecvPledge: count,
  sRecvAvailable: count,
  nTotalRecvBlock: count,
  sRecvFree: count,
  sRecvPledge: count,
  sPOOLAvailable: count,
  nTotalPOOLBlock: count,
  sPOOLFree: count,
  nPOOLPledgeCollateralQty: count,
  sDPAvailable: count,
  nTotalDPBlock: count,
  sDPFree: count,
  nDPPledgeCollateralQty: count,
}

export const holding = record({
  /** The mapped id, until its reader replaces it. */
  nMarketSegmentId: id,
  nToken: id,
  sSymbol: text,
  /** May carry blanks at its ends. */
  ISIN: text,
  TOTALFREEQUANTITY: count,
  /** What is available in all places together. */
  sAllAvailable: count,
  nBuyAvgPrice: amount,
  /** Average price of today's purchases. */
  nTodayAvgBuyPrice: count,
  /** 1: it trades in the normal market. */
  nNormal_MarketAllowed: count,
  /** Whose price values the holding, when it is not its own. */
  nPreferredMTMMarketSegmentId: id,
  nPreferredMTMToken: id,
  /** The same share elsewhere: mapped segment id, ":" and token, joined by ",". */
  OtherSegmentTokens: text,
  ...holdingPlaces,
})
export type HoldingRow = Read<typeof holding>

/** Whether positions of an instrument on two exchanges count as one. */
export const interopSetting = record({
  /** -1: they don't. */
  nInteropPreferredCCL: count,
  nCombinedSegmentId: id,
  sSegment: text,
})
export type InteropSetting = Read<typeof interopSetting>
