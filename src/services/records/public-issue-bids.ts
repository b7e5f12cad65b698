import type { DeviceRecord } from '@/core/state'
import type { Numeric } from '@/market/numbers'

/** An application holds up to three bids; what is missing of them is "". */
type Bid = 1 | 2 | 3

/** An application of the client. */
export type IPOBidRow = {
  ipoCode: string
  /** The code that a change sends. */
  sIPOCode: string
  ipoName: string
  exchangeName: string
  IssueType: string
  IPOType: string
  brokerReco?: string
  applicationNo: string
  /** By which it is cancelled. */
  transactionNo: string
  appCategoryCode: string
  Series: string
  DPId: string
  BeneficiaryId: string
  paymentMode: string
  UPIId: string
  BankId: string
  BankAccountNo: string
  bidStatusName: string
  /** One of `C_S_IPO_PAYMENT_CODE_…`. */
  paymentStatus: string
  /** "27-06-2025 10:15" */
  date: string
  /** Blocked, in paise. */
  amountToPay: number
  allocatedQty: Numeric
  MaxQuantity: Numeric
  Highestbid: Numeric
  BidPlaced: Numeric
  RejectionReason: string
  marketLotBIDQty: number
  bids: IPOBid[]
} & { [Field in `price${Bid}` | `quantity${Bid}`]: number | '' } & {
  [Field in `cutOffIndicator${Bid}`]: boolean | number | ''
}

export type IPOBid = {
  /** "BID 1" */
  bidNo: string
  price: number
  /** Lots. */
  lot: number
  cutOff: boolean | number
  RejectionReason: string
}

export type IPOBidRequest = {
  UserID: string
  GroupID: string
  UCCClientID: ''
  UCCGroupID: ''
  /** `C_S_IPO_NEW_ORDER` or `C_S_IPO_MODIFY_ORDER`. */
  BidMode: string
  IPOCode: string
  Series: string
  AppCategoryCode: string
  DPId: string
  BeneficiaryId: string
  PaymentMode: string
  UpiId: string
  BankId: string
  BankAccountNo: string
  TransactionNo: string
  /** The application that is changed, or "". */
  ReferenceNo: number | ''
  Bids: { ActivityType: string; Cutoff: boolean; Price: number; Qty: number; BidNo: Numeric }[]
  deviceinfo?: DeviceRecord
}
