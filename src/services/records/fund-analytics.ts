import type { Numeric } from '@/market/numbers'

/** Returns in per cent a year; `mf_scheme_code` is the scheme's `text_scheme_code`. */
export type SchemePerformance = { mf_scheme_code: string } & Partial<
  Record<
    | 'one_week'
    | 'one_month'
    | 'three_month'
    | 'six_month'
    | 'one_year'
    | 'three_year'
    | 'five_year'
    | 'inception',
    Numeric
  >
>

/** Facts of a scheme, and what it allows: "Y" or 1. */
export type SchemeRelatedData = {
  face_value: Numeric
  exit_load: string
  launch_date: string
  [field: string]: unknown
} & Record<
  'purchase_allowed' | 'redemption_allowed' | 'sip_flag' | 'stp_flag' | 'swp_flag' | 'switch_flag',
  Numeric
>

export type SchemePortfolio = {
  scheme_wise_sector_holding_list: { sector_code: string; sector_name: string; perc_hold: Numeric }[]
  scheme_wise_mcap_holding_list: { mcaptype: 'Large Cap' | 'Mid Cap' | 'Small Cap'; perc_hold: Numeric }[]
  /** The largest holdings. */
  scheme_list: { company_name: string; percentage_hold: Numeric }[]
}
