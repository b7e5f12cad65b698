import { clsConstants as c } from '@/core/constants'
import { knows, type Known } from '@/core/kinds'
import type { Numeric } from '@/market/figures/numbers'
import type { IPOBid, IPOCategory } from '@/services'
import { rupees } from '../public/issue-texts'
import type { Issue } from '../public/issues'

/** One bid of the form. Price and lots are texts as typed. */
export interface IPOBidEntry {
  /** Tells the bids of the form apart. */
  id: number
  Price: string
  Lot: string
  Cutoff: boolean
  /** As the gateway gave it; "" for a bid that was not placed yet. */
  BidNo: Numeric
}

export const mostBids = 3

const vital = ['IPOCode', 'MinPrice', 'MaxPrice', 'nMarketLotBIDQty'] as const

/** An issue that the gateway has described well enough to bid for. */
export type WholeIssue = Known<Issue, (typeof vital)[number]>
export const isWhole = (issue: Issue): issue is WholeIssue =>
  knows(issue, ...vital) && issue.nMarketLotBIDQty > 0

/** Prices have two decimals, so paise are whole numbers. */
const paise = (amount: Numeric) => Math.round(Number(amount) * 100) || 0

export const isFixedPrice = ({ IssueType }: Issue) =>
  IssueType.trim().toUpperCase() === c.C_S_IPO_APP_TYPE_FIXED

export const quantityOf = (issue: WholeIssue, { Lot }: IPOBidEntry) =>
  (Number(Lot) || 0) * issue.nMarketLotBIDQty

/** In paise, without the discount: what the limits of a category count. */
const amountOf = (issue: WholeIssue, bid: IPOBidEntry) => paise(bid.Price) * quantityOf(issue, bid)

/** NaN when the category or the kind of its discount is unknown. Most categories have no discount. */
function discounted(issue: WholeIssue, bid: IPOBidEntry, category?: IPOCategory) {
  if (!category?.AppCategoryCode) return NaN
  const amount = amountOf(issue, bid)
  const { DiscountValue: discount = 0, DiscountType } = category
  if (!(discount > 0)) return amount
  if (DiscountType === undefined) return NaN
  return DiscountType === 1
    ? Math.round(amount * (1 - discount / 100))
    : amount - paise(discount) * quantityOf(issue, bid)
}

/** In rupees, or NaN when it is unknown. Only one of the bids can be allotted, so the largest is blocked, not their sum. */
export const amountPayable = (issue: WholeIssue, bids: readonly IPOBidEntry[], category?: IPOCategory) =>
  Math.max(0, ...bids.map((bid) => discounted(issue, bid, category))) / 100

/** In rupees, without the discount: the least amount of an issue is the price of its lots, whoever bids. */
export const amountBeforeDiscount = (issue: WholeIssue, bids: readonly IPOBidEntry[]) =>
  Math.max(0, ...bids.map((bid) => amountOf(issue, bid))) / 100

export function priceErrorOf({ MinPrice, MaxPrice }: WholeIssue, { Price }: IPOBidEntry) {
  const price = paise(Price)
  if (price && price >= paise(MinPrice) && price <= paise(MaxPrice)) return ''
  return `Enter a price from ${rupees(MinPrice)} to ${rupees(MaxPrice)}`
}

/** The exchange checks a least number that the gateway has not told. */
export const leastLots = ({ nMinimumLotBIDQty }: Issue) => Math.trunc(nMinimumLotBIDQty ?? 1) || 1

export const lotErrorOf = (issue: Issue, { Lot }: IPOBidEntry) =>
  Number(Lot) >= leastLots(issue) ? '' : `Minimum ${leastLots(issue)} Lot`

const withLeast: string[] = [
  c.C_S_IPO_APP_CATEGORY_NIB,
  c.C_S_IPO_APP_CATEGORY_QIB,
  c.C_S_IPO_APP_CATEGORY_SHA,
]
const withMost: string[] = [
  ...withLeast,
  c.C_S_IPO_APP_CATEGORY_RETAIL,
  c.C_S_IPO_APP_CATEGORY_EMP,
  c.C_S_IPO_APP_CATEGORY_POL,
]

/** Why the exchange would not take a bid, or "". `place` counts from 1. */
function refusalOf(
  issue: WholeIssue,
  bid: IPOBidEntry,
  place: number,
  tick: number | undefined,
  category?: IPOCategory,
) {
  if (tick && paise(bid.Price) % paise(tick))
    return `Bid ${place} entered ${bid.Price} value is not in multiple of price tick which is ${tick}`
  if (!category) return ''
  // Unknown limits are left to the exchange, as those of 0 are none.
  const { MinAmount = 0, MaxAmount = 0 } = category
  const code = category.AppCategoryCode.toUpperCase()
  const amount = amountOf(issue, bid)
  if (withLeast.includes(code) && MinAmount > 0 && amount < paise(MinAmount))
    return `Bid ${place} Amount is less than Minimum Amount i.e. ${MinAmount}`
  if (!withMost.includes(code) || !(MaxAmount > 0) || amount <= paise(MaxAmount)) return ''
  const hint = code === c.C_S_IPO_APP_CATEGORY_RETAIL ? c.C_S_IPO_APP_EXCEED_AMOUNT_ERRORMSG : ''
  return `${category.AppCategoryCode} category bid ${place} amount exceeds maximum amount i.e. ${MaxAmount}.${hint}`
}

/** The first reason against the bids, or "". */
export const bidsRefusal = (
  issue: WholeIssue,
  bids: readonly IPOBidEntry[],
  tick: number | undefined,
  category?: IPOCategory,
) => bids.map((bid, at) => refusalOf(issue, bid, at + 1, tick, category)).find(Boolean) ?? ''

/** Whether a bid is lower than the one that was placed in its position. */
export const isLowered = (bids: readonly IPOBidEntry[], placed: readonly IPOBid[]) =>
  bids.some((bid, at) => {
    const before = placed[at]
    return (
      before &&
      knows(before, 'price', 'lot') &&
      (paise(bid.Price) < paise(before.price) || Number(bid.Lot) < before.lot)
    )
  })
