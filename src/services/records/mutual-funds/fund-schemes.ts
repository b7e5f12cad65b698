import { amount, count, flag, id, oneOf, record, rows, text, token, type Read } from '@/core/kinds'
import type { Numeric } from '@/market/figures/numbers'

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

/** "Y" for yes; whatever else comes means that it is not allowed. */
const yes = oneOf('Y', 'N')

export const fundScheme = record({
  scheme_code: text,
  /** The same scheme on the corporate-data server. */
  text_scheme_code: text,
  scheme_name: text,
  scheme_type: text,
  amc_code: text,
  amc_name: text,
  option_code: text,
  option_name: text,
  /** 1 NSE, 3 BSE. */
  exchange_code: id,
  isin: text,
  nav: amount,
  nav_date: text,
  /** One of `C_S_MF_TRANSMODE_…_VALUE`. */
  purchase_transaction_mode: text,
  redemption_transaction_mode: text,
  purchase_allowed: flag,
  redemption_allowed: flag,
  sip_flag: yes,
  stp_flag: yes,
  swp_flag: yes,
  switch_flag: yes,
  // Without one of these limits only the gateway checks it.
  minimum_purchase_amount: count,
  maximum_purchase_amount: count,
  purchase_amount_multiplier: count,
  additional_purchase_amount_multiple: count,
  min_redeem_amount: count,
  max_redeem_amount: count,
  min_redeem_units: count,
  maximum_redemption_qty: count,
  redeem_multiples_amount: count,
  redeem_multiples_units: count,
  /** Date-times, to be read in UTC. */
  purchase_cut_off_time: text,
  redeem_cut_off_time: text,
})
export type MFSchemeRow = Read<typeof fundScheme>

export const schemeCount = record({ total_count: count })

/** The terms of a systematic plan for one frequency. */
export const planTerms = record({
  sip_freq: text,
  /** The days on which a plan may start, joined by "|". */
  sip_start_date: text,
  sip_min_dues: count,
  sip_max_dues: count,
  sip_min_amount: count,
  sip_max_amount: count,
  multiplier_amount: count,
  minimum_gap: count,
  maximum_gap: count,
  /** Blank: as the scheme. */
  transaction_mode: text,
})
export type MFSIPSchemeRow = Read<typeof planTerms>

/** The distributors that the client may name in an order. */
export const euinMaster = record({
  euin_client_detail: rows(record({ sEUINCode: text, sAMCCode: text, nExchangeCode: id, bDefault: flag })),
  /** "1", "2" or "3": how the order entry offers them. */
  euin_broker_detail: rows(record({ sParamValue: text })),
})
export type EUINMaster = Read<typeof euinMaster>

export const folio = record({ amc_code: text, client_account_no: text })
export type Folio = Read<typeof folio>

export type MandateFilter = { mandateStatus: Numeric; mandateType: Numeric; mandateId?: Numeric }

export const mandate = record({
  id: token,
  mandate_id: token,
  /** "I" online, "X" on paper, "E" electronic. */
  mandate_type: text,
  /** The most that it may draw. */
  amount,
  status: text,
  /** The reason before a colon. */
  bse_remarks: text,
  start_date: text,
  end_date: text,
  bank_name: text,
  account_no: text,
  account_type: text,
  ifsc_code: text,
  micr_code: text,
  utilized_amount: amount,
  modified_date_time: text,
})
export type MandateRow = Read<typeof mandate>
