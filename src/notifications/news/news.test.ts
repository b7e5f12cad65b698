import { beforeEach, expect, test, vi } from 'vitest'
import { CommonMethods } from '@/core/common'
import { Dictionary } from '@/core/dictionary'
import { clsScripKey, clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { CDSServicesProvider, TransactionService } from '@/services'
import * as kinds from '@/services/records/companies/news'
import { holding } from '@/services/records/positions'
import { newsSearch } from '../notifications.routes'
import { ArticleReader } from '../public/article-reader'
import { dateTextOf, type ScripNewsItem } from '../public/articles'
import { holdingCards, loadHoldingCards } from '../public/holding-news'
import { HotPursuit } from '../public/hot-pursuit'
import { Announcements, articleDate, listDate, SectorNewsList } from '../public/sector-news'
import { loadTrendingNews, trendingNews, type TrendingNewsEntry } from '../public/trending-news'
import { MarketnewsLookupPage } from './marketnews-lookup.page'
import { MarketNewsPage } from './marketnews.page'

vi.mock('@/core/log', async (real) => ({ ...(await real<object>()), logError: vi.fn() }))
vi.spyOn(CommonMethods, 'isMktDataAllowed').mockReturnValue(true)
const scripNews = vi.spyOn(CDSServicesProvider, 'getScripNews')
const hotPursuit = vi.spyOn(CDSServicesProvider, 'getHotPursuit')
const sectorList = vi.spyOn(CDSServicesProvider, 'getSectorList')
const sectorNews = vi.spyOn(CDSServicesProvider, 'getSectorWiseNews')
const announcement = vi.spyOn(CDSServicesProvider, 'getAnnouncement')

const reply = (...resultset: object[]) =>
  ({ ResponseObject: { type: 'success', recordcount: resultset.length, resultset } }) as never
const row = (SNo: number, more = {}) => ({
  SNo,
  Heading: ` Heading ${SNo} `,
  ArtText: 'text',
  Date: '6/27/2025 9:15:03 AM',
  Time: '09:15:03',
  CompanyCode: 7,
  ISIN: `IN${SNo}`,
  ...more,
})
const article = (SNo: string, CompanyCode = '7') =>
  ({ SNo, CompanyCode, Heading: `Heading ${SNo}`, ArtText: '', date: '', agoDate: '' }) as ScripNewsItem

beforeEach(() => {
  vi.clearAllMocks()
  g.User = new clsUser()
  Object.assign(g, {
    cardNewsLst: [],
    cardNewsDetails: [],
    trendingNewsLst: new Dictionary(),
    EventListScrip: [],
  })
})

test('dates are written so that day and month cannot be mixed up', () => {
  expect(dateTextOf({ Date: '3/5/2025 9:15:03 AM', Time: '13:15:03' })).toBe('5 Mar 2025, 1:15 PM')
  const year = new Date().getFullYear()
  expect(dateTextOf({ Date: `12/25/${year}`, Time: '' })).toBe('25 Dec')
  expect(listDate('19-Dec-2024')).toBe("19 Dec' 24")
  expect([articleDate('19-Jan-2024', '12:05'), articleDate('05/Dec/2027', '09:30:00')]).toEqual([
    '19/01/2024 12:05 PM',
    '05/12/2027 09:30 AM',
  ])
})

test('beside an article stand the others about its company, and a slow reply does not replace a later choice', async () => {
  const reader = new ArticleReader()
  let answer = (_: never) => {}
  scripNews.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  const slow = reader.openScrip(new clsScripKey(3, 5))
  expect([reader.isOpen, reader.article.state]).toEqual([true, 'loading'])
  expect(scripNews).toHaveBeenLastCalledWith('/BSE_EQ/5/5')
  reader.open(article('2'), [article('1'), article('2'), article('3', '8')])
  answer(reply(row(9)))
  await slow
  expect([reader.article.data?.SNo, reader.otherNews?.map(({ SNo }) => SNo)]).toEqual(['2', ['1']])
  reader.openOther(article('1'))
  expect(reader.otherNews?.map(({ SNo }) => SNo)).toEqual(['2'])
})

test('news that failed can be asked for again; none closes the panel or leaves what it showed', async () => {
  const reader = new ArticleReader()
  scripNews.mockRejectedValueOnce('Unable to fetch data.').mockResolvedValueOnce(reply(row(1), row(2)))
  await reader.openScrip(new clsScripKey(1, 5))
  expect(reader.article.state).toBe('failed')
  await reader.retry()
  expect([reader.article.data?.Heading, reader.otherNews]).toMatchObject(['Heading 1', [{ SNo: '2' }]])

  scripNews.mockResolvedValue(reply())
  expect(await reader.openScrip(new clsScripKey(1, 6))).toBe(false)
  expect([reader.isOpen, reader.article.data?.Heading]).toEqual([true, 'Heading 1'])
  reader.close()
  await reader.openScrip(new clsScripKey(1, 6))
  expect(reader.isOpen).toBe(false)
})

test('a scrip without news leaves the article that was read, also while another is loading', async () => {
  const reader = new ArticleReader()
  reader.open(article('1'))
  scripNews.mockReturnValueOnce(new Promise(() => {}))
  void reader.openScrip(new clsScripKey(1, 5))
  scripNews.mockResolvedValueOnce(reply())
  await reader.openScrip(new clsScripKey(1, 6))
  expect([reader.isOpen, reader.article.data?.SNo]).toEqual([true, '1'])
})

const listing = (MarketSegmentId: number, MAVOCode: string) => ({
  MarketSegmentId,
  MAVOCode,
  Symbol: ' SBIN ',
})

test('a trending scrip is listed once, on the exchange whose prices may be seen, until it proves to have no news', async () => {
  hotPursuit.mockResolvedValue(
    reply(
      row(1, { ScripData_NSE: '-', ScripData_BSE: listing(8, '500112') }),
      row(2, { ScripData_NSE: listing(1, '3045'), ScripData_BSE: listing(8, '500112') }),
      row(3, { ScripData_NSE: listing(1, '3045') }),
      row(4, { ScripData_NSE: '-' }),
      row(5, { ScripData_NSE: listing(1, '2885'), Heading: null }),
    ),
  )
  await loadTrendingNews()
  expect(trendingNews().map(({ ExchangeName, Heading }) => `${ExchangeName} ${Heading}`)).toEqual([
    'BSE Heading 1',
    'NSE Heading 2',
  ])
  const tab = new HotPursuit(new ArticleReader())
  await tab.enter()
  scripNews.mockResolvedValue(reply())
  await tab.showdetailsNews(tab.trendingScrips.data![0]!)
  expect(tab.trendingScrips.data).toHaveLength(1)
  await tab.enter()
  expect(tab.trendingScrips.data).toHaveLength(2)
})

test('the scrips in the news are read again after a night, also on the open screen', async () => {
  vi.useFakeTimers({ now: new Date('2025-06-27T05:00:00Z') })
  hotPursuit.mockResolvedValue(reply(row(1, { ScripData_NSE: listing(1, '3045') })))
  const tab = new HotPursuit(new ArticleReader())
  await tab.enter()
  const page = make(MarketNewsPage)
  page.onCreate()
  page.lifespan.enter()
  page.onWillEnter()
  expect(hotPursuit).toHaveBeenCalledOnce()
  vi.setSystemTime('2025-06-28T05:00:00Z')
  g.pubsub.publish('APPRESUME')
  await vi.advanceTimersByTimeAsync(2100)
  expect(hotPursuit).toHaveBeenCalledTimes(2)
  vi.setSystemTime('2025-06-29T05:00:00Z')
  await tab.enter()
  expect(hotPursuit).toHaveBeenCalledTimes(3)
  vi.useRealTimers()
})

test('a scrip in the news is marked as held only while it is', async () => {
  hotPursuit.mockResolvedValue(reply(row(1, { ScripData_NSE: listing(1, '3045') })))
  await loadTrendingNews()
  g.User.HoldingHash = new Map([['1_3045', { TOTALFREEQUANTITY: 100 } as never]])
  expect(trendingNews()[0]!.holding).toBe(100)
  g.User.HoldingHash = new Map()
  expect(trendingNews()[0]!.holding).toBe('')
})

test('each company that is held has one card, the newest first', async () => {
  vi.spyOn(TransactionService, 'getHoldingsDataForWatchList').mockResolvedValue({
    status: 'Success',
    data: [1, 2, 3, 4, 5].map((nToken) => holding({ nMarketSegmentId: 1, nToken })),
  })
  scripNews.mockImplementation((tail) => {
    const token = Number(tail.split('/')[2])
    if (token === 2) return Promise.reject('Unable to fetch data.')
    // Token 3 is the first company's share on the other exchange.
    const company = token === 3 ? 1 : token
    return Promise.resolve(reply(row(company, { Date: `6/${company}/2025` })))
  })
  await loadHoldingCards()
  expect(holdingCards().map(({ ISIN }) => ISIN)).toEqual(['IN5', 'IN4', 'IN1'])
  // They are kept as long as the client is logged in, and grow older.
  vi.useFakeTimers({ now: new Date(2025, 5, 6, 9, 15, 3) })
  expect(holdingCards()[0]!.agoDate).toBe('1 day ago')
  vi.setSystemTime(new Date(2025, 5, 8, 9, 15, 3))
  expect(holdingCards()[0]!.agoDate).toBe('3 days ago')
  vi.useRealTimers()

  // A card that newer ones have moved on is not a swipe to another.
  const tab = new HotPursuit(new ArticleReader())
  tab.slideChanged(0)
  await vi.waitFor(() => expect(scripNews).toHaveBeenCalledTimes(7))
  g.cardNewsLst = [article('9') as never, ...holdingCards()]
  tab.slideChanged(1)
  expect(scripNews).toHaveBeenCalledTimes(7)
})

test('a change of sector or exchange leaves nothing of the old list', async () => {
  const sectors = new SectorNewsList(new ArticleReader())
  const known = reply({ SectorName: 'Banks', SectorCode: '1' }, { SectorName: 'Cars', SectorCode: '2' })
  sectorList.mockResolvedValue(known)
  let answer = () => {}
  sectorList.mockReturnValueOnce(new Promise((resolve) => (answer = () => resolve(known))))
  // The tab was left before its sectors came.
  const late = sectors.load()
  sectorNews.mockImplementation((tail) =>
    Promise.resolve(reply(kinds.sectorNews(row(Number(tail.split('/')[0]))))),
  )
  await sectors.load()
  expect(sectorNews).toHaveBeenLastCalledWith('1/1/10/')
  await sectors.chooseByCode('2')
  answer()
  await late
  expect([sectors.selectedSector, sectors.news.shown]).toMatchObject(['Cars', [{ SNo: '2' }]])

  const announcements = new Announcements({ most: 1 })
  announcement.mockResolvedValue(
    reply(kinds.announcement(row(1, { Caption: 'a' })), kinds.announcement(row(2, { Caption: 'b' }))),
  )
  await announcements.list.load()
  expect([announcements.list.shown.length, announcements.list.hasMore]).toEqual([1, false])
  announcement.mockResolvedValue(reply())
  await announcements.choose('BSE')
  expect([announcement.mock.lastCall, announcements.list.isEmpty]).toEqual([['/BSE/1/10'], true])
})

test('the search looks at headlines, and at symbols when no headline matches', () => {
  const entry = (symbol: string, Heading: string, token: number) =>
    ({ symbol, Heading, scripKey: new clsScripKey(1, token) }) as TrendingNewsEntry
  g.trendingNewsLst.Add('a', entry('RELIANCE', 'Oil rises', 1))
  g.trendingNewsLst.Add('b', entry('OIL', 'Reliance of all kinds', 2))
  g.cardNewsLst = [article('1') as never]
  const page = make(MarketnewsLookupPage)
  const found = (text: string) => {
    page.searchTextNews = text
    const shown = [...page.filterHoldingList, ...page.filterTrendList].map(({ Heading }) => Heading)
    return page.showNoDataFound ? 'none' : shown
  }
  expect(['', ' oil ', 'reliance o', 'heading', 'RELIANCE', 'zzz'].map(found)).toEqual([
    [],
    ['Oil rises'],
    ['Reliance of all kinds'],
    ['Heading 1'],
    ['Reliance of all kinds'],
    'none',
  ])
})

test('a search that is opened before its list is there finds the rows once they come', async () => {
  let answer = (_: never) => {}
  announcement.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  vi.spyOn(newsSearch, 'go').mockImplementationOnce(newsSearch.put)
  const news = make(MarketNewsPage)
  news.eventChanged('Announcement')
  news.searchNews()
  const search = make(MarketnewsLookupPage)
  search.searchTextNews = 'div'
  const isLoading = search.lists.state === 'loading'
  answer(reply(kinds.announcement(row(1, { Caption: 'Dividend' }))))
  await vi.waitFor(() => expect(search.tempAnnouncementData).toHaveLength(1))
  expect([isLoading, search.lists.state]).toEqual([true, 'ready'])
})
