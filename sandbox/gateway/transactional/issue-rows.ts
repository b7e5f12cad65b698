/*
 * Shapes public issues and the bids on them into rows and details for the app. The categories that
 * an issue admits come from two fixed tables, and the same lookup serves both the published
 * details and the discount used to price a bid. bidRow joins a bid with its issue and its state,
 * prices it through worth and spreads its lines over numbered fields.
 */
import * as ipo from '@/core/constants/public-issues'
import { dayText, timeText } from '../../clock'
import { biddingHours, isFixed, type Issue } from '../../corporate/issues'
import { issueOf, stateOf, type Bid, type BidLine } from '../../exchange/bids'

/** Who may bid, and for how much. */
export interface Category {
  code: string
  name: string
  cutOff: boolean
  least: number
  /** 0 for no limit. */
  most: number
  /** Off each share, in per cent or in rupees. */
  discount: number
}

const category = (
  code: string,
  name: string,
  cutOff: boolean,
  least: number,
  most: number,
  discount = 0,
): Category => ({ code, name, cutOff, least, most, discount })

const everywhere = [
  category(ipo.C_S_IPO_APP_CATEGORY_RETAIL, 'Retail Individual', true, 0, 200_000),
  category(ipo.C_S_IPO_APP_CATEGORY_NIB, 'Non-Institutional (HNI)', false, 200_000, 500_000),
  category(ipo.C_S_IPO_APP_CATEGORY_EMP, 'Employee', true, 0, 500_000, 5),
]
const reserved = [
  category(ipo.C_S_IPO_APP_CATEGORY_QIB, 'Qualified Institutional', false, 1_000_000, 0),
  category(ipo.C_S_IPO_APP_CATEGORY_SHA, 'Shareholder', true, 0, 200_000),
  category(ipo.C_S_IPO_APP_CATEGORY_POL, 'Policyholder', true, 0, 200_000, 2),
]

/**
 * The reserved groups join only for issues that have them, so elsewhere categoryOf finds neither
 * these categories nor their discounts.
 */
const categoriesOf = ({ hasReserved }: Issue) => (hasReserved ? [...everywhere, ...reserved] : everywhere)

const kindOf = (issue: Issue) => (isFixed(issue) ? ipo.C_S_IPO_APP_TYPE_FIXED : 'BOOK BUILDING')

/**
 * MinAmount is the smallest bid at the lower end of the price band: a lot of 30, at least 2 lots
 * and a low of 100 give 6000.
 */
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
  nMinimumLotBIDQty: issue.leastLots,
  MinOrderQty: issue.lot * issue.leastLots,
  MinAmount: issue.lot * issue.leastLots * issue.low,
  LotSize: issue.lot,
  IssueSize: `${issue.size} Cr.`,
  FaceValue: issue.faceValue,
  ipoPic: issue.hasLogo ? `{http}/pages/issues/${issue.code}/logo` : '',
  brokerReco: issue.reviews === 'Select' ? '' : issue.reviews,
})

export const issueDetails = (issue: Issue) => ({
  Series: 'EQ',
  CategoryWise: categoriesOf(issue).map(({ code, name, cutOff, least, most, discount }) => ({
    AppCategoryCode: code,
    AppCategoryName: name,
    BidCutOffFlag: cutOff,
    MinAmount: least,
    MaxAmount: most,
    DiscountType: issue.discountsInPercent ? 1 : 0,
    DiscountValue: discount,
  })),
  TickSize: issue.tick,
  BrokerReco: issue.reviews,
  RegisterName: issue.registrar,
  ExchangeListing: 'NSE, BSE',
  IssueSize: `${issue.size} Cr.`,
  IssueType: kindOf(issue),
  Ratings: '-',
  ProspectusLink: `{http}/pages/issues/${issue.code}/prospectus`,
  RTALink: `{http}/pages/issues/${issue.code}/registrar`,
  DailyBiddingStartTime: biddingHours[0],
  DailyBiddingEndTime: biddingHours[1],
})

/**
 * Only the asked code is put in upper case, so the codes in the tables have to be upper case
 * already. The result is undefined for a category that the issue does not admit.
 */
export const categoryOf = (issue: Issue, code: string): Category | undefined =>
  categoriesOf(issue).find((one) => one.code === code.toUpperCase())

/**
 * The dearest line counts, not the sum of the lines. With 5 per cent off, 30 shares at 100 are
 * worth 95 * 30 = 2850 and 60 at 90 are worth 85.5 * 60 = 5130, so the result is 5130. A bid needs
 * at least one line here, as Math.max of nothing is -Infinity.
 */
const worth = ({ lines, category: code }: Bid, issue: Issue) => {
  const discount = categoryOf(issue, code)?.discount ?? 0
  const off = (price: number) => (issue.discountsInPercent ? (price * discount) / 100 : discount)
  return Math.max(...lines.map(({ price, quantity }) => (price - off(price)) * quantity))
}

const [first, second, third] = [0, 1, 2] as const
/**
 * Gives three numbered fields whatever the number of lines: two lines under 'price' fill price1
 * and price2 and leave price3 as an empty string. A fourth line would appear only in bids.
 */
const slots = (name: string, lines: readonly BidLine[], value: (line: BidLine) => unknown) =>
  Object.fromEntries(
    [first, second, third].map((at) => {
      const line = lines[at]
      return [`${name}${at + 1}`, line ? value(line) : '']
    }),
  )

export const numberOfBid = (at: number): string => `BID ${at + 1}`

/**
 * The amount to pay is sent times 100 and rounded, so a worth of 5130 goes out as 513000. The
 * rejection reason belongs to the whole bid and is repeated on each of its lines.
 */
export function bidRow(bid: Bid) {
  const issue = issueOf(bid)
  const { status, payment, allotted, reason = '' } = stateOf(bid, issue)
  const { lines } = bid
  // dayText puts the year first, while the date of this row starts with the day.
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
    amountToPay: Math.round(worth(bid, issue) * 100),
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
      bidNo: numberOfBid(i),
      price,
      lot: quantity / issue.lot,
      cutOff,
      RejectionReason: reason,
    })),
  }
}
