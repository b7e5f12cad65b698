import { amount, count, flag, oneOf, record, rows, text, texts, token, type Read } from '@/core/kinds'
import type { DeviceRecord } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'

export const productFunds = record({
  sProductId: text,
  sProductName: text,
  balanceAmount: amount,
  /** The largest is the default product's. */
  bDefaultProd: count,
  /** Ids of the rows of `PeriodicityFundsRow` that belong to the product. */
  periodicities: texts,
})
export type ProductFundsRow = Read<typeof productFunds>

export const limitLine = record({
  /** A fixed caption, by which the screens find the line. */
  sDescription: text,
  /** Shown in the caption's place when it isn't empty. */
  sDisplayLable: text,
  nTotal: amount,
  nTrading: amount,
})
export type LimitLine = Read<typeof limitLine>

export const periodicityFunds = record({ id: token, name: text, data: rows(limitLine) })
export type PeriodicityFundsRow = Read<typeof periodicityFunds>

const buyingPowerLine = record({
  /** 0 for a line that belongs to a heading. */
  nId: count,
  sName: text,
  nValue: amount,
  /** The heading's name; headings have none. */
  sReferenceHeader: text,
})
export type BuyingPowerLine = Read<typeof buyingPowerLine>
export const buyingPower = record({ data: rows(buyingPowerLine) })

/** A bank, or a gateway, through which money comes in. */
export const bank = record({
  sBankId: text,
  sMasterBankId: text,
  sBankName: text,
  sMappedBankId: text,
  sMappedBankName: text,
  /** "1": the account number must be chosen. */
  nBlockThirdParty: text,
  /** On a UPI gateway: the product that it serves. */
  sProductId: text,
  /** In the second list of a product's banks: "bank id|account number|customer id". */
  PGDefaultBank: text,
})
export type BankRow = Read<typeof bank>

export const bankAccount = record({
  sBankId: text,
  sAccountNo: text,
  sBankName: text,
  sIFSC: text,
  sAccountType: text,
  sCustomerId: text,
  sRef: text,
  /** 0: every product. */
  nProductCode: token,
  bDefault: flag,
  bWithdrawAllowed: flag,
})
export type BankAccount = Read<typeof bankAccount>

export type PaymentRequest = {
  /** With two decimals. */
  amount: string
  productId: string
  bankId: string
  accNo: string
  /** "NB" net banking, "UP" UPI, or the code of a gateway list. */
  mode: string
  /** The id of the chosen route, UPI gateway or gateway. */
  route: string
  /** "" outside UPI. */
  upiId: string
}

/** Where the user pays: on a page (`url`), in the checkout (`orderId`) or in a UPI app (`payeeUpiId`). */
export const startedPayment = record({
  TxnRefNo: token,
  url: text,
  orderId: text,
  checkoutKey: text,
  payeeUpiId: text,
  /** Fields separated by "|", for the checkout and the UPI app. */
  clientRecord: text,
})
export type StartedPayment = Read<typeof startedPayment>

export type WithdrawalRequest = {
  amount: Numeric
  productId: string
  bankId: string
  accNo: string
  productName: string
  appWithdrawKey: string
  /** Of the chosen account, "" when it has none. */
  sRef: string
  deviceinfo?: DeviceRecord
}

export type WithdrawalCancellation = { productId: string; amount: Numeric; TxnRefNo: Numeric }

export type FundsReportRequest = {
  /** "06-27-2025"; a range of the client's own: "27-Jun-2025". */
  FromDate: string
  ToDate: string
  Status: Numeric
  bankId: string
  /** Everything, added, withdrawn or transferred. */
  fund_type: '' | 'A' | 'W' | 'T'
  minAmt?: Numeric
  maxAmt?: Numeric
}

export const fundsTransaction = record({
  /** Added, transferred between products, withdrawn. */
  type: oneOf('A', 'AL', 'W'),
  DateTime: text,
  DispDateTime: text,
  nAmount: amount,
  nTxnRefNo: token,
  sProductId: text,
  sProductName: text,
  sFromProductName: text,
  sBankName: text,
  sBankRefNo: text,
  /** For money added "0" and "1", success and failure; for a withdrawal "PENDING", "ACCEPTED" or "CANCELLED". */
  Status: text,
  /** Of money added: 0 success, 1 failure, 3 pending. */
  nResponseCode: count,
})
export type FundsTransaction = Read<typeof fundsTransaction>
