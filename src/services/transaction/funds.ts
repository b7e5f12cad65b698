import { g } from '@/core/state'
import type { Numeric } from '@/market/numbers'
import { path, query, withDevice } from '../gateway'
import type {
  BuyingPower,
  FundsReportRequest,
  FundsTransaction,
  PaymentRequest,
  PeriodicityFundsRow,
  ProductFundsRow,
  StartedPayment,
  WithdrawalCancellation,
  WithdrawalRequest,
} from '../records'
import { get, post } from './calls'

export const getProductWiseBalanceInfo = () =>
  get<ProductFundsRow[]>(
    'getProductWiseBalanceInfo',
    `v1/producteWiseBalance/${query({ mktAllowed: g.User.loginAllowed })}`,
  )

export const getPeridiocityWiseBalanceInfo = () =>
  get<PeriodicityFundsRow[]>('getPeridiocityWiseBalanceInfo', 'v1/peridiocityWiseBalance')

export const getPeridiocityWiseBuyingPower = (periodicityId: Numeric) =>
  get<BuyingPower>(
    'getPeridiocityWiseBuyingPower',
    `v1/peridiocityWiseBalance${query({ periodicity: periodicityId, type: 'BP' })}`,
  )

export const getBalanceDetails = (first: Numeric, second: Numeric, third: Numeric) =>
  get('getBalanceDetails', path`v1/getBalanceDetails/${first}/${second}/${third}`)

export const getPurchasePower = () => get('getPurchasePower', 'v1/getPurchasePower')

/** Starts a payment. No money moves until the user has paid where the response says. */
export const addFunds = (payment: PaymentRequest) =>
  post<StartedPayment>('addFunds', 'v1/fundsAdd', withDevice(payment))

/** The products to which money of this one may move. */
export const mappedProduct = (productId: string) =>
  get<{ nToProductId: string }[]>('mappedProduct', path`v1/fundTransferMappedProduct/${productId}`)

export const transferFunds = (fromProductId: string, toProductId: string, amount: Numeric) =>
  post(
    'transferFunds',
    'v1/fundsTransfer',
    withDevice({
      moveFromProductID: fromProductId,
      moveToProductID: toProductId,
      transferAmount: amount,
    }),
  )

export const withdrawFunds = (withdrawal: WithdrawalRequest) =>
  post('withdrawFunds', 'v1/fundsWithdrawal', withDevice(withdrawal))

export const cancelWithdraw = (withdrawal: WithdrawalCancellation) =>
  post('cancelWithdraw', 'v1/fundsWithdrawalCancellation', withdrawal)

export const recentTransaction = (report: FundsReportRequest) =>
  post<FundsTransaction[]>('recentTransaction', 'v1/fundsReport', report)
