import { amount, count, id, record, rows, text, token, type Read } from '@/core/kinds'
import type { Numeric } from '@/market/figures/numbers'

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

export const fundOrder = record({
  transaction_number: token,
  sip_registration_number: token,
  /** "P", "R", "SIP", "SWP", "STP", "Switch-In", "Switch-Out" and further purchases. */
  transaction_type: text,
  /** Spelled as the gateway does. */
  transation_mode: text,
  /** One of `C_S_MF_ORDER_STATUS_…`. */
  order_status: count,
  scheme_code: text,
  scheme_name: text,
  scheme_type: text,
  amc_code: text,
  exchange_code: id,
  /** 0: the order is counted in the other one of the two. */
  app_amount: count,
  app_units: count,
  nav: count,
  /** In UTC. */
  transaction_req_time: text,
  last_modified_date: text,
  /** Of a systematic order. */
  frequency: text,
  installment_amount: count,
  installment_unit: count,
  next_transaction_date: text,
  /** 1: all units are redeemed. */
  term_all_units: count,
  error_string: text,
  remarks: text,
  /** Where the order is paid, or "". */
  pg_exchange_url: text,
  client_account_number: text,
  /** "C": a current systematic order. */
  orderBookType: text,
})
export type MFOrderRow = Read<typeof fundOrder>

const fundInstalment = record({
  units: count,
  installment_amount: count,
  transaction_date: text,
  order_status_text: text,
})
export type FundInstalment = Read<typeof fundInstalment>

export const planDetail = record({
  /** The first is the registration. */
  SIPBaseOrders: rows(fundOrder),
  SIPChildOrders: rows(fundInstalment),
})

export const placedFundOrder = record({ gatewayOrderNo: token })
export const fundPaymentPage = record({ pg_url: text })

export type FundOrderCancellation = { GatewayOrderNumber: Numeric; RegistrationNo?: Numeric }

export const fundHolding = record({
  client_account_no: text,
  scheme_code: text,
  text_scheme_code: text,
  scheme_name: text,
  scheme_type: text,
  amc_code: text,
  option_code: text,
  transaction_mode: text,
  /** Held; `total_unit` when it is missing. */
  actual_units: count,
  total_unit: count,
  demat_blocked_units: count,
  physical_blocked_units: count,
  nav: amount,
  nav_date: text,
  investment_value: amount,
  market_value: amount,
  overall_gain_loss: amount,
  day_gain_loss: amount,
  percentage: amount,
  /** The running plan, if any: its kind, instalment, dates and mandate. */
  sip_flag: text,
  transaction_type: text,
  amount,
  frequency: text,
  next_transaction_date: text,
  start_date: text,
  end_date: text,
  mandate_id: token,
})
export type MFHoldingRow = Read<typeof fundHolding>

const totals = {
  market_value: amount,
  investment_value: amount,
  overall_gain_loss: amount,
  day_gain_loss: amount,
}

export const fundHoldings = record({
  SchemeWiseHolding: rows(fundHolding),
  /** The first has the totals. */
  SchemeWiseHoldingTotal: rows(record({ ...totals, gl_percentage: amount })),
})
export type SchemeHolding = Read<typeof fundHoldings>

export const fundSummary = record({ OverallSummary: record({ ...totals, percentage: amount }) })
export type MFPortfolioSummary = Read<typeof fundSummary>
