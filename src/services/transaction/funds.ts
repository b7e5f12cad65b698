import { asking } from '@/core/http'
import { record, rows, text } from '@/core/kinds'
import { g } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'
import { path, query, unread, withDevice } from '../gateway'
import type {
  FundsReportRequest,
  PaymentRequest,
  WithdrawalCancellation,
  WithdrawalRequest,
} from '../records'
import {
  buyingPower,
  fundsTransaction,
  periodicityFunds,
  productFunds,
  startedPayment,
} from '../records/funds'
import { get, post } from './calls'

// Balances change without a request of the app, so they never come from the reply cache.

export const getProductWiseBalanceInfo = () =>
  get(
    'getProductWiseBalanceInfo',
    asking(`v1/producteWiseBalance/${query({ mktAllowed: g.User.loginAllowed })}`),
    {
      data: rows(productFunds),
    },
  )

export const getPeridiocityWiseBalanceInfo = () =>
  get('getPeridiocityWiseBalanceInfo', asking('v1/peridiocityWiseBalance'), { data: rows(periodicityFunds) })

export const getPeridiocityWiseBuyingPower = (periodicityId: Numeric) =>
  get(
    'getPeridiocityWiseBuyingPower',
    asking(`v1/peridiocityWiseBalance${query({ periodicity: periodicityId, type: 'BP' })}`),
    { data: buyingPower },
  )

export const getBalanceDetails = (first: Numeric, second: Numeric, third: Numeric) =>
  get('getBalanceDetails', asking(path`v1/getBalanceDetails/${first}/${second}/${third}`), unread)

export const getPurchasePower = () => get('getPurchasePower', asking('v1/getPurchasePower'), unread)

/** Starts a payment. No money moves until the user has paid where the response says. */
export const addFunds = (payment: PaymentRequest) =>
  post('addFunds', 'v1/fundsAdd', withDevice(payment), { data: startedPayment })

/** The products to which money of this one may move. */
export const mappedProduct = (productId: string) =>
  get('mappedProduct', path`v1/fundTransferMappedProduct/${productId}`, {
    data: rows(record({ nToProductId: text })),
  })

export const transferFunds = (fromProductId: string, toProductId: string, amount: Numeric) =>
  post(
    'transferFunds',
    'v1/fundsTransfer',
    withDevice({
      moveFromProductID: fromProductId,
      moveToProductID: toProductId,
      transferAmount: amount,
    }),
    unread,
  )

export const withdrawFunds = (withdrawal: WithdrawalRequest) =>
  post('withdrawFunds', 'v1/fundsWithdrawal', withDevice(withdrawal), unread)

export const cancelWithdraw = (withdrawal: WithdrawalCancellation) =>
  post('cancelWithdraw', 'v1/fundsWithdrawalCancellation', withdrawal, unread)

export const recentTransaction = (report: FundsReportRequest) =>
  post('recentTransaction', 'v1/fundsReport', report, { data: rows(fundsTransaction) })
