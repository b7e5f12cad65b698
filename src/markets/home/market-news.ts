import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { newsSearch, type NewsMode } from '@/notifications/notifications.routes'
import { ArticleReader } from '@/notifications/public/article-reader'
import { HotPursuit } from '@/notifications/public/hot-pursuit'
import { Announcements, SectorNewsList } from '@/notifications/public/sector-news'

const shown = 4

/** The news on the markets page: the beginning of the lists of the news screen. */
export class MarketNews extends Model {
  readonly reader = new ArticleReader()
  readonly hotPursuit = new HotPursuit(this.reader)
  readonly sectorNews = new SectorNewsList(this.reader, { most: shown })
  readonly announcements = new Announcements({ most: shown, exchanges: ['NSE', 'BSE'] })
  /** 1: news by sector and announcements; from 2 on also the news of the client's holdings. */
  readonly cmotMode = g.CMOTMode
  private isBegun = false
  statusMode: NewsMode = this.cmotMode === 1 ? 'News' : 'HotPursuit'

  get trendingScrips() {
    const { data, ...state } = this.hotPursuit.trendingScrips
    return { ...state, data: data?.slice(0, shown) } as typeof this.hotPursuit.trendingScrips
  }

  get hasMore() {
    if (this.cmotMode === 1) return true
    return this.hotPursuit.cardNews.length > 0 || (this.cmotMode !== 0 && !!this.trendingScrips.data?.length)
  }

  /** The scrips whose prices are on show; "Don't miss out" stands beside an open article. */
  get scripKeys() {
    const { reader, hotPursuit } = this
    return [
      ...(this.trendingScrips.data ?? []).map(({ scripKey }) => scripKey),
      ...(reader.isOpen ? hotPursuit.whatshotlist.map(({ scripDet }) => scripDet) : []),
    ]
  }

  /** Loads the news when its section is reached for the first time. What an earlier visit has left shows meanwhile. */
  async reach() {
    if (this.isBegun) return
    this.isBegun = true
    await this.load()
  }

  /** A night has passed, and the news on show are those of yesterday. */
  async beginDay() {
    if (!this.isBegun) return
    if (this.statusMode === 'HotPursuit') return this.hotPursuit.load()
    const lists = [this.sectorNews.news, this.announcements.list]
    await Promise.all(lists.filter(({ isLoaded }) => isLoaded).map((list) => list.refresh()))
  }

  /** The news by sector and the announcements stay as they are once they are there. */
  load() {
    if (this.statusMode === 'HotPursuit') return this.hotPursuit.load()
    return this.statusMode === 'News' ? this.sectorNews.load() : this.announcements.list.load()
  }

  /** The list on show could not be loaded. */
  get hasFailed() {
    const { hotPursuit, sectorNews, announcements } = this
    if (this.statusMode === 'HotPursuit') return hotPursuit.trendingScrips.state === 'failed'
    if (this.statusMode === 'Announcement') return !!announcements.list.failed
    return sectorNews.sectors.state === 'failed' || !!sectorNews.news.failed
  }

  eventChanged(mode: NewsMode = 'News') {
    this.statusMode = mode
    return this.load()
  }

  /** Its button can be tapped before the section is reached. */
  searchNews() {
    void this.reach()
    newsSearch.go(this)
  }
}
