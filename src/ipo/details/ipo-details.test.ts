// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { applicationOf } from '@/account/testing/applications'
import { BrowserService } from '@/core/browser'
import { toastservice } from '@/core/dialogs'
import { checkGuestMode } from '@/core/guest-gate'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { CDSServicesProvider, TransactionService } from '@/services'
import { ipoDetails } from '@/services/records/public-issues'
import type { Issue } from '../public/issues'
import { issueOf } from '../testing/issues'
import { convertDateFormat, getBlockedAmount } from './applications'
import { IpoDetails } from './ipo-details.component'

/**
 * Calls of vi.mock are moved above the imports, so a mock that a factory uses has to be created by
 * vi.hoisted to exist by then.
 */
const ask = vi.hoisted(() => vi.fn())
vi.mock('@/core/dialogs')
vi.mock('@/core/dialogs/question', () => ({ askToGoOn: ask }))
vi.mock('@/core/guest-gate')

const row = (fields = {}) => applicationOf({ applicationNo: '1', transactionNo: 'T1', ...fields })
const issue = issueOf()

const cancelBid = vi.spyOn(TransactionService, 'cancelBid')
const openBrowser = vi.spyOn(BrowserService, 'openBrowser').mockResolvedValue(undefined)
beforeEach(() => {
  vi.clearAllMocks()
  // The mocked gate would answer undefined and let guests through, so it follows the user of the
  // current test.
  vi.mocked(checkGuestMode).mockImplementation(() => g.User.isGuestUser)
  vi.spyOn(TransactionService, 'getIPODetails').mockResolvedValue({
    status: 'Success',
    data: ipoDetails({}),
  })
  vi.spyOn(CDSServicesProvider, 'getRegistrarIpoInfo').mockResolvedValue({
    ResponseObject: { type: 'SUCCESS', recordcount: 1, resultset: { reg_name: 'Registry' } },
  })
  // A new user and an empty link undo what rows of the first table assign, since both live in
  // shared state.
  g.User = new clsUser()
  g.User.ClientFacilityTemplate.Add('IPO', '1')
  g.dConfigMaster.Add('APP_SHOW_IPO', 'TRUE')
  g.dConfigMaster.Add('APP_IPO_LINK', '')
})
afterEach(() => void vi.useRealTimers())

const emit = vi.fn()
/**
 * Spreading gives each sheet its own order. Loading the facts writes ipoDetails onto that record,
 * and the shared issue must not carry them into the next test.
 */
function open(order: Partial<Issue> = {}) {
  const sheet = make(IpoDetails, { props: { order: { ...issue, ...order } }, emit })
  sheet.onCreate()
  return sheet
}

/**
 * Without an IPOCode the facts come from the registrar request, and the broker's page becomes
 * possible. The first table also compares this object by identity, so its rows must pass it
 * unspread.
 */
const corporate = { IPOCode: '', CO_CODE: '7' }
// The third column mixes two things: link goes into the configuration, and what remains is
// assigned to the user.
test.each<[string, Partial<Issue>, object, boolean]>([
  ['an open issue', {}, {}, true],
  ['an open issue on its last day', { bidStatus: 'CLOSING TODAY' }, {}, true],
  ['a closed issue', { isclosedIpo: true }, {}, false],
  ['an issue to come', { bidStatus: 'UPCOMING' }, {}, false],
  ['an issue to come, in small letters', { bidStatus: 'Upcoming' }, {}, false],
  ['an issue to come that takes applications', { bidStatus: 'Upcoming', PreApplyAllow: true }, {}, true],
  ['a corporate-data issue', corporate, {}, false],
  ['a corporate-data issue, to a guest', corporate, { isGuestUser: true }, true],
  ['a corporate-data issue with the broker’s page', corporate, { link: 'https://ipo.example' }, true],
])('whether %s offers a bid', async (_, order, { link = '', ...user }: { link?: string }, offered) => {
  Object.assign(g.User, user)
  g.dConfigMaster.Add('APP_IPO_LINK', link)
  const sheet = open(order)
  expect(sheet.showsBidButton).toBe(offered)
  await sheet.placeipoOrderEntry()
  // Corporate-data issues may show the button but open no form: a guest stops at the gate, and a
  // link leads to the broker's page instead.
  expect(Boolean(sheet.bidEntry)).toBe(offered && order !== corporate)
  expect(openBrowser.mock.calls.map(([, url]) => url)).toEqual(link ? [link] : [])
})

// Each gap or status turns off placing and changing, yet none of them marks the issue as closed,
// which is what mayCancel looks at.
test.each<[string, Partial<Issue>]>([
  ['whose price band is missing', { MinPrice: undefined }],
  ['whose status is missing', { bidStatus: '' }],
  ['that takes no more applications before it opens', { bidStatus: 'UPCOMING' }],
])('an application for an issue %s can be cancelled, but not changed', (_, order) => {
  const sheet = open(order)
  expect([sheet.placeModifyBid, sheet.mayCancel(row())]).toEqual([false, true])
})

// The columns are the status of the earlier application, the answer, the number of questions and
// whether the form opens. A cancelled application no longer stands, so nothing is asked and the
// answer false has no effect.
test.each([
  ['Pending', false, 1, false],
  ['Pending', true, 1, true],
  ['User Cancelled', false, 0, true],
])(
  'beside an application that is "%s", with the answer %j, a new one is asked about %i times and opens: %s',
  async (bidStatusName, answer, questions, opens) => {
    ask.mockResolvedValue(answer)
    const sheet = open({ OrderBookData: [row({ bidStatusName })] })
    await sheet.placeipoOrderEntry()
    expect([ask.mock.calls.length, Boolean(sheet.bidEntry)]).toEqual([questions, opens])
  },
)

test('a past application is changed and cancelled by its own number', async () => {
  const past = row({ applicationNo: '2', transactionNo: 'T2' })
  const sheet = open({ OrderBookData: [row(), past] })
  expect(sheet.tabs.map(({ text }) => text)).toEqual(['Recent Order', 'Past Orders', 'IPO Details'])
  await sheet.placeipoOrderEntry(past)
  expect(sheet.bidEntry?.application?.transactionNo).toBe('T2')

  // Installed before the cancellation, so that the closing delay it starts runs on the fake clock.
  vi.useFakeTimers()
  cancelBid.mockResolvedValue({ status: 'success', data: undefined, metadata: 2 })
  const { cancellation } = sheet
  cancellation.showCancelPopUp(past)
  // Both calls start in the same turn. The second finds isSending set and returns, which leaves
  // one request, for T2 and not for the latest application's T1.
  await Promise.all([cancellation.cancelBid(), cancellation.cancelBid()])
  expect(cancelBid.mock.calls).toEqual([['T2']])
  expect(cancellation.applicationNo).toBe('2')
  // An accepted cancellation closes the sheet by itself after shownMilliseconds, which is 5000.
  vi.advanceTimersByTime(5000)
  expect(sheet.isShown).toBe(false)
  // No view is mounted here, so the test itself says that the sheet has gone; the host's message
  // is expected once the timers have run.
  sheet.onDismissed()
  vi.runAllTimers()
  expect(emit.mock.calls).toEqual([['messageEvent', { isRefreshIPOOrdBook: true }]])
})

test('a cancellation without an answer has an unknown outcome, and the list is loaded again', async () => {
  // A rejected request does not tell whether the gateway acted on it, so it counts as unknown and
  // not as refused.
  cancelBid.mockRejectedValue({ status: 0 })
  const sheet = open({ OrderBookData: [row()] })
  sheet.cancellation.showCancelPopUp(row())
  await sheet.cancellation.cancelBid()
  expect(sheet.cancellation.outcome?.state).toBe('unknown')
  vi.useFakeTimers()
  // Only an accepted outcome starts the closing delay, so here the sheet is closed by hand. The
  // outcome is set all the same, and that makes the report ask for a refresh.
  sheet.closePopUp()
  sheet.onDismissed()
  vi.runAllTimers()
  expect(emit.mock.lastCall).toEqual(['messageEvent', { isRefreshIPOOrdBook: true }])
})

// The NIB row is turned down before anything is sent, so its message plays no part. Of several
// messages the first is shown, and an empty one gives way to the fixed text.
test.each([
  ['NIB', [], 'Bid cancellation is not allowed for HNI category'],
  ['RETAIL', ['Too late', 'Closed'], 'Too late'],
  ['RETAIL', '', 'Unable to cancel Bid, kindly contact administrator.'],
])('a refused cancellation says why (%s, %j)', async (appCategoryCode, message, text) => {
  cancelBid.mockResolvedValue({ status: 'error', message })
  const sheet = open({ OrderBookData: [row()] })
  sheet.cancellation.showCancelPopUp(row({ appCategoryCode }))
  await sheet.cancellation.cancelBid()
  expect(vi.mocked(toastservice.showWithButton).mock.lastCall?.[0]).toBe(text)
  // After a refusal the question is still open and no outcome is kept, so the client can try again
  // and the host is not told to refresh.
  expect([sheet.cancellation.application !== undefined, sheet.cancellation.outcome]).toEqual([
    true,
    undefined,
  ])
})

test('what an application blocks, and when it was made', () => {
  expect(['Confirmed', 'Rejected'].map((bidStatusName) => getBlockedAmount(row({ bidStatusName })))).toEqual([
    100, 0,
  ])
  // The day comes first in the received text: 05-01 is 5 January, not 1 May. An empty text stays
  // empty.
  expect(['05-01-2024 10:30:00', ''].map(convertDateFormat)).toEqual(["05 JAN '24, 10:30", ''])
})
