import { clsConstants } from '@/core/constants'
import { g } from '@/core/state'
import type { Numeric } from '@/market/numbers'
import { path, query } from '../gateway'
import type {
  FundOrderCancellation,
  FundOrderFilter,
  MFOrderRow,
  MFPortfolioSummary,
  SchemeHolding,
  SystematicOrderDetail,
  SystematicOrderFilter,
} from '../records'
import { get, post } from './calls'

/** These orders have no address of their own. */
const once: string[] = [
  clsConstants.C_S_MF_TRANSACTION_NAME_LUMPSUM,
  clsConstants.C_S_MF_TRANSACTION_NAME_REDEEM,
]

/** `orderType` is one of `C_S_MF_TRANSACTION_NAME_…`. */
export const placeMFOrderEntry = (order: object, orderType: string) =>
  post<{ gatewayOrderNo: Numeric }>(
    'placeMFOrderEntry',
    path`${g.versionId}/mutualfund/order` + (once.includes(orderType) ? '' : path`/${orderType}`),
    order,
  )

/** The exchange's page on which an order is paid. */
export const getExchangePgUrl = (ref: { ClientRefNo: Numeric; GatewayOrderNumber: Numeric }) =>
  get<{ pg_url: string }>(
    'getExchangePgUrl',
    `v1/mutualfund/order/pgurl${query({ cliRefNo: ref.ClientRefNo, gateOrdNo: ref.GatewayOrderNumber })}`,
  )

export const cancelMFOrder = (order: FundOrderCancellation, transactionType: string) =>
  post('cancelMFOrder', path`v1/mutualfund/order/cancel/${transactionType}`, order)

/** The product code of fund orders. */
const fundProduct = 11

/** One-time orders. */
export const getMFCurrentdayAndHistoric = (filter: FundOrderFilter) => {
  const { OBType, exchangeCode, amcCode, transactionType, orderStatus, subOrderStatus } = filter
  const { pageNo, noOfRecordPerPage, fromDate, toDate } = filter
  return get<MFOrderRow[]>(
    'getMFCurrentdayAndHistoric',
    `v1/mutualfund/order${query({
      OBType,
      productCode: fundProduct,
      exchangeCode,
      amcCode,
      transactionType,
      orderStatus,
      subOrderStatus,
      pageNo,
      noOfRecordPerPage,
      ...(OBType === 'H' && { fromDate, toDate }),
    })}`,
  )
}

/** Registered systematic plans. */
export const getSystematicOrder = (filter: SystematicOrderFilter) => {
  const { productCode = fundProduct, exchangeCode, amcCode, transactionType, subTransactionType } = filter
  const { orderStatus, subOrderStatus, orderBookType, fromDate, toDate, pageNo, noOfRecordPerPage } = filter
  return get<MFOrderRow[]>(
    'getSystematicOrder',
    `v1/mutualfund/order/systematic${query({
      productCode,
      exchangeCode,
      amcCode,
      transactionType,
      subTransactionType,
      orderStatus,
      subOrderStatus,
      orderBookType,
      ...(orderBookType !== 'C' && { fromDate, toDate }),
      pageNo,
      noOfRecordPerPage,
    })}`,
  )
}

export const getSystematicOrderDetail = (filter: {
  SIPRegNo: Numeric
  pageNo: Numeric
  noOfRecordPerPage: Numeric
}) => {
  const { SIPRegNo, pageNo, noOfRecordPerPage } = filter
  return get<SystematicOrderDetail>(
    'getSystematicOrderDetail',
    `v1/mutualfund/order/systematicdetails${query({ SIPRegNo, pageNo, noOfRecordPerPage })}`,
  )
}

export const getSchemeHolding = (AMCCode: Numeric = '', SchemeType = '') =>
  get<SchemeHolding>(
    'getSchemeHolding',
    path`${g.versionId}/mutualfund/scheme/holding` + query({ AMCCode, SchemeType }),
  )

export const getPortfolioSummary = () =>
  get<MFPortfolioSummary>('getPortfolioSummary', 'v1/mutualfund/portfolio/summary')
