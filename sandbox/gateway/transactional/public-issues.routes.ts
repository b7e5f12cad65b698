/*
 * Serves the calls by which a phone lists issues of new shares, reads one of them, and places,
 * changes, looks up or cancels applications. A posted application runs through apply, which finds
 * the issue, turns the raw bids into lines and gathers their faults before it touches the ledger.
 * A new one goes on to placeBid, while a change or a cancellation alters the stored bid in place
 * and first asks canChange. An unknown issue or application number in a path throws a Refusal,
 * whereas faults in the bids come back as an answer with status error.
 */
import * as ipo from '@/core/constants/public-issues'
import { accountsOf, type Client } from '../../accounts/client'
import { clock, DAY, momentOf } from '../../clock'
import { findIssue, issues, type Issue } from '../../corporate/issues'
import { issueOf, placeBid, stateOf, type Bid, type BidLine } from '../../exchange/bids'
import { Refusal, type Call } from '../../http/router'
import { fieldsOf, listOf, numberOf, refusal, secured, success, textOf } from '../gateway'
import { withAddresses } from '../masters'
import { TRANSACTIONAL } from '../services'
import { bidRow, categoryOf, issueDetails, issueRow, numberOfBid, type Category } from './issue-rows'
import { trading, withDevice } from './requests'

const asked = (code: string): Issue => {
  const issue = findIssue(code)
  if (!issue) throw new Refusal(404, `There is no issue ${code}`)
  return issue
}

/**
 * A cut-off bid is reckoned at the top of the band, whatever price came with it, so the later
 * checks of its amount work with the highest sum it can cost.
 */
function linesOf(value: unknown, issue: Issue): BidLine[] {
  return listOf(value).map((one) => {
    const { Price, Qty, Cutoff } = fieldsOf(one)
    return {
      price: Cutoff === true ? issue.high : numberOf(Price),
      quantity: numberOf(Qty),
      cutOff: Cutoff === true,
    }
  })
}

/** Why the issue does not take these bids; one sentence for each fault. */
function faults(
  issue: Issue,
  category: Category | undefined,
  lines: readonly BidLine[],
  upi: string,
): string[] {
  // These checks return at once because the later ones build on them: the bid checks read the
  // limits of the category and could not run without one.
  const now = clock.now()
  if (now > issue.closes) return ['The issue is closed']
  if (now < issue.opens && !issue.early) return ['The issue is not open yet']
  if (!category) return ['The category is not offered in this issue']
  if (!/^[\w.-]+@\w+$/.test(upi)) return ['UPI ID is not valid']
  if (!lines.length || lines.length > 3) return ['An application has one to three bids']
  return lines.flatMap(({ price, quantity, cutOff }, i) => {
    const amount = price * quantity
    // Price and tick become whole hundredths first, since remainders of decimal fractions are
    // inexact. With a tick of 0.05, a price of 100.15 gives 10015 % 5 = 0 and passes, while 100.12
    // leaves 2. A category whose most is 0 has no upper limit.
    const found = [
      Math.round(price * 100) % Math.round(issue.tick * 100) !== 0 &&
        `the price is not a multiple of ${issue.tick}`,
      (price < issue.low || price > issue.high) && 'the price is outside of the band',
      (quantity <= 0 || quantity % issue.lot !== 0) && `the quantity is not a multiple of ${issue.lot}`,
      quantity < issue.lot * issue.leastLots && `the quantity is less than ${issue.leastLots} lots`,
      cutOff && !category.cutOff && 'this category cannot bid at the cut-off price',
      amount < category.least && `the amount is less than Rs. ${category.least}`,
      category.most > 0 && amount > category.most && `the amount is more than Rs. ${category.most}`,
    ]
    return found.filter((fault) => fault !== false).map((fault) => `Bid ${i + 1}: ${fault}`)
  })
}

/** What the changed lines say about those that were there before. */
function changeFaults({ category, lines: before }: Bid, lines: readonly BidLine[], value: unknown): string[] {
  // The empty text stands for a bid that is new in this change; the other entries are the numbers
  // of the bids already in the application.
  const known = ['', ...before.map((_, i) => numberOfBid(i))]
  // A line without a number must call itself new, and a line with one must call itself modified
  // and name a bid of this application.
  const isOdd = listOf(value).some((one) => {
    const { ActivityType, BidNo } = fieldsOf(one)
    const isNew = textOf(BidNo) === ''
    const wanted = isNew ? ipo.C_S_IPO_NEW_ORDER : ipo.C_S_IPO_MODIFY_ORDER
    return ActivityType !== wanted || !known.includes(textOf(BidNo))
  })
  if (isOdd) return ['A bid has a wrong number']
  const isLower = before.some(({ price, quantity }, i) => {
    const now = lines[i]
    return now && (now.price < price || now.quantity < quantity)
  })
  // The other categories may lower their bids, so isLower counts for this one alone.
  return category === ipo.C_S_IPO_APP_CATEGORY_NIB && isLower
    ? ['The user can only increase the bid quantity and price but cannot lower it']
    : []
}

/** While the issue is open. */
const canChange = (bid: Bid) =>
  clock.now() <= issueOf(bid).closes &&
  (
    [
      ipo.C_S_IPO_ORDERSTATUS_PENDING,
      ipo.C_S_IPO_ORDERSTATUS_MODIFIED,
      ipo.C_S_IPO_ORDERSTATUS_CONFIRMED,
    ] as string[]
  ).includes(stateOf(bid, issueOf(bid)).status)

function apply(client: Client, value: unknown) {
  const { ledger } = client
  const body = withDevice(value)
  const issue = asked(textOf(body.IPOCode))
  const category = categoryOf(issue, textOf(body.AppCategoryCode))
  const lines = linesOf(body.Bids, issue)
  const upi = textOf(body.UpiId)
  const found = faults(issue, category, lines, upi)
  const isChange = body.BidMode === ipo.C_S_IPO_MODIFY_ORDER
  // The old application is looked up for changes only, and its number is compared as a number
  // because the request may send it without quotes.
  const old = ledger.bids.find(({ no }) => isChange && Number(no) === numberOf(body.ReferenceNo))
  if (old) found.push(...changeFaults(old, lines, body.Bids))
  if (found.length) return { status: 'error', message: found }
  if (isChange) {
    if (!old || !canChange(old)) return refusal('This application cannot be changed any more')
    // The same object stays in the ledger, so the application keeps its number and its place while
    // the new lines replace all the old ones.
    Object.assign(old, { lines, modified: true, changedAt: clock.now() })
    return success({ ApplicationNo: old.no }, { metadata: old.no })
  }
  // Both the depository and the account number must match, but it may be any account of the
  // client, not just the first.
  const account = accountsOf(client).find(
    (one) => one.id === textOf(body.DPId) && one.account === textOf(body.BeneficiaryId),
  )
  if (!account) return refusal('This depository account is not yours')
  // A missing category has already been answered as a fault, so the empty fallback merely
  // satisfies the type.
  const bid = placeBid(ledger, {
    issueCode: issue.code,
    category: category?.code ?? '',
    lines,
    upi,
    depositoryId: account.id,
    beneficiary: account.account,
  })
  return success({ ApplicationNo: bid.no }, { metadata: bid.no })
}

/** Their pictures and pages lie where the phone found us. */
const addressed = <T>(value: T, { headers }: Call) =>
  JSON.parse(withAddresses(JSON.stringify(value), headers)) as T

export const routes = [
  secured('GET', `${TRANSACTIONAL}v1/ipo/list`, (call) => {
    const { open, coming, past } = issues()
    const rows = {
      CurrentIPOList: open.map((issue) => issueRow(issue, ipo.C_S_IPO_ORDERSTATUS_ONGOING)),
      FutureIPOList: coming.map((issue) => issueRow(issue, ipo.C_S_IPO_ORDERSTATUS_UPCOMMING)),
      PastIPOList: past.map((issue) => issueRow(issue, ipo.C_S_IPO_ORDERSTATUS_CLOSED)),
    }
    return success(addressed(rows, call))
  }),
  secured('GET', `${TRANSACTIONAL}v1/ipo/details/:code`, (call) => ({
    status: 'Success',
    data: addressed(issueDetails(asked(call.params.code ?? '')), call),
  })),
  trading('GET', 'v1/ipo/orders', ({ query }, { ledger }) => {
    const from = query.startdate ? momentOf(query.startdate) : 0
    // A day is added because the end date counts in full: the filter takes what was placed before
    // the following midnight.
    const to = query.endDate ? momentOf(query.endDate) + DAY : Infinity
    const rows = ledger.bids
      .filter(({ placedAt }) => placedAt >= from && placedAt < to)
      .filter(
        ({ no, issueCode }) =>
          (!query.applicationNo || no === query.applicationNo) &&
          (!query.ipoCode || issueCode === query.ipoCode),
      )
      .map(bidRow)
    // The reversal works on the fresh array that map made, so the order of the ledger itself stays
    // as it was.
    return { status: 'Success', data: { data: rows.reverse() } }
  }),
  trading('POST', 'v1/ipo/orders', ({ body }, client) => apply(client, body)),
  trading('DELETE', 'v1/ipo/orders/:no', ({ params }, { ledger }) => {
    // Cancelling goes by the transaction number, unlike changing, which goes by the application
    // number.
    const bid = ledger.bids.find(({ transactionNo }) => transactionNo === params.no)
    if (!bid) throw new Refusal(404, 'There is no such application')
    if (bid.category === ipo.C_S_IPO_APP_CATEGORY_NIB)
      return refusal('Bid cancellation is not allowed for HNI category')
    if (!canChange(bid)) return refusal('This application cannot be cancelled any more')
    // The bid is marked and not removed, so the list of orders can still show it.
    bid.cancelled = true
    return success({ ApplicationNo: bid.no }, { metadata: bid.no })
  }),
]
