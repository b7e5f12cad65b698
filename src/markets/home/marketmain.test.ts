/*
 * Checks the model behind the markets page: which sections it offers, which lists it requests and
 * when, and what is left after a failure. Each test prepares the user and the settings in the
 * shared `g`, gives the service spies their replies and only then builds the page or its parts
 * with `make`. Work that the page starts without handing back a promise is awaited with
 * `vi.waitFor`. The cards of the holdings outlive a page, which the test with two visits relies
 * on.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { BrowserService } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import * as guestGate from '@/core/guest-gate'
import { clsScripKey, clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { faults } from '@/core/screen/guard'
import { g } from '@/core/state'
import { sentBid } from '@/funds/public/pay-bid'
import { newsSearch } from '@/notifications/notifications.routes'
import { holdingArticles, holdingCards, loadMoreCards } from '@/notifications/public/holding-news'
import type { TrendingNewsEntry } from '@/notifications/public/trending-news'
import { CDSServicesProvider, TransactionService } from '@/services'
import type { ScreenerGroupRow } from '@/services/records'
import { holding } from '@/services/records/positions'
import { ipoLists } from '@/services/records/public-issues'
import * as scrips from '@/services/scrips'
import { groupName } from './favourite-screeners'
import { MarketmainPage } from './marketmain.page'

vi.mock('@/core/log', async (real) => ({ ...(await real<object>()), logError: vi.fn() }))
vi.mock('@/core/guest-gate', () => ({ checkGuestMode: vi.fn() }))
vi.mock('@/services/scrips', async (real) => ({ ...(await real<object>()), lookUpScrips: vi.fn() }))
/**
 * Until a test gives them a reply, these spies pass calls on to the real methods.
 */
const getIPOList = vi.spyOn(TransactionService, 'getIPOList')
const getIPOOrderBook = vi.spyOn(TransactionService, 'getIPOOrderBook')
const getNFOWatchList = vi.spyOn(TransactionService, 'getNFOWatchList')

const tabs = (page: MarketmainPage) => page.sections.map(({ text }) => text)

beforeEach(() => {
  // This forgets the recorded calls but not the replies, so `toHaveBeenCalledOnce` counts within
  // one test, while a reply set in an earlier test stays until it is replaced.
  vi.clearAllMocks()
  g.ClearGlobalObjects()
  g.tabInfoData = []
  // Any value but 0 offers the Events section, which the first test expects.
  g.CMOTMode = 2
  // Some tests fill these two settings, so they are emptied here to keep a switch or a link from
  // reaching the next test.
  for (const key of ['APP_SHOW_IPO', 'APP_IPO_CONFIG']) g.dConfigMaster.Add(key, '')
})

test('the sections are those that the user may see; a guest is asked to log in for the offers for sale', () => {
  g.User = Object.assign(new clsUser(), { exchangesList: [c.C_S_NSE_OTS] })
  g.mfAllowed = true
  // The second entry has no name, so `ownSections` drops it and only Learn becomes a tab.
  g.tabInfoData = [{ tabName: 'Learn' }, {}]
  const always = ['Indices', 'Vis Trel', 'Dera Vaviz', 'Screeners', 'News']
  expect(tabs(make(MarketmainPage))).toEqual(['Learn', ...always, 'Events', 'IPO', 'NFO', 'OFS'])

  g.tabInfoData = []
  g.CMOTMode = 0
  g.mfAllowed = false
  g.User = Object.assign(new clsUser(), { isGuestUser: true })
  vi.mocked(guestGate.checkGuestMode).mockReturnValue(true)
  const page = make(MarketmainPage)
  expect(tabs(page)).toEqual([...always, 'OFS'])
  // The guest's OFS tab has no anchor, so there is nothing to scroll to and the selection stays on
  // Indices.
  expect([page.scrollToLabel('ofs'), page.labelSelected]).toEqual([undefined, 'indices'])
  expect(page.scrollToLabel('news')).toMatchObject({ anchor: 'dvNews' })
})

// The spacing is not even: the second slash of the first name gets a space on both sides, the
// first slash only one after it. A name without a slash stays as it is.
test.each([
  ['FII/DII/MF ACTIVITY', 'FII/ DII / MF ACTIVITY'],
  ['BULK/BLOCK DEALS', 'BULK/ BLOCK DEALS'],
  ['MERGER & ACQUISITION', 'MERGER & ACQUISITION'],
])('the screener %s is shown as %s', (GroupName, text) => {
  expect(groupName({ GroupName } as ScreenerGroupRow)).toBe(text)
})

test("of the broker's own content only what can be shown is there, and frames only when they are encrypted", () => {
  const url = 'https://broker.example/calendar'
  const contents = [
    { type: 'iframe', url, height: 'high' },
    { type: 'iframe', url: 'http://broker.example' },
    { type: 'iframe', url: 'javascript:alert(1)//https://' },
    { type: 'image', text: 'no picture' },
    { type: 'text', text: 'Words', banners: null },
    { type: 'film', url, text: 'Film' },
    null,
  ]
  g.tabInfoData = [
    { tabName: 'Learn', content: contents, banners: [{}, { cssClass: 'fullimg', name: 'No picture' }] },
  ]
  const [section] = make(MarketmainPage).tabInfoData
  // `toMatchObject` also compares the length of an array, so this proves that the other five are
  // gone. A height that is no number is read as undefined, and banners that are null as an empty
  // list.
  expect(section!.content).toMatchObject([
    { url, height: undefined },
    { text: 'Words', banners: [] },
  ])
  // The own section gave no `items` at all, and they too are read as an empty list.
  expect([section!.banners, section!.items]).toEqual([[], []])
})

test('a scrip of BSE in the news is looked up on BSE', async () => {
  const page = make(MarketmainPage)
  vi.mocked(scrips.lookUpScrips).mockResolvedValue([])
  await page.scripInfo({ scripKey: new clsScripKey(c.C_V_BSE_CASH, '500325') } as TrendingNewsEntry)
  // The key carries the plain segment id, while the lookup must be sent the mapped one.
  expect(scrips.lookUpScrips).toHaveBeenCalledWith([
    { nMarketSegmentId: c.C_V_MAPPED_BSE_CASH, nToken: '500325' },
  ])
})

/**
 * Wraps rows in the envelope of a successful reply; without arguments it is a success with no
 * rows. The cast lets it stand in for the reply of different services.
 */
const reply = (...resultset: object[]) => ({ ResponseObject: { type: 'success', resultset } }) as never

test('the news by sector lead to more, and are loaded for a search too and again after a night', async () => {
  g.CMOTMode = 1
  vi.spyOn(CDSServicesProvider, 'getSectorList').mockResolvedValue(reply({ SectorCode: 1, SectorName: 'IT' }))
  const row = { SNo: 1, Heading: 'TCS', Caption: '', Date: '', Time: '' }
  const read = vi.spyOn(CDSServicesProvider, 'getSectorWiseNews').mockResolvedValue(reply(row))
  vi.spyOn(newsSearch, 'go').mockReturnValueOnce()
  const { news } = make(MarketmainPage)
  // True although no news has been loaded yet.
  expect(news.hasMore).toBe(true)
  news.searchNews()
  // `searchNews` returns before the rows are there, so the test waits for them.
  await vi.waitFor(() => expect(news.sectorNews.news.rows).toHaveLength(1))
  // The search has already loaded the news, so reaching the section must not read them a second
  // time.
  await news.reach()
  expect(read).toHaveBeenCalledOnce()
  await news.beginDay()
  expect(read).toHaveBeenCalledTimes(2)
})

test('each visit asks for the news of the holdings again, and no card is lost', async () => {
  vi.spyOn(TransactionService, 'getHoldingsDataForWatchList').mockResolvedValue({
    status: 'Success',
    data: [1, 2, 3, 4, 5].map((nToken) => holding({ nMarketSegmentId: 1, nToken })),
  })
  vi.spyOn(CDSServicesProvider, 'getHotPursuit').mockResolvedValue(reply())
  const scripNews = vi.spyOn(CDSServicesProvider, 'getScripNews')
  const article = (company: string, day: number) =>
    reply({
      SNo: day,
      Heading: `${company} on ${day}`,
      ArtText: '',
      Date: `7/${day}/2025`,
      Time: '',
      ISIN: company,
      CompanyCode: company,
    })
  const cards = () => holdingCards().map(({ Heading }) => Heading)

  // The third part of the path serves as company and as day, so holding 5 gets "5 on 5", dated
  // 7/5/2025, and the newest card belongs to the highest token.
  scripNews.mockImplementation((tail) =>
    Promise.resolve(article(tail.split('/')[2]!, Number(tail.split('/')[2]))),
  )
  void make(MarketmainPage).news.reach()
  // The first four cards come by themselves; the fifth has to wait for `loadMoreCards`.
  await vi.waitFor(() => expect(cards()).toHaveLength(4))
  await loadMoreCards()
  expect(cards()).toEqual(['5 on 5', '4 on 4', '3 on 3', '2 on 2', '1 on 1'])

  // The replies given once are used up first: the first call gets a newer article for company 1,
  // the second fails, and the rest find nothing.
  scripNews
    .mockResolvedValue(reply())
    .mockResolvedValueOnce(article('1', 7))
    .mockRejectedValueOnce('Unable to fetch data.')
  void make(MarketmainPage).news.reach()
  // The newer article takes the place of "1 on 1" and moves to the front. The cards whose request
  // failed or came back empty stay.
  await vi.waitFor(() => expect(cards()).toEqual(['1 on 7', '5 on 5', '4 on 4', '3 on 3', '2 on 2']))
  expect(holdingArticles()).toHaveLength(5)
})

const issue = { IPOCode: 'A', OfferName: 'ALPHA', bidStatus: 'ONGOING', StartDate: '', EndDate: '' }

test('open issues stay while the applications cannot be loaded', async () => {
  getIPOList.mockResolvedValue({ status: 'success', data: ipoLists({ CurrentIPOList: [issue] }) })
  getIPOOrderBook.mockRejectedValue(new Error('offline'))
  vi.spyOn(faults, 'report').mockImplementation(() => {})
  g.CMOTMode = 1
  const { issues } = make(MarketmainPage)
  await issues.reach('ipo')
  expect(issues.ipo.lists.data).toMatchObject({ currFutipoList: [issue], applicationsFailed: true })
  // `reach` remembers that the list was requested, so a second call does nothing, even though the
  // applications failed.
  await issues.reach('ipo')
  expect(getIPOList).toHaveBeenCalledOnce()
})

test('after a bid the sheet is gone and the issues are loaded again', async () => {
  // A failing reload makes it visible whether the old lists are kept.
  getIPOList.mockRejectedValue(new Error('offline'))
  g.CMOTMode = 1
  // With the switch and the client's permission set, `enter` goes on to the issues; it stops
  // before them unless `ipoOnOff` is set and `cmotIpoMode` is not.
  g.dConfigMaster.Add('APP_SHOW_IPO', 'TRUE')
  g.User.ClientFacilityTemplate.Add('IPO', '1')
  const { issues } = make(MarketmainPage)
  const { ipo } = issues
  // The lists are put in place by hand, so that a sheet can be opened without a load.
  ipo.lists = { state: 'ready', data: { currFutipoList: [issue as never], pastIPOList: [] } }
  issues.showIPODetails(issue as never)
  sentBid.put({})
  await issues.enter()
  // The lists from before the bid are not kept behind the failure.
  expect([ipo.orderDetailsObj, ipo.lists.state, ipo.lists.data]).toEqual([undefined, 'failed', undefined])
})

test('the broker can take applications on a page of its own', () => {
  const openLink = vi.spyOn(BrowserService, 'openLink').mockReturnValue()
  // Modes 1 and 2 are passed on as they are, for both platforms; another value, such as 3, would
  // become 0.
  const config = { ipo_link_url: 'https://ipo.example', openmode: '2' }
  g.dConfigMaster.Add('APP_IPO_CONFIG', JSON.stringify(config))
  const { issues } = make(MarketmainPage)
  issues.showIPODetails(issue as never)
  expect(openLink).toHaveBeenCalledWith('IPO Link', config.ipo_link_url, { openmode: '2', openmodeios: '2' })
  expect(issues.ipo.orderDetailsObj).toBeUndefined()
})

test('a purchase in the sheet of a new fund loads the offers again', async () => {
  getNFOWatchList.mockResolvedValue({ status: 'success', data: {} } as never)
  const { issues } = make(MarketmainPage)
  await issues.reach('nfo')
  issues.receiveMessage({ isRefreshNFOOrdBook: false })
  expect(getNFOWatchList).toHaveBeenCalledOnce()
  // The request goes out before `receiveMessage` returns, so nothing has to be awaited before
  // counting.
  issues.receiveMessage({ isRefreshNFOOrdBook: true })
  expect(getNFOWatchList).toHaveBeenCalledTimes(2)
})

test('one section that is tried again takes the other failed ones along', async () => {
  vi.spyOn(faults, 'report').mockImplementation(() => {})
  g.CMOTMode = 1
  const page = make(MarketmainPage)
  page.onCreate()
  getNFOWatchList.mockRejectedValue(new Error('offline'))
  getIPOList.mockRejectedValue(new Error('offline'))
  await Promise.all([page.issues.fetchNFOWatchList(), page.issues.ipo.load()])
  expect([page.issues.nfoList.state, page.issues.hasFailed]).toEqual(['failed', true])
  // Lets Vue's pending watchers run while both lists are failed, before the retry changes one of
  // them.
  await nextTick()
  getIPOList.mockClear()
  // This reply never settles, so the issues must be requested when the retry begins and not when
  // it ends.
  getNFOWatchList.mockReturnValue(new Promise(() => {}))
  void page.issues.fetchNFOWatchList()
  await vi.waitFor(() => expect(getIPOList).toHaveBeenCalledOnce())
  page.lifespan.finish()
})
