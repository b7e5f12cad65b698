import type { SideText } from '@/core/constants'
import {
  amount,
  count,
  maybe,
  named,
  oneOf,
  record,
  rows,
  text,
  texts,
  token,
  typed,
  type Kind,
  type Read,
} from '@/core/kinds'
import type { DeviceRecord } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'
import type { ScripInfo } from './orders'

/** How many instalments a plan may have, and the dates or the week days on which it may run. */
const frequencyRule = record({
  installment_min: count,
  installment_max: count,
  specific_dates: texts,
  specific_week_days: texts,
})

export const sipSettings = record({
  /** "BUY", "SELL" or both. Empty for a client who may not begin a SIP, which a missing list does not say. */
  allowed_transaction_type: maybe(texts),
  /** Missing when any amount will do. */
  eqsip_min_amount: count,
  /** By "DAILY", "WEEKLY", "FORTHNIGHTLY" and "MONTHLY". */
  frequency_details: named(frequencyRule),
})

/** Either whole series or single shares. */
export const sipScrips = record({
  allowed_series: rows(record({ exchange: text, series: typed })),
  allowed_scripts: rows(record({ exchange: text, series: typed, symbol: text })),
})

/** Spelled as the gateway does. */
export type SipFrequency = 'DAILY' | 'WEEKLY' | 'FORTHNIGHTLY' | 'MONTHLY'
type SipUnit = 'QUANTITY' | 'VALUE'

export type EQSIPRequest = {
  scrip_info: ScripInfo
  frequency_details: {
    frequency_type: SipFrequency
    /** The week day of a weekly plan. */
    frequency_days: string
    /** "05-07-2025" */
    frequency_start_date: string
    /** The date of a fortnightly or monthly plan. */
    frequency_specific_date: Numeric
    frequency_monthly_option: 'DATE' | ''
    no_of_installments: Numeric
  }
  company_name: ''
  ltp: Numeric
  /** No instalment is bought above it; 0 for no limit. */
  cap_price: Numeric
  invested_by: SipUnit
  quantity_or_value: Numeric
  transaction_type: SideText
  status: 'PENDING'
  basket_name: ''
  /** "" for a new plan. */
  sip_id: string
  deviceinfo?: DeviceRecord
}

const sipInstalment = record({
  transaction_date: text,
  order_quantity: count,
  traded_quantity: count,
  traded_price: amount,
  amount,
  trade_status: text,
  /** Why the instalment was not completed. */
  remarks: text,
})
export type SipInstalment = Read<typeof sipInstalment>

export const sipOrder = record({
  sip_id: text,
  exchange: text,
  scrip_token: token,
  symbol: text,
  series: typed,
  /** "INITIAL", "PENDING", "RUNNING", "STOPPED", "DEACTIVATED" or "COMPLETED" */
  status: text,
  transaction_type: oneOf('BUY', 'SELL'),
  display_transaction_type: text,
  investment_type: oneOf('QUANTITY', 'VALUE'),
  invested_qty_or_val: count,
  /** 0 for no limit. */
  cap_price: count,
  frequency_type: oneOf('DAILY', 'WEEKLY', 'FORTHNIGHTLY', 'MONTHLY'),
  /** "Daily", "Every Monday", "On 5": the second word is the day. */
  frequency_details: text,
  /** "2025-Jul-05", also with blanks or colons. */
  frequency_start_date: text,
  /** "" when none is due. */
  installment_date: text,
  no_of_installments: count,
  executed_installments: count,
  created_date: text,
  created_by: text,
  modified_by: text,
  /** Only with the details of one plan. */
  order_history: rows(sipInstalment),
})
export type EQSIPOrderRow = Read<typeof sipOrder>

/** One plan. A gateway may send it as a list of one, as it does a single order. */
export const sipDetails: Kind<EQSIPOrderRow> = (value) => sipOrder(Array.isArray(value) ? value[0] : value)
