/*
 * Drives the details page of an index through its lifecycle, with HTTP requests failing and the
 * constituents coming from a spy. open() hands over the index, builds the page and waits for the
 * first tab to settle, so a test starts from a loaded or failed tab. beforeEach restores the user
 * and a reply of two listed shares and one unlisted; tests that need another reply set it before
 * they call open().
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { SqliteService } from '@/core/database'
import { future } from '@/core/database/testing/sample-rows'
import { AlertService, toastservice } from '@/core/dialogs'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { clsParser } from '@/feed/parser'
import { orderTicket } from '@/orderentry/orderentry.routes'
import { http } from '@/platform/http'
import { CDSServicesProvider, nonTransactionService } from '@/services'
import { indexConstituent } from '@/services/records/companies/market-statistics'
import { scripStore } from '@/services/scrips'
import { indexDetailsScreen } from '../indices.routes'
import type { IndexTab } from './indexviewdetails.page'
import { IndexviewdetailsPage } from './indexviewdetails.page'

// Only the two navigation functions are stubs; the rest of the module stays real. Vitest lifts
// this call above the imports, so the page gets the stubs as well.
vi.mock('@/ui/stack', async (real) => ({ ...(await real<object>()), go: vi.fn(), replace: vi.fn() }))
vi.spyOn(console, 'error').mockImplementation(() => {})
const said = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})
vi.spyOn(http, 'request').mockRejectedValue(new Error('offline'))
vi.spyOn(CommonMethods, 'isLoginAllowed').mockReturnValue(true)
const openTicket = vi.spyOn(orderTicket, 'go').mockImplementation(() => {})
const getScrips = vi.spyOn(SqliteService, 'getScrips')

const listing = (MarketSegmentId: number, MAVOCode: string) => ({ MarketSegmentId, MAVOCode })
/**
 * The BSE token is the NSE one with a 5 in front, so an id shows which listing was used:
 * share('TCS', '2') becomes 1_2 on NSE and 3_52 on BSE, where listing segment 8 is mapped to 3.
 */
const share = (Symbol: string, token: string) =>
  indexConstituent({ Symbol, ScripData_NSE: listing(1, token), ScripData_BSE: listing(8, `5${token}`) })
/**
 * Neither '-' nor null counts as a listing, so this row has to be missing from every list of
 * symbols below.
 */
const unlisted = indexConstituent({ Symbol: 'GONE', ScripData_NSE: '-', ScripData_BSE: null })
const getConstituents = vi.spyOn(CDSServicesProvider, 'getIndexConstituents')

/**
 * The order matters: the page takes the index while it is constructed, so put() comes before
 * make(), and onCreate() chooses the tab that onWillEnter() then loads.
 */
async function open(nMarketSegmentId: number, sIndexDesc: string, optionfuture?: 'OptionChain' | 'Futures') {
  indexDetailsScreen.put(JSON.stringify({ nToken: 26000, nMarketSegmentId, sIndexDesc }))
  const page = make(IndexviewdetailsPage, { params: { optionfuture } })
  page.onCreate()
  page.lifespan.enter()
  await page.onWillEnter()
  return page
}
/**
 * Name and id in one text, such as 'TCS 1_2', let a single comparison cover order, name, segment
 * and token.
 */
const symbols = (page: IndexviewdetailsPage) =>
  page.constituents.rows.data?.map((row) => `${row.Symbol} ${row.id}`)

beforeEach(() => {
  // This forgets the calls but keeps the implementations, so the stubs above stay in force. The
  // constituents are set again below because some tests replace them.
  vi.clearAllMocks()
  g.User = Object.assign(new clsUser(), { userId: 'A', viewAllowed: -1 })
  getConstituents.mockResolvedValue({
    ResponseObject: {
      type: 'success',
      recordcount: 3,
      resultset: [share('TCS', '2'), share('ABB', '1'), unlisted],
    },
  })
})

test('a share without a name of its own has that of its scrip', async () => {
  const resultset = [indexConstituent({ ScripData_NSE: { ...listing(1, '7'), Symbol: 'ITC' } })]
  getConstituents.mockResolvedValue({ ResponseObject: { type: 'success', recordcount: 1, resultset } })
  expect(symbols(await open(c.C_V_NSE_CASH, 'NIFTY 50'))).toEqual(['ITC 1_7'])
})

test.each([
  [c.C_V_NSE_CASH, 'NIFTY 50', '/NSE/nifty%2050/100', ['TCS 1_2', 'ABB 1_1']],
  [c.C_V_BSE_CASH, 'BSE OIL & GAS', '/BSE/bse%20oil%20%26%20gas/100', ['TCS 3_52', 'ABB 3_51']],
])('an index of segment %i has the shares of its own exchange', async (segment, name, address, shares) => {
  const page = await open(segment, name)
  // The name goes into the address in lower case and encoded: the '&' of 'BSE OIL & GAS' has to
  // arrive as %26.
  expect(getConstituents).toHaveBeenCalledWith(address)
  expect(symbols(page)).toEqual(shares)
  page.constituents.sort.setIndexFilter('sortalpha', 'asc')
  page.constituents.sort.applySortFilter()
  // The reply has TCS before ABB, so ascending by name is exactly the reverse. toReversed() makes
  // a copy and leaves the table's own array alone.
  expect(symbols(page)).toEqual(shares.toReversed())
})

test('a sort by percentage waits for the quotes of all shares, not only of those in view', async () => {
  const page = await open(c.C_V_NSE_CASH, 'NIFTY 50')
  page.constituents.follow(['1_2'])
  const asked: unknown[] = []
  // The listener has to be in place before the sort is applied, because the request goes out
  // during that very call: the next expectation does not wait.
  g.pubsub.subscribe('MTLREQ', ({ ScripList }) => asked.push(...ScripList.map(({ token }) => token)))
  page.constituents.sort.setIndexFilter('percentagesort', 'desc')
  page.constituents.sort.applySortFilter()
  // TCS is in view and has live prices already, so only ABB, token 1, is asked for.
  expect(asked).toEqual(['1'])
  g.pubsub.publish(
    'MTLRES',
    clsParser.processMultiTouchLineResponse('66=x|64=202|1=1|2=1|12=11000|28=10000')!,
  )
  // The new order appears only after the awaited quotes have been taken in. ABB now has a
  // percentage and TCS still has no quote, so descending order puts ABB first.
  await vi.waitFor(() => expect(symbols(page)).toEqual(['ABB 1_1', 'TCS 1_2']))
  expect(asked).toEqual(['1', '1'])
})

test('the search among the shares shows no price of 0.00 for one that has none yet', async () => {
  const page = await open(c.C_V_NSE_CASH, 'NIFTY 50')
  // No quote has been published, so hasQuote is false and asFound() replaces the figures with a
  // dash and empty text.
  expect(page.constituents.rows.data![0]!.asFound()).toMatchObject({ LTP: '–', PercNetChange: '' })
})

test('constituents that could not be loaded are a failure, not an empty list', async () => {
  // Only the first call fails; the load() further down gets the reply from beforeEach.
  getConstituents.mockRejectedValueOnce('Unable to fetch data.')
  const page = await open(c.C_V_NSE_CASH, 'NIFTY 50')
  expect(page.constituents.rows.state).toBe('failed')
  // Tabs are held back while the state is 'loading', so a failure must leave them all open.
  expect(page.tabs.some(({ disabled }) => disabled)).toBe(false)
  await page.constituents.load()
  expect(page.constituents.rows.state).toBe('ready')
})

test('futures come without spreads, and are ordered by the segment that the master gives', async () => {
  const commodity = { ...future(1), nMarketSegmentId: c.C_V_MAPPED_MCX_DERIVATIVES, nSpread: 0 }
  // The second row differs only in its token and in being a spread, so one row must remain.
  getScrips.mockResolvedValue([commodity, { ...commodity, nToken: 9, nSpread: 1 }])
  const page = await open(c.C_V_MCX_DERIVATIVES, 'METALS', 'Futures')
  expect(page.futures.futData.data).toHaveLength(1)
  page.showPopUpOrderEntryFutOpt(page.futures.futData.data![0]!)
  // The row carries the mapped segment id, but the ticket must carry the unmapped one.
  expect(openTicket.mock.calls[0]![0].scripDetl!.scripDet.MktSegId).toBe(c.C_V_MCX_DERIVATIVES)
  await page.tabSelection('Constituents')
  await page.tabSelection('Futures')
  // On the way back the list is ready, filled and still running, so it is not read again. The
  // constituents were first loaded when their tab was chosen, hence one call for them too.
  expect(getScrips).toHaveBeenCalledOnce()
  expect(getConstituents).toHaveBeenCalledOnce()
})

test('futures of another exchange, where the token is that of another index, are left out', async () => {
  const foreign = future(1, { nMarketSegmentId: c.C_V_MAPPED_BSE_DERIVATIVES })
  getScrips.mockResolvedValueOnce([foreign, future(2)])
  const page = await open(c.C_V_NSE_CASH, 'NIFTY 50', 'Futures')
  // toMatchObject also compares the length of arrays, so the foreign row must be gone, not merely
  // come later.
  expect(page.futures.futData.data).toMatchObject([{ nMarketSegmentId: c.C_V_MAPPED_NSE_DERIVATIVES }])
})

test('futures that can not be loaded leave the other tabs free, and are asked for again', async () => {
  getScrips.mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce([future(1)])
  const page = await open(c.C_V_NSE_CASH, 'NIFTY 50', 'Futures')
  expect([page.futures.futData.state, page.tabs[0]!.disabled]).toEqual(['failed', false])
  // A failed list is not ready, so show() reads again and gets the second answer.
  await page.futures.show()
  expect(page.futures.futData.data).toHaveLength(1)
})

test('a guest who wants the option chain stays on his tab', async () => {
  g.User.isGuestUser = true
  const alert = vi.spyOn(AlertService, 'showAlertForGuestUser').mockResolvedValue(undefined as never)
  vi.spyOn(nonTransactionService, 'getChartData').mockResolvedValue([])
  const page = await open(c.C_V_NSE_CASH, 'NIFTY 50', 'OptionChain')
  expect(page.indicedetails).toBe('Constituents')
  const seen: IndexTab[] = []
  for (const by of [1, 1, 1, -1] as const) {
    await page.onIndexViewSwipe(by)
    seen.push(page.indicedetails)
  }
  // From Constituents two steps forward reach Futures, the third is refused at the option chain,
  // and the step back leads to Overview. The refusal on opening and the one in the swipe make two
  // alerts.
  expect(seen).toEqual(['Overview', 'Futures', 'Futures', 'Overview'])
  expect(alert).toHaveBeenCalledTimes(2)
})

test('a share that is gone is said to be so, and the next order is possible', async () => {
  vi.spyOn(scripStore, 'getScrips').mockResolvedValue([])
  const page = await open(c.C_V_NSE_CASH, 'NIFTY 50')
  await page.showPopUpOrderEntry(page.constituents.rows.data![0]!)
  expect(said).toHaveBeenCalledWith('Unable to get scrip details.')
  // The finally block has released the page although no ticket was opened.
  expect([page.disabledAll, openTicket.mock.calls.length]).toEqual([false, 0])
})
