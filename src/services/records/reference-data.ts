import type { Numeric } from '@/market/numbers'

export type { PriceBand as PriceBandRule } from '@/core/state'

/** A notice that the client must answer. */
export type NoticeItem = {
  notice_id: Numeric
  notice_title: string
  /** HTML */
  notice_desc: string
  show_checkbox: 0 | 1
  checkbox_label: string
  ActionBtns: Numeric
  AcceptBtnLabel: string
  RejectBtnLabel: string
  /** 1: who rejects it is logged out, after `log_off_message`. */
  action_on_reject: 0 | 1
  log_off_message: string
}

/** A notice that the client has answered. */
export type NoticeSummary = {
  notice_title: string
  /** HTML */
  notice_desc: string
  last_action: string
  last_action_date_time: string
  notice_summary: { entered_date: string; status: string }[]
}

export type ScripToCheck = {
  /** The app's own segment id. */
  mktSegmentId: number
  token: Numeric
}

export type BannedScripStatus = {
  /** 1: in its ban period. */
  nBanFlag: number
  sSymbol: string
  nExpiryDate: Numeric
  /** -1 when it is no option. */
  nStrikePrice: Numeric
  /** "XX" when it is no option. */
  sOptionType: string
}

/** The broker's advice for a scrip, or with the token 0 a cart of orders. */
export type RecommendationRow = {
  sRecoId: string
  /** The mapped id. */
  nMarketSegmentId: number
  nToken: Numeric
  /** XML: a `RecoChild` for each step, the latest first. */
  sRecoDetails: string
  /** Its last day, "27-Jun-2025". */
  dExpiryDate: string
  /** "27-Jun-2025" */
  dRecoDate?: string
  /** "BUY" or "SELL" */
  transaction_type?: string
  sRecoTag?: string
  /** All that there are, on every page. */
  nTotalNoRecords?: Numeric
}

export type SegmentVersion = { sSegmentName: string; sVersionNo: string }
