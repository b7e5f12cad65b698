import type { Numeric } from '@/market/numbers'

export type SchemeFilter = {
  amcCode?: Numeric
  schemeType?: string
  schemeCode?: string
  optCode?: string
  lstUpdtTime?: string
  /** May be what the client has typed. */
  schemeName?: string
  txtSchemeCode?: string
  pageNo: Numeric
  pageSize: Numeric
}

/** 1, also as text, for yes. */
type Allowed = Numeric
/** "Y" for yes. */
type Flag = string

export type MFSchemeRow = {
  scheme_code: string
  /** The same scheme on the corporate-data server. */
  text_scheme_code: string
  scheme_name: string
  scheme_type: string
  amc_code: string
  amc_name: string
  option_code: string
  option_name?: string
  /** 1 NSE, 3 BSE. */
  exchange_code: number
  isin: string
  nav: Numeric
  nav_date: string
  /** One of `C_S_MF_TRANSMODE_…_VALUE`. */
  purchase_transaction_mode: string
  redemption_transaction_mode: string
  purchase_allowed: Allowed
  redemption_allowed: Allowed
  sip_flag: Flag
  stp_flag: Flag
  swp_flag: Flag
  switch_flag: Flag
  minimum_purchase_amount: number
  maximum_purchase_amount: number
  purchase_amount_multiplier: number
  additional_purchase_amount_multiple: number
  min_redeem_amount: number
  max_redeem_amount: number
  min_redeem_units: number
  maximum_redemption_qty: number
  redeem_multiples_amount: number
  redeem_multiples_units: number
  /** Date-times, to be read in UTC. */
  purchase_cut_off_time: string
  redeem_cut_off_time: string
}

/** The terms of a systematic plan for one frequency. */
export type MFSIPSchemeRow = {
  sip_freq: string
  /** The days on which a plan may start, joined by "|". */
  sip_start_date: string
  sip_min_dues: number
  sip_max_dues: number
  sip_min_amount: number
  sip_max_amount: number
  multiplier_amount: number
  minimum_gap: number
  maximum_gap: number
  /** Blank: as the scheme. */
  transaction_mode: string
}

/** The distributors that the client may name in an order. */
export type EUINMaster = {
  euin_client_detail?: {
    sEUINCode: string
    sAMCCode: string
    nExchangeCode: number
    bDefault: number | boolean
  }[]
  /** "1", "2" or "3": how the order entry offers them. */
  euin_broker_detail?: { sParamValue: string }[]
}

export type Folio = { amc_code: string; client_account_no: string }

export type MandateFilter = { mandateStatus: Numeric; mandateType: Numeric; mandateId?: Numeric }

export type MandateRow = {
  id: Numeric
  mandate_id: Numeric
  /** "I" online, "X" on paper, "E" electronic. */
  mandate_type: string
  /** The most that it may draw. */
  amount: string
  status: string
  /** The reason before a colon. */
  bse_remarks: string
  start_date: string
  end_date: string
  bank_name: string
  account_no: string
  account_type: string
  ifsc_code: string
  micr_code: string
  utilized_amount: Numeric
  modified_date_time: string
}
