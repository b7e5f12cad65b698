import { count, flag, maybe, record, rows, text, typed, type Read } from '@/core/kinds'
import type { DeviceRecord } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'
import { fieldsOf } from './shapes'

const ipoBid = record({
  /** "BID 1" */
  bidNo: text,
  price: count,
  lot: count,
  /** Undefined when it is not told: a change must not turn such a bid into one at a price. */
  cutOff: maybe(flag),
  RejectionReason: text,
})
export type IPOBid = Read<typeof ipoBid>

/** An application of the client. */
export const ipoBidRow = record({
  ipoCode: text,
  /** The code that a change sends. */
  sIPOCode: text,
  ipoName: text,
  exchangeName: text,
  IssueType: text,
  IPOType: text,
  brokerReco: text,
  applicationNo: text,
  /** By which it is cancelled. */
  transactionNo: text,
  appCategoryCode: text,
  Series: typed,
  DPId: text,
  BeneficiaryId: text,
  paymentMode: text,
  UPIId: text,
  BankId: text,
  BankAccountNo: text,
  bidStatusName: text,
  /** One of `C_S_IPO_PAYMENT_CODE_…`. */
  paymentStatus: text,
  /** "27-06-2025 10:15" */
  date: text,
  /** Blocked, in paise. */
  amountToPay: count,
  allocatedQty: count,
  MaxQuantity: count,
  Highestbid: count,
  BidPlaced: count,
  RejectionReason: text,
  marketLotBIDQty: count,
  bids: rows(ipoBid),
  // An application holds up to three bids, and says of each the same as in `bids`.
  ...fieldsOf(count, 'price1', 'price2', 'price3'),
  ...fieldsOf(count, 'quantity1', 'quantity2', 'quantity3'),
  ...fieldsOf(maybe(flag), 'cutOffIndicator1', 'cutOffIndicator2', 'cutOffIndicator3'),
})
export type IPOBidRow = Read<typeof ipoBidRow>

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
