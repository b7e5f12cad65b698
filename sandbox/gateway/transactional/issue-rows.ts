import * as ipo from '../../../src/core/constants/public-issues'
import { dayText, timeText } from '../../clock'
import { biddingHours, isFixed, type Issue } from '../../corporate/issues'
import { issueOf, stateOf, type Bid, type BidLine } from '../../exchange/bids'

/** Who may bid, and for how much. */
export interface Category {
  code: string
  name: string
  cutOff: boolean
  least: number
  most: number
  /** Rupees off each share. */
  discount: number
}

const categories: readonly Category[] = [
  {
    code: ipo.C_S_IPO_APP_CATEGORY_RETAIL,
    name: 'Retail Individual',
    cutOff: true,
    least: 0,
    most: 200_000,
    discount: 0,
  },
  {
    code: ipo.C_S_IPO_APP_CATEGORY_NIB,
    name: 'Non-Institutional (HNI)',
    cutOff: false,
    least: 200_000,
    most: 500_000,
    discount: 0,
  },
  {
    code: ipo.C_S_IPO_APP_CATEGORY_EMP,
    name: 'Employee',
    cutOff: true,
    least: 0,
    most: 500_000,
    discount: 5,
  },
]

const kindOf = (issue: Issue) => (isFixed(issue) ? ipo.C_S_IPO_APP_TYPE_FIXED : 'BOOK BUILDING')

export const issueRow = (issue: Issue, bidStatus: string) => ({
  IPOCode: issue.code,
  OfferName: issue.name,
  StartDate: dayText(issue.opens),
  EndDate: dayText(issue.closes),
  bidStatus,
  PreApplyAllow: issue.early,
  IssueType: kindOf(issue),
  IPOType: 'Main Board',
  exchange: issue.exchange,
  MinPrice: issue.low,
  MaxPrice: issue.high,
  nMarketLotBIDQty: issue.lot,
  nMinimumLotBIDQty: 1,
  MinOrderQty: issue.lot,
  MinAmount: issue.lot * issue.low,
  LotSize: issue.lot,
  IssueSize: `${issue.size} Cr.`,
  FaceValue: issue.faceValue,
  ipoPic: '',
  brokerReco: issue.reviews === 'Select' ? '' : issue.reviews,
})

export const issueDetails = (issue: Issue) => ({
  Series: 'EQ',
  CategoryWise: categories.map(({ code, name, cutOff, least, most, discount }) => ({
    AppCategoryCode: code,
    AppCategoryName: name,
    BidCutOffFlag: cutOff,
    MinAmount: least,
    MaxAmount: most,
    DiscountType: 0,
    DiscountValue: discount,
  })),
  TickSize: 1,
  BrokerReco: issue.reviews,
  RegisterName: issue.registrar,
  ExchangeListing: 'NSE, BSE',
  IssueSize: `${issue.size} Cr.`,
  IssueType: kindOf(issue),
  Ratings: '-',
  ProspectusLink: '',
  RTALink: '',
  DailyBiddingStartTime: biddingHours[0],
  DailyBiddingEndTime: biddingHours[1],
})

export const categoryOf = (code: string) => categories.find((one) => one.code === code.toUpperCase())

const worth = ({ lines, category }: Bid) =>
  Math.max(...lines.map(({ price, quantity }) => (price - (categoryOf(category)?.discount ?? 0)) * quantity))

const [first, second, third] = [0, 1, 2] as const
const slots = (name: string, lines: readonly BidLine[], value: (line: BidLine) => unknown) =>
  Object.fromEntries(
    [first, second, third].map((at) => {
      const line = lines[at]
      return [`${name}${at + 1}`, line ? value(line) : '']
    }),
  )

export function bidRow(bid: Bid) {
  const issue = issueOf(bid)
  const { status, payment, allotted } = stateOf(bid, issue)
  const { lines } = bid
  const reason = status === ipo.C_S_IPO_ORDERSTATUS_REJECTED ? 'No shares were allotted' : ''
  const [year, month, day] = dayText(bid.placedAt).split('-')
  return {
    ipoCode: issue.code,
    sIPOCode: issue.code,
    ipoName: issue.name,
    exchangeName: issue.exchange,
    applicationNo: bid.no,
    transactionNo: bid.transactionNo,
    appCategoryCode: bid.category,
    Series: 'EQ',
    DPId: bid.depositoryId,
    BeneficiaryId: bid.beneficiary,
    paymentMode: ipo.C_S_UPI,
    UPIId: bid.upi,
    BankId: '',
    BankAccountNo: '',
    bidStatusName: status,
    paymentStatus: payment,
    date: `${day}-${month}-${year} ${timeText(bid.placedAt)}`,
    amountToPay: Math.round(worth(bid) * 100),
    allocatedQty: allotted,
    MaxQuantity: Math.max(...lines.map(({ quantity }) => quantity)),
    Highestbid: Math.max(...lines.map(({ price }) => price)),
    BidPlaced: lines.length,
    RejectionReason: reason,
    ...slots('price', lines, ({ price }) => price),
    ...slots('quantity', lines, ({ quantity }) => quantity),
    ...slots('cutOffIndicator', lines, ({ cutOff }) => cutOff),
    marketLotBIDQty: issue.lot,
    IssueType: kindOf(issue),
    IPOType: 'Main Board',
    brokerReco: issue.reviews === 'Select' ? '' : issue.reviews,
    bids: lines.map(({ price, quantity, cutOff }, i) => ({
      bidNo: `BID ${i + 1}`,
      price,
      lot: quantity / issue.lot,
      cutOff,
      RejectionReason: reason,
    })),
  }
}
