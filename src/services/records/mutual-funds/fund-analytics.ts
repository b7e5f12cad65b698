import { amount, oneOf, record, rows, text, type Read } from '@/core/kinds'

/** Returns in per cent a year; `mf_scheme_code` is the scheme's `text_scheme_code`. */
export const schemePerformance = record({
  mf_scheme_code: text,
  one_week: amount,
  one_month: amount,
  three_month: amount,
  six_month: amount,
  one_year: amount,
  three_year: amount,
  five_year: amount,
  inception: amount,
})
export type SchemePerformance = Read<typeof schemePerformance>

/** Facts of a scheme. */
export const schemeFacts = record({ face_value: amount, exit_load: text, launch_date: text })

export const schemePortfolio = record({
  scheme_wise_sector_holding_list: rows(record({ sector_code: text, sector_name: text, perc_hold: amount })),
  scheme_wise_mcap_holding_list: rows(
    record({ mcaptype: oneOf('Large Cap', 'Mid Cap', 'Small Cap'), perc_hold: amount }),
  ),
  /** The largest holdings. */
  scheme_list: rows(record({ company_name: text, percentage_hold: amount })),
})
export type SchemePortfolio = Read<typeof schemePortfolio>
