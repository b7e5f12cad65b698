import * as ipo from '@/core/constants/public-issues'
import { clock, DAY } from '../clock'
import { findIssue, type Issue } from '../corporate/issues'
import { chance } from '../random'
import type { Ledger } from './ledger'
import { nextNumber } from './numbers'

export interface BidLine {
  price: number
  /** Shares. */
  quantity: number
  /** At whatever price the issue is closed. */
  cutOff: boolean
}

/** One application for the shares of a new issue. */
export interface Bid {
  no: string
  transactionNo: string
  issueCode: string
  category: string
  depositoryId: string
  beneficiary: string
  upi: string
  /** One to three; the best of them counts. */
  lines: BidLine[]
  placedAt: number
  changedAt: number
  modified: boolean
  cancelled: boolean
  /** Set by a test, and kept whatever happens. */
  fixed?: BidState
}

export function placeBid(
  ledger: Ledger,
  asked: Pick<Bid, 'issueCode' | 'category' | 'lines' | 'upi' | 'depositoryId' | 'beneficiary'>,
): Bid {
  const bid: Bid = {
    ...asked,
    no: nextNumber('bid'),
    transactionNo: nextNumber('trade'),
    placedAt: clock.now(),
    changedAt: clock.now(),
    modified: false,
    cancelled: false,
  }
  ledger.bids.push(bid)
  return bid
}

/** The client has this long to confirm the payment; here that always happens after a moment. */
const CONFIRMED_AFTER = 15_000
const ALLOTTED_AFTER = 3 * DAY

export interface BidState {
  status: string
  payment: string
  allotted: number
  reason?: string
}

/** What has become of an application: the issue goes its way whether somebody looks or not. */
export function stateOf(bid: Bid, issue: Issue): BidState {
  const now = clock.now()
  const state = (status: string, payment: string, allotted = 0) => ({ status, payment, allotted })
  if (bid.fixed) return bid.fixed
  if (bid.cancelled) return state(ipo.C_S_IPO_ORDERSTATUS_CANCEL, ipo.C_S_IPO_PAYMENT_CODE_REL)
  if (now > issue.closes + ALLOTTED_AFTER) {
    const lucky = chance(`allotment ${bid.no}`).next() < 0.5
    return lucky
      ? state(ipo.C_S_IPO_ORDERSTATUS_ALLOCATED, ipo.C_S_IPO_PAYMENT_CODE_S, issue.lot)
      : {
          ...state(ipo.C_S_IPO_ORDERSTATUS_REJECTED, ipo.C_S_IPO_PAYMENT_CODE_REL),
          reason: 'No shares were allotted',
        }
  }
  if (now < bid.changedAt + CONFIRMED_AFTER)
    return state(
      bid.modified ? ipo.C_S_IPO_ORDERSTATUS_MODIFIED : ipo.C_S_IPO_ORDERSTATUS_PENDING,
      ipo.C_S_IPO_PAYMENT_CODE_P,
    )
  // What was handed in early waits until the issue opens.
  const status = bid.modified
    ? ipo.C_S_IPO_ORDERSTATUS_MODIFIED
    : now < Math.max(issue.opens, bid.placedAt + DAY)
      ? ipo.C_S_IPO_ORDERSTATUS_PENDING
      : ipo.C_S_IPO_ORDERSTATUS_CONFIRMED
  return state(status, ipo.C_S_IPO_PAYMENT_CODE_S)
}

export const issueOf = ({ issueCode }: Bid): Issue => {
  const issue = findIssue(issueCode)
  if (!issue) throw new Error(`There is no issue ${issueCode}`)
  return issue
}
