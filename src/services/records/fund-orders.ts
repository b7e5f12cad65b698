import type { Numeric } from '@/market/numbers'

export type FundOrderFilter = {
  /** "H" for history, which needs the dates. */
  OBType: string
  exchangeCode?: Numeric
  amcCode?: Numeric
  transactionType?: string
  orderStatus?: Numeric
  subOrderStatus?: Numeric
  pageNo: Numeric
  noOfRecordPerPage: Numeric
  fromDate?: string
  toDate?: string
}

export type SystematicOrderFilter = {
  productCode?: Numeric
  exchangeCode?: Numeric
  amcCode?: Numeric
  transactionType?: string
  subTransactionType?: string
  orderStatus?: Numeric
  subOrderStatus?: Numeric
  /** "C" for current ones; all others need the dates. */
  orderBookType: string
  fromDate?: string
  toDate?: string
  pageNo: Numeric
  noOfRecordPerPage: Numeric
}

export type MFOrderRow = {
  transaction_number: Numeric
  sip_registration_number: Numeric
  /** "P", "R", "SIP", "SWP", "STP", "Switch-In", "Switch-Out" and further purchases. */
  transaction_type: string
  /** Spelled as the gateway does. */
  transation_mode: string
  /** One of `C_V_MF_ORDER_STATUS_…`. */
  order_status: number
  scheme_code: string
  scheme_name: string
  scheme_type: string
  amc_code: string
  exchange_code: number
  app_amount: number
  app_units: number
  nav: number
  /** In UTC. */
  transaction_req_time: string
  last_modified_date: string
  /** Of a systematic order. */
  frequency?: string
  installment_amount?: number
  installment_unit?: number
  next_transaction_date?: string
  /** 1: all units are redeemed. */
  term_all_units?: number
  error_string: string
  remarks: string
  /** Where the order is paid, or "". */
  pg_exchange_url: string
  client_account_number: string
  /** "C": a current systematic order. */
  orderBookType?: string
}

export type SystematicOrderDetail = {
  /** The first is the registration. */
  SIPBaseOrders: MFOrderRow[]
  SIPChildOrders: FundInstalment[]
}

export type FundInstalment = {
  units: number
  installment_amount: number
  transaction_date: string
  order_status_text: string
}

export type FundOrderCancellation = { GatewayOrderNumber: Numeric; RegistrationNo?: Numeric }

export type MFHoldingRow = {
  client_account_no: string
  scheme_code: string
  text_scheme_code: string
  scheme_name: string
  scheme_type: string
  amc_code: string
  option_code: string
  transaction_mode: string
  actual_units?: number
  /** Held, when `actual_units` is missing. */
  total_unit: number
  demat_blocked_units: number
  physical_blocked_units: number
  nav: number
  nav_date: string
  investment_value: Numeric
  market_value: Numeric
  overall_gain_loss: Numeric
  day_gain_loss: Numeric
  percentage: Numeric
  /** The running plan, if any: its kind, instalment, dates and mandate. */
  sip_flag: string
  transaction_type?: string
  amount?: Numeric
  frequency?: string
  next_transaction_date?: string
  start_date?: string
  end_date?: string
  mandate_id?: Numeric
}

type FundTotals = Record<'market_value' | 'investment_value' | 'overall_gain_loss' | 'day_gain_loss', Numeric>

export type SchemeHolding = {
  SchemeWiseHolding: MFHoldingRow[]
  /** The first has the totals. */
  SchemeWiseHoldingTotal: (FundTotals & { gl_percentage: Numeric })[]
}

export type MFPortfolioSummary = {
  OverallSummary: FundTotals & { percentage: Numeric }
  AMCWiseSummary: Record<string, unknown>[]
  SchemeTypeSummary: Record<string, unknown>[]
}
