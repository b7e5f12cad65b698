/*
 * Tests the search page and the lists behind it, with the database, news and fund services mocked
 * so that a test decides what a request answers and when. In the page tests open() builds a page
 * and enters it, type() sets a text and starts the search, and fake timers pass the half-second
 * pause. Results are read from the page's lists, its picks or the arguments of mocked calls. Mocks
 * last for the whole module, so hooks and some tests clear them before counting.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { SqliteService, type ScripRow } from '@/core/database'
import { future, scrip } from '@/core/database/testing/sample-rows'
import { toastservice } from '@/core/dialogs'
import type { clsTouchlineRequest, WatchlistProfileEntry } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import {
  CDSServicesProvider,
  TransactionService,
  WatchlistService,
  type MFProfileScheme,
  type MFSchemeRow,
  type MFWatchlistProfile,
} from '@/services'
import { hitList } from '../public/hit-list'
import { foundSchemes } from './found-schemes'
import { groupFutures } from './futures-groups'
import type { LookupParams } from './lookup-params'
import { LookupPage } from './lookup.page'
import type { Segment } from './segments'

// Vitest lifts this above the imports, so the page gets the replacement too. A save runs at once
// here, and a rejected one becomes false, just like one that was refused.
vi.mock('@/watchlist/public/save-progress', () => ({
  saveWithProgress: (_step: string, save: () => Promise<unknown>) => save().catch(() => false),
  showWatchlists: vi.fn(),
}))
const { showWatchlists } = await import('@/watchlist/public/save-progress')

/**
 * The spy below hands its calls to this inner mock, so beforeEach can reset answers and counts
 * here while the spy stays in place.
 */
const getScrips = vi.fn()
vi.spyOn(SqliteService, 'getScrips').mockImplementation(getScrips)
const noNews = { ResponseObject: { type: 'SUCCESS', resultset: [], recordcount: 0 } }
vi.spyOn(CDSServicesProvider, 'getHotPursuit').mockResolvedValue(noNews)
vi.spyOn(SqliteService, 'getScripScopes').mockResolvedValue(['EQUITIES', 'FUT'])
vi.mock('./segments', async (real) => ({
  ...(await real<object>()),
  permissions: () => ({ isEquity: true, isDerivatives: true, isMF: true }),
}))
const said = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})

const open = (params: LookupParams = {}) => {
  const page = make(LookupPage, { params })
  page.lifespan.enter()
  page.onWillEnter()
  return page
}
const type = (page: LookupPage, text: string) => {
  page.searchText = text
  page.search()
}

beforeEach(() => {
  // Only these two are faked: promises still settle by themselves, and Date keeps the real day.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  getScrips.mockReset().mockResolvedValue([])
})
afterEach(() => {
  vi.useRealTimers()
  said.mockClear()
})

test('a text is searched for half a second after the last key, and encoded as one part of the address', async () => {
  const page = open()
  // Each text restarts the pause, so the 499 ms and the 1 ms after them count from 'A/B?', and the
  // first two are not looked for.
  for (const text of ['A', 'A/', 'A/B?']) type(page, text)
  await vi.advanceTimersByTimeAsync(499)
  expect(getScrips).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  const [[, request]] = getScrips.mock.calls as [[string, { urlpath: string }]]
  // The slash becomes %2F and the question mark %3F, so neither can split the path or begin a
  // query.
  expect(request.urlpath).toBe('A%2FB%3F/-1/0/25/true')

  for (const text of ['X', '..', '  ']) type(page, text)
  await vi.advanceTimersByTimeAsync(1000)
  expect(getScrips).toHaveBeenCalledOnce()
})

test('no hit of another text is ever shown, however late it comes', async () => {
  // Resolvers in the order of the requests: 0 for TCS, 1 for SBIN, 2 for SBINX. An answer can thus
  // be held back until the text has changed.
  const answers: ((rows: ScripRow[]) => void)[] = []
  getScrips.mockImplementation(() => new Promise((resolve) => answers.push(resolve)))
  const page = open()
  const shown = async () => {
    // Advancing by zero passes no typing pause, but lets the promise callbacks run before the rows
    // are read.
    await vi.advanceTimersByTimeAsync(0)
    return page.list?.rows.map(({ sSymbol }) => sSymbol)
  }
  type(page, 'TCS')
  await vi.advanceTimersByTimeAsync(500)
  type(page, 'SBIN')
  answers[0]!([scrip({ sSymbol: 'TCS' })])
  expect(await shown()).toEqual([])
  await vi.advanceTimersByTimeAsync(500)
  answers[1]!([scrip()])
  expect(await shown()).toEqual(['SBIN'])
  type(page, 'SBINX')
  // The SBIN row goes as soon as the text changes, yet the empty list is not "no data" until the
  // answer for SBINX has come.
  expect([await shown(), page.showNoDataFound]).toEqual([[], false])
  await vi.advanceTimersByTimeAsync(500)
  answers[2]!([])
  expect([await shown(), page.showNoDataFound]).toEqual([[], true])
})

test('a tab that is chosen before the pause in typing has ended is filled, and stays so', async () => {
  getScrips.mockResolvedValue([future(10)])
  const page = open()
  type(page, 'SBIN')
  page.selectedSegment = 'FUTSTK'
  // The typing pause is still running here. It ends within the second that follows, and must
  // neither switch the tab back nor empty its list.
  await page.lookupSegmentChange()
  await vi.advanceTimersByTimeAsync(1000)
  expect([page.tab, page.found!.lookupFutData.shown.length]).toEqual(['FUTSTK', 1])
})

test('a tab shows what the text in the box finds, also after another one was looked for among the funds', async () => {
  vi.spyOn(TransactionService, 'getSchemeMaster').mockResolvedValue({ status: 'success', data: [] })
  // The symbol repeats the text that was asked for, so a row tells which request it came from. On
  // the equity tab that text carries the scope as well: 'TATA EQUITIES'.
  getScrips.mockImplementation((_query, { sSearchText }: { sSearchText: string }) =>
    Promise.resolve([scrip({ sSymbol: sSearchText })]),
  )
  const page = open({ lookupAll: true })
  const choose = (segment: Segment) => {
    page.selectedSegment = segment
    return page.lookupSegmentChange()
  }
  type(page, 'GOLD')
  await vi.advanceTimersByTimeAsync(500)
  await choose('MUTUALFUND')
  type(page, 'TATA')
  await vi.advanceTimersByTimeAsync(500)
  await choose('EQUITIES')
  expect(page.list!.rows[0]!.sSymbol).toBe('TATA EQUITIES')
  await choose('ALL')
  expect(page.list!.rows[0]!.sSymbol).toBe('TATA')
  // These are GOLD under ALL, TATA under EQUITIES and TATA under ALL. Typing TATA on the funds tab
  // added no scrip search.
  expect(getScrips).toHaveBeenCalledTimes(3)
})

test.each(['ALL', 'EQUITIES', 'FUTSTK', 'OPTSTK', 'MUTUALFUND'] as const)(
  'a failed search on the tab %s is not "no matches", and can be repeated',
  async (tab) => {
    const schemes = vi.spyOn(TransactionService, 'getSchemeMaster')
    const page = open({ lookupAll: true })
    type(page, 'SBIN')
    page.selectedSegment = tab
    const list = page.found!.of(tab)
    if (tab === 'MUTUALFUND') schemes.mockRejectedValueOnce(new Error('503'))
    else getScrips.mockRejectedValueOnce(new Error('503'))
    // Loading the tab directly skips the typing pause, so the one queued rejection meets this call
    // and the repeat below gets an empty answer.
    await page.found!.load(tab)
    expect([list.failed, page.showNoDataFound]).toEqual(['first', false])
    schemes.mockResolvedValue({ status: 'success', data: [] })
    await page.found!.load(tab)
    expect([list.failed, page.showNoDataFound]).toEqual([undefined, true])
  },
)

test('a refused search for funds is not "no matches"', async () => {
  // This promise resolves: the refusal is only in the status, and must count as a failure just
  // like a rejection.
  vi.spyOn(TransactionService, 'getSchemeMaster').mockResolvedValueOnce({ status: 'error' })
  const found = foundSchemes('GOLD')
  await found.load()
  expect([found.failed, found.isEmpty]).toEqual(['first', false])
})

test('a search that failed without a network is repeated when it is back', async () => {
  getScrips.mockRejectedValue(new Error('offline'))
  const page = open()
  vi.spyOn(page.schemeLists, 'loadProfile').mockResolvedValue()
  page.onCreate()
  type(page, 'sbin')
  await vi.advanceTimersByTimeAsync(500)
  expect([page.list?.failed, getScrips.mock.calls.length]).toEqual(['first', 1])
  getScrips.mockResolvedValue([scrip()])
  g.pubsub.publish('NW:SWITCH', true)
  await vi.advanceTimersByTimeAsync(0)
  expect(page.list?.rows).toHaveLength(1)
  page.lifespan.finish()
})

test('pages are asked for until one comes short; indices and repeated rows are no hits', async () => {
  const rows = (from: number, count: number) =>
    Array.from({ length: count }, (_, i) => scrip({ nToken: from + i, nIsIndex: i === 3 ? 1 : 0 }))
  // The first page has tokens 0 to 24, of which 24 are shown without the index. The second has 20
  // to 29: its index 23 and the repeated 20, 21, 22 and 24 fall out, and five new rows make 29.
  // Fullness is judged by the rows received, so 25 mean more although 24 are shown.
  getScrips.mockResolvedValueOnce(rows(0, 25)).mockResolvedValueOnce(rows(20, 10))
  const all = hitList('SB')
  // Asked for twice, the first page comes once.
  await Promise.all([all.load(), all.load()])
  expect([all.shown.length, all.hasMore]).toEqual([24, true])
  await all.more()
  expect([all.shown.length, all.hasMore]).toEqual([29, false])
  // Despite its name, pageNo is the offset of the first row wanted: 0, then 25.
  expect(getScrips.mock.calls.map(([, { pageNo }]) => pageNo as number)).toEqual([0, 25])
})

test('futures stand under their underlying, spreads after them, and nothing that has expired', () => {
  const [near, far, spread] = [future(10), future(40), future(10, { nSpread: 1, nToken: 9 })]
  // Five contracts go in and four come out, as future(-2) has expired. The spread shares the
  // symbol SBIN but forms a group of its own.
  const groups = groupFutures([near, far, spread, future(-2), future(10, { sSymbol: 'TCS', nAssetToken: 7 })])
  expect(
    groups.map(({ first, spreadContract, futData }) => [first.sSymbol, spreadContract, futData.length]),
  ).toEqual([
    ['SBIN', false, 2],
    ['SBIN', true, 1],
    ['TCS', false, 1],
  ])
  // The share itself, not whatever has its token among the futures.
  expect(groups[0]!.underlying!.toString()).toBe('1-1-3045')
})

test('funds that cannot be sold here are passed over, and an empty page ends the list without emptying it', async () => {
  const scheme = (mode: string) => ({ scheme_code: mode, redemption_transaction_mode: mode }) as MFSchemeRow
  const pages = [[scheme('P')], [scheme('D'), scheme('DP'), scheme('B')], []]
  const ask = vi.spyOn(TransactionService, 'getSchemeMaster')
  for (const data of pages)
    ask.mockResolvedValueOnce({ status: 'success', data, metadata: { total_count: 9 } })
  const found = foundSchemes('GOLD')
  // The first page leaves no row to show, so this one call goes on to the second page.
  await found.more()
  expect([found.rows.length, found.hasMore]).toEqual([3, true])
  // The empty third page ends the list even though total_count says 9, and the three rows stay.
  await found.more()
  expect([found.rows.length, found.hasMore]).toEqual([3, false])
})

const list: WatchlistProfileEntry = {
  nWatchListId: 'w1',
  sWatchListName: 'MINE',
  bIsPrivate: true,
  bIsDefault: false,
  sCreatedBy: 'A_1',
  nTenantId: '1',
}
/**
 * Two shares and an expired future: the page counts two picks, but the stored list has three
 * entries, which matters when new ones are numbered.
 */
const stored = [scrip(), scrip({ nToken: 2, sSymbol: 'OLD' }), future(-3)]

async function openList() {
  const details = stored.map((row) => CommonMethods.getScripObject(row).scripDetail)
  vi.spyOn(WatchlistService, 'getWatchlistProfileScrip').mockResolvedValue(details)
  const page = open({ type: 'UPDATE', profile: list })
  await vi.advanceTimersByTimeAsync(0)
  return page
}

test('a list is changed by what was picked and un-picked, in one step', async () => {
  const save = vi.spyOn(WatchlistService, 'addWatchlistScrip').mockResolvedValue(true)
  const page = await openList()
  expect(page.listPicks.count).toBe(2)
  const [kept, old] = stored as [ScripRow, ScripRow]
  page.removeFromWatchList(kept)
  page.addToGlobalWatchList(kept)
  expect(page.listPicks.isChanged).toBe(false)
  page.removeFromWatchList(old)
  // Token 3045 again, but in market segment 8: a scrip is known by segment and token together, so
  // this is a new pick.
  const sameToken = scrip({ nMarketSegmentId: 8, sExchange: 'BSE' })
  expect(page.isScripAlreadyAdded(sameToken)).toBe(false)
  page.addToGlobalWatchList(sameToken)
  const forgotten = scrip({ nToken: 77 })
  page.addToGlobalWatchList(forgotten)
  // It was not in the stored list, so it must appear neither among the additions nor among the
  // removals.
  page.removeFromWatchList(forgotten)
  await page.listPicks.save()
  expect(save).toHaveBeenCalledWith(
    list,
    [
      expect.objectContaining({
        nMarketSegmentId: 8,
        nToken: 3045,
        sSettings: '{"scrip_info":"SBIN EQUITIES BSE"}',
      }),
    ],
    [expect.objectContaining({ nMarketSegmentId: 1, nToken: 2, nWatchListId: 'w1' })],
  )
  expect(showWatchlists).toHaveBeenCalledOnce()
  await page.listPicks.save()
  expect(said).toHaveBeenLastCalledWith('There is no change in Watchlist!')
})

test('a look at a quote costs neither picks nor un-picks, though the list has changed meanwhile', async () => {
  const save = vi.spyOn(WatchlistService, 'addWatchlistScrip').mockClear().mockResolvedValue(true)
  const page = await openList()
  const [gone, old] = stored as [ScripRow, ScripRow]
  const [added, picked] = [scrip({ nToken: 77 }), scrip({ nToken: 78 })]
  for (const row of [gone, old]) page.removeFromWatchList(row)
  for (const row of [added, picked]) page.addToGlobalWatchList(row)
  // What the second reading returns: 'gone' has been taken out elsewhere and token 77 put in.
  const now = [old, added].map((row) => CommonMethods.getScripObject(row).scripDetail)
  vi.spyOn(WatchlistService, 'getWatchlistProfileScrip').mockResolvedValue(now)
  page.onWillEnter()
  await vi.advanceTimersByTimeAsync(0)
  page.addToGlobalWatchList(gone)
  await page.listPicks.save()
  const entry = (row: ScripRow, nSequenceNo: number) =>
    expect.objectContaining({ nToken: row.nToken, nSequenceNo }) as unknown
  // Token 77 is stored by now and is not sent. The list has two entries, so the new ones are
  // numbered 3 and 4, while 'old' goes with 1, its place in the latest reading.
  expect(save).toHaveBeenCalledWith(list, [entry(picked, 3), entry(gone, 4)], [entry(old, 1)])
})

test('picks come after the scrips of a list that could not be read at first', async () => {
  const save = vi.spyOn(WatchlistService, 'addWatchlistScrip').mockClear().mockResolvedValue(true)
  // Only the first reading fails; openList sets the answer for later ones, so the save can still
  // learn what is stored.
  vi.spyOn(WatchlistService, 'getWatchlistProfileScrip').mockRejectedValueOnce(new Error('offline'))
  const page = await openList()
  page.addToGlobalWatchList(stored[0]!)
  page.addToGlobalWatchList(scrip({ nToken: 77 }))
  await page.listPicks.save()
  // stored[0] turns out to be in the list already and is not sent. Three stored entries, the
  // expired future included, put token 77 at 4.
  expect(save).toHaveBeenCalledWith(list, [expect.objectContaining({ nToken: 77, nSequenceNo: 4 })], [])
})

test('a list that could not be stored keeps its picks for another try', async () => {
  vi.spyOn(WatchlistService, 'addWatchlistScrip').mockResolvedValue(false)
  vi.mocked(showWatchlists).mockClear()
  const page = await openList()
  page.addToGlobalWatchList(scrip({ nToken: 5 }))
  await page.listPicks.save()
  expect(showWatchlists).not.toHaveBeenCalled()
  expect(page.listPicks.isChanged).toBe(true)
})

const fund = (scheme_code: string) => ({ exchange_code: 3, scheme_code }) as MFSchemeRow & MFProfileScheme

test.each([
  [
    [fund('OLD'), fund('UNPICKED'), fund('REMOVED ELSEWHERE')],
    ['OLD', 'ADDED ELSEWHERE', 'NEW'],
  ],
  [undefined, ['OLD', 'ADDED ELSEWHERE', 'NEW']],
])('a list of funds opened with %j saves only the change, and can be sent again', async (scrips, codes) => {
  // The list as the gateway has it now. ADDED ELSEWHERE must stay though the page was not told of
  // it, and REMOVED ELSEWHERE must not come back though the first case hands it over.
  const data = ['OLD', 'UNPICKED', 'ADDED ELSEWHERE'].map(fund)
  vi.spyOn(TransactionService, 'getUserProfileDetails').mockResolvedValue({ status: 'success', data })
  const send = vi
    .spyOn(WatchlistService, 'createMFProfile')
    .mockReset()
    .mockResolvedValue({ status: 'error' })
  vi.mocked(showWatchlists).mockClear()
  const profile = { profile_id: 7, profile_name: 'FUNDS' } as MFWatchlistProfile
  const page = open({ type: 'UPDATE', mfSegmentSelected: true, profile, scrips })
  page.addScheme(fund('NEW'))
  page.schemePicks.removeFromMFWatchList(fund('UNPICKED'))
  await page.schemePicks.saveMFWatchlist()
  expect(showWatchlists).not.toHaveBeenCalled()
  send.mockResolvedValue({ status: 'success' })
  await page.schemePicks.saveMFWatchlist()
  expect(send).toHaveBeenLastCalledWith(
    expect.objectContaining({ profile_id: 7, update_type: 'R', scheme_list: codes.map(fund) }),
  )
  expect(showWatchlists).toHaveBeenCalledWith({ mfSegmentSelected: true, updateScrip: true })
})

test('whatever is searched for, no price is asked for any more once the screen has gone', async () => {
  const held = new Map<string, number>()
  const count = ({ OperationType, ScripList }: clsTouchlineRequest) => {
    for (const key of ScripList.map(String))
      held.set(key, (held.get(key) ?? 0) + (OperationType === c.ADD ? 1 : -1))
  }
  g.pubsub.subscribe('MTLREQ', count)
  const page = open()
  for (const nToken of [1, 2, 3, 4]) {
    getScrips.mockResolvedValue([scrip({ nToken }), scrip({ nToken: 9 })])
    type(page, `TEXT${nToken}`)
    await vi.advanceTimersByTimeAsync(500)
    page.followRows([`1_${nToken}`, '1_9'])
  }
  // These are tokens 4 and 9, the rows of the last text. filter(Boolean) lets negative counts
  // through too, so one release too many would also show.
  expect([...held.values()].filter(Boolean)).toHaveLength(2)
  page.lifespan.finish()
  expect([...held.values()].filter(Boolean)).toEqual([])
  // Tokens 1, 2, 3, 4 and 9 were each asked for, so the zeros above do not come from a page that
  // asked for nothing.
  expect(held.size).toBe(5)
  g.pubsub.unsubscribe('MTLREQ', count)
})
