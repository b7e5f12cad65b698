// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { canCancel, canModify } from '@/account/bids'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { openBidPayment } from '@/funds/public/pay-bid'
import { TransactionService } from '@/services'
import { userProfile } from '@/services/records/login'
import { ipoBidRow } from '@/services/records/public-issue-bids'
import { ipoDetails, ipoLists } from '@/services/records/public-issues'
import { withGaps } from '@/services/testing/gaps'
import { saysNoMore } from '@/services/testing/less'
import { PopupIpoOrderentry } from './bid/bid-entry.component'
import { isWhole } from './bid/bids'
import { getBlockedAmount } from './details/applications'
import { IssueFacts } from './details/issue-facts'
import { allottedText, issueDates, leastQuantity, priceBand, rupees } from './public/issue-texts'
import { fetchIPOList } from './public/issues'

// A gap may take a text, a figure or a button away. It never changes one, nor what would be sent.

vi.mock('@/core/dialogs')
// With the payment mocked, placeOrder ends in a recorded call, from which the test reads what
// would have been sent.
vi.mock('@/funds/public/pay-bid')
vi.mock('@/shell/public/user/user-profile')

/**
 * The quantities agree with each other: 2 lots of 18 make the least order of 36.
 */
const issue = {
  IPOCode: 'ACME',
  OfferName: 'Acme Ltd',
  StartDate: '2025-06-25',
  EndDate: '2025-06-30',
  bidStatus: 'ONGOING',
  IssueType: 'BOOK BUILDING',
  MinPrice: 785,
  MaxPrice: 827,
  nMarketLotBIDQty: 18,
  nMinimumLotBIDQty: 2,
  MinOrderQty: 36,
  MinAmount: 25_000,
}
const category = {
  AppCategoryCode: 'RETAIL',
  BidCutOffFlag: true,
  MinAmount: 0,
  MaxAmount: 200_000,
  DiscountType: 1,
  DiscountValue: 10,
}
const details = { Series: 'EQ', TickSize: 1, CategoryWise: [category] }
const bid = { bidNo: 'BID 1', price: 800, lot: 3, cutOff: false }
/**
 * The figures belong together: 3 lots of 18 are 54 units, at 800 that is 43,200, and amountToPay
 * holds it in hundredths as 4,320,000.
 */
const application = {
  ipoCode: 'ACME',
  sIPOCode: 'S-ACME',
  applicationNo: '42',
  transactionNo: 'T5',
  bidStatusName: 'Pending',
  appCategoryCode: 'RETAIL',
  Series: 'EQ',
  DPId: 'D9',
  BeneficiaryId: 'B9',
  paymentMode: 'UPI',
  UPIId: 'own@bank',
  amountToPay: 43_200_00,
  allocatedQty: 0,
  MaxQuantity: 54,
  Highestbid: 800,
  BidPlaced: 1,
  bids: [bid],
}

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

const account = { dpId: 'D1', clientBeneficiaryId: 'B1', defaultDP: true }

type Texts = Record<string, string | undefined>
interface Replies {
  issue: object
  details: object
  application?: object
  account: object
}

/** What the client reads of the issue, and what the form would send without any edit. */
async function textsOf(replies: Replies): Promise<Texts> {
  // The replies pass through the same record functions that the imports take from the services, so
  // a gap is introduced before conversion and its effect is followed up to the texts and the
  // order.
  const { dp_details } = userProfile({ dp_details: [replies.account] })
  g.User = Object.assign(new clsUser(), { userId: 'A1', profileDPDetails: dp_details })
  const rows = replies.application ? [ipoBidRow(replies.application)] : []
  const lists = ipoLists({ CurrentIPOList: [replies.issue] })
  vi.spyOn(TransactionService, 'getIPOList').mockResolvedValue({ status: 'success', data: lists })
  vi.spyOn(TransactionService, 'getIPOOrderBook').mockResolvedValue({
    status: 'Success',
    data: { data: rows },
  })
  vi.spyOn(TransactionService, 'getIPODetails').mockResolvedValue({
    status: 'Success',
    data: ipoDetails(replies.details),
  })
  const { currFutipoList, applicationsFailed } = await fetchIPOList()
  const [order] = currFutipoList
  const [own] = order!.OrderBookData ?? []
  // Whoever has applied must be told so, or warned that they may have.
  if (replies.application && !own && !applicationsFailed && isWhole(order!)) return { sent: 'a second bid' }

  const texts: Texts = {
    band: priceBand(order!),
    dates: issueDates(order!),
    least: `${leastQuantity(order!)} ${rupees(order!.MinAmount)}`,
    ...(own && {
      status: own.bidStatusName,
      allotted: allottedText(own),
      highest: rupees(own.Highestbid),
      placed: String(own.BidPlaced ?? '-'),
      blocked: rupees(getBlockedAmount(own)),
      cancels: canCancel(own) ? own.transactionNo : '',
    }),
  }
  // No form is opened for an issue that is not whole, nor for an application that is not found or
  // cannot be changed. The result then has no "sent", which counts as something taken away.
  if (!isWhole(order!) || (replies.application && !(own && canModify(own)))) return texts
  const form = make(PopupIpoOrderentry, { props: { order, facts: new IssueFacts(order), application: own } })
  form.onCreate()
  const { facts } = form.props
  // The form's figures rest on the details, so the test waits until they have loaded or failed
  // before it lets the form load.
  await vi.waitFor(() => expect(facts.details.state).not.toBe('loading'))
  await form.load()
  form.termsAndCondition = true
  // The mock is shared by all runs. Without clearing it, a form that sends nothing would seem to
  // have sent the order of the run before.
  vi.mocked(openBidPayment).mockClear()
  form.placeOrder()
  const sent = vi.mocked(openBidPayment).mock.lastCall?.[0]
  // Underscores replace the blanks inside values, so the order is one unbroken text: "BID 1" would
  // read "BID_1".
  return {
    ...texts,
    payable: rupees(form.totalPayableAmount),
    sent: sent && JSON.stringify(sent.ipoOEObj).replaceAll(' ', '_'),
  }
}

const whole = { issue, details, application, account }
// The first three rows have no application, so the form enters a new one; in the last two it
// changes the existing one.
test.each([
  ['the issue', 'issue', { ...whole, application: undefined }],
  ['its details', 'details', { ...whole, application: undefined }],
  ['the depository account', 'account', { ...whole, application: undefined }],
  ['the issue that was applied for', 'issue', whole],
  ['the application', 'application', whole],
] as const)('gaps in %s', async (_, place, replies) => {
  const right = await textsOf(replies)
  // The complete replies must lead to an order. Otherwise nothing would be there to compare, and
  // the gaps would pass without proving anything.
  expect(right.sent).toContain('ACME')
  const faults: string[] = []
  for (const [gap, odd] of withGaps(replies[place]!)) {
    // A category without it has no discount.
    if (gap.includes('DiscountValue')) continue
    // Only the replies of one place are replaced, the others stay complete. An empty or absent
    // text is accepted as taken away; one that is there must say no more than the text from the
    // complete replies, and a text that those lack is compared with "".
    for (const [name, text] of Object.entries(await textsOf({ ...replies, [place]: odd })))
      if (text && !saysNoMore(text, right[name] ?? ''))
        faults.push(`${gap}: ${name} is ${text}, not ${right[name]}`)
  }
  // Faults are collected and compared at the end, so that one run names every gap that changes
  // something.
  expect(faults).toEqual([])
})
