import type { SideText } from '@/core/constants'
import type { DeviceRecord } from '@/core/state'
import type { Numeric } from '@/market/numbers'
import type { ScripInfo } from './orders'

export type {
  EquitySipScripMaster as EQSIPScripList,
  EquitySipSettings as EQSIPSettings,
} from '@/core/records'

/** Spelled as the gateway does. */
export type SipFrequency = 'DAILY' | 'WEEKLY' | 'FORTHNIGHTLY' | 'MONTHLY'
export type SipUnit = 'QUANTITY' | 'VALUE'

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

export type EQSIPOrderRow = {
  sip_id: string
  exchange: string
  scrip_token: Numeric
  symbol: string
  series: string
  status: 'INITIAL' | 'PENDING' | 'RUNNING' | 'STOPPED' | 'DEACTIVATED' | 'COMPLETED'
  transaction_type: SideText
  display_transaction_type?: string
  investment_type: SipUnit
  invested_qty_or_val: number
  cap_price: number
  frequency_type: SipFrequency
  /** "Daily", "Every Monday", "On 5": the second word is the day. */
  frequency_details: string
  /** "2025-Jul-05", also with blanks or colons. */
  frequency_start_date: string
  /** Or "NA". */
  installment_date: string
  no_of_installments: number
  executed_installments: number
  installment_amount: number
  installment_unit: number
  created_date: string
  created_by: string
  modified_by: string
  order_history: SipInstalment[]
}

export type SipInstalment = {
  transaction_date: string
  order_quantity: number
  traded_quantity: number
  traded_price: Numeric
  amount: Numeric
  trade_status: string
  /** Why the instalment was not completed. */
  remarks: string
}
