import { amount, count, flag, id, record, rows, text, token, type Kind, type Read } from '@/core/kinds'
import type { PriceBand } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'

/** "" stands for all instruments; a band that lacks it holds for none. */
const instrumentType: Kind<string | undefined> = (value) => (typeof value === 'string' ? value : undefined)

/** How far from the last price an order may go; in units of the instrument's decimal locator. */
export const priceBand: Kind<PriceBand> = record({
  market_segment_id: id,
  instrument_type: instrumentType,
  scrip_instrument: text,
  symbol: text,
  symbol_wise: amount,
  lower_ltp: amount,
  higher_ltp: amount,
  additional_validation_for: text,
  validation_type: text,
  worst_price_range: amount,
  favourable_price_range: amount,
  alert_type: text,
})

/** A notice that the client must answer. */
export const noticeItem = record({
  notice_id: token,
  notice_title: text,
  /** HTML */
  notice_desc: text,
  show_checkbox: flag,
  checkbox_label: text,
  ActionBtns: token,
  AcceptBtnLabel: text,
  RejectBtnLabel: text,
  /** Who rejects it is logged out, after `log_off_message`. */
  action_on_reject: flag,
  log_off_message: text,
})
export type NoticeItem = Read<typeof noticeItem>

/** A notice that the client has answered. */
export const noticeSummary = record({
  notice_title: text,
  /** HTML */
  notice_desc: text,
  last_action: text,
  last_action_date_time: text,
  notice_summary: rows(record({ entered_date: text, status: text })),
})
export type NoticeSummary = Read<typeof noticeSummary>

export type ScripToCheck = {
  /** The app's own segment id. */
  mktSegmentId: number
  token: Numeric
}

export const bannedScripStatus = record({
  /** 1: in its ban period. */
  nBanFlag: count,
  sSymbol: text,
  nExpiryDate: token,
  /** -1 when it is no option. */
  nStrikePrice: token,
  /** "XX" when it is no option. */
  sOptionType: text,
})
export type BannedScripStatus = Read<typeof bannedScripStatus>

/** The broker's advice for a scrip, or with the token 0 a cart of orders. */
export const recommendation = record({
  sRecoId: text,
  /** The mapped id. */
  nMarketSegmentId: id,
  nToken: token,
  /** XML: a `RecoChild` for each step, the latest first. */
  sRecoDetails: text,
  /** Its last day, "27-Jun-2025". */
  dExpiryDate: text,
  /** "27-Jun-2025" */
  dRecoDate: text,
  /** "BUY" or "SELL" */
  transaction_type: text,
  sRecoTag: text,
  /** All that there are, on every page. */
  nTotalNoRecords: count,
})
export type RecommendationRow = Read<typeof recommendation>

export const segmentVersion = record({ sSegmentName: text, sVersionNo: text })
