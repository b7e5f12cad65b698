import type { DeviceRecord } from '@/core/state'
import type { Numeric } from '@/market/numbers'

export type ProductFundsRow = {
  sProductId: string
  sProductName: string
  balanceAmount: Numeric
  /** The largest is the default product's. */
  bDefaultProd: Numeric
  /** Ids of the rows of `PeriodicityFundsRow` that belong to the product. */
  periodicities: Numeric[]
}

export type PeriodicityFundsRow = { id: Numeric; name: string; data: LimitLine[] }

export type LimitLine = {
  /** A fixed caption, by which the screens find the line. */
  sDescription: string
  /** Shown in the caption's place when it isn't empty. */
  sDisplayLable: string
  nTotal: Numeric
  nTrading: Numeric
}

/** A line without `sReferenceHeader` is a heading; the others belong to the heading of that name. */
export type BuyingPowerLine = { nId: number; sName: string; nValue: Numeric; sReferenceHeader?: string }
export type BuyingPower = { data: BuyingPowerLine[] }

/** A bank through which money comes in. */
export type BankRow = {
  sBankId?: string
  sMasterBankId?: string
  sBankName?: string
  sMappedBankId?: string
  sMappedBankName?: string
  /** "1": the account number must be chosen. */
  nBlockThirdParty?: string
  [field: string]: unknown
}

/** The banks, and the default: "bank id|account number|customer id". */
export type BankChoice = [BankRow[], { PGDefaultBank: string }[]]

export type UPIGatewayRow = BankRow & { sProductId: string }

export type BankAccount = {
  sBankId: string
  sAccountNo: string
  sBankName: string
  sIFSC: string
  sAccountType: string
  sRef: string
  /** 0: every product. */
  nProductCode: number
  bDefault: number | boolean
  bWithdrawAllowed: number | boolean
}

export type DefaultBank = { sBankId: string; sCustomerId: string; sAccountNo: string }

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
export type StartedPayment = {
  TxnRefNo: Numeric
  url?: string
  orderId?: string
  checkoutKey?: string
  payeeUpiId?: string
  /** Fields separated by "|", for the checkout and the UPI app. */
  clientRecord?: string
}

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

export type FundsTransaction = {
  /** Added, transferred between products, withdrawn. */
  type: 'A' | 'AL' | 'W'
  DateTime: string
  DispDateTime: string
  nAmount: Numeric
  nTxnRefNo: Numeric
  sProductId: string
  sProductName: string
  sFromProductName: string
  sBankName: string
  sBankRefNo: string
  /** 0 success, 1 failed, 3 pending. */
  nResponseCode: number
  /** For money added "0" and "1", success and failure. */
  Status: '0' | '1' | 'PENDING' | 'ACCEPTED' | 'CANCELLED'
}
