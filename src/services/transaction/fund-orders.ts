import { clsConstants } from '@/core/constants'
import { asking } from '@/core/http'
import { rows } from '@/core/kinds'
import { g } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'
import { path, query, unread } from '../gateway'
import type { FundOrderCancellation, FundOrderFilter, SystematicOrderFilter } from '../records'
import {
  fundHoldings,
  fundOrder,
  fundPaymentPage,
  fundSummary,
  placedFundOrder,
  planDetail,
} from '../records/mutual-funds/fund-orders'
import { get, post } from './calls'

/** These orders have no address of their own. */
const once: string[] = [
  clsConstants.C_S_MF_TRANSACTION_NAME_LUMPSUM,
  clsConstants.C_S_MF_TRANSACTION_NAME_REDEEM,
]

/** `orderType` is one of `C_S_MF_TRANSACTION_NAME_…`. */
export const placeMFOrderEntry = (order: object, orderType: string) =>
  post(
    'placeMFOrderEntry',
    path`${g.versionId}/mutualfund/order` + (once.includes(orderType) ? '' : path`/${orderType}`),
    order,
    { data: placedFundOrder },
  )

/** The exchange's page on which an order is paid. */
export const getExchangePgUrl = (ref: { ClientRefNo: Numeric; GatewayOrderNumber: Numeric }) =>
  get(
    'getExchangePgUrl',
    `v1/mutualfund/order/pgurl${query({ cliRefNo: ref.ClientRefNo, gateOrdNo: ref.GatewayOrderNumber })}`,
    { data: fundPaymentPage },
  )

export const cancelMFOrder = (order: FundOrderCancellation, transactionType: string) =>
  post('cancelMFOrder', path`v1/mutualfund/order/cancel/${transactionType}`, order, unread)

/** The product code of fund orders. */
const fundProduct = 11

// What the client has is never read from the cache: an exchange's page changes it as well as this phone does.

/** One-time orders. */
export const getMFCurrentdayAndHistoric = (filter: FundOrderFilter) => {
  const { OBType, exchangeCode, amcCode, transactionType, orderStatus, subOrderStatus } = filter
  const { pageNo, noOfRecordPerPage, fromDate, toDate } = filter
  return get(
    'getMFCurrentdayAndHistoric',
    asking(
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
    ),
    { data: rows(fundOrder) },
  )
}

/** Registered systematic plans. */
export const getSystematicOrder = (filter: SystematicOrderFilter) => {
  const { productCode = fundProduct, exchangeCode, amcCode, transactionType, subTransactionType } = filter
  const { orderStatus, subOrderStatus, orderBookType, fromDate, toDate, pageNo, noOfRecordPerPage } = filter
  return get(
    'getSystematicOrder',
    asking(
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
    ),
    { data: rows(fundOrder) },
  )
}

export const getSystematicOrderDetail = (filter: {
  SIPRegNo: Numeric
  pageNo: Numeric
  noOfRecordPerPage: Numeric
}) => {
  const { SIPRegNo, pageNo, noOfRecordPerPage } = filter
  return get(
    'getSystematicOrderDetail',
    asking(`v1/mutualfund/order/systematicdetails${query({ SIPRegNo, pageNo, noOfRecordPerPage })}`),
    { data: planDetail },
  )
}

export const getSchemeHolding = (AMCCode: Numeric = '', SchemeType = '') =>
  get(
    'getSchemeHolding',
    asking(path`${g.versionId}/mutualfund/scheme/holding` + query({ AMCCode, SchemeType })),
    { data: fundHoldings },
  )

export const getPortfolioSummary = () =>
  get('getPortfolioSummary', asking('v1/mutualfund/portfolio/summary'), { data: fundSummary })
