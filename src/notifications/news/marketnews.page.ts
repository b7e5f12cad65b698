import { keepToday } from '@/account/changes'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { quotesOf } from '@/feed'
import { openQuote } from '@/scripinfo/public/open-quote'
import { withScrip } from '@/scrips/public/with-scrip'
import { rowOfKey } from '@/services/scrips'
import { newsSearch, type NewsMode } from '../notifications.routes'
import { ArticleReader } from '../public/article-reader'
import { HotPursuit } from '../public/hot-pursuit'
import { Announcements, SectorNewsList } from '../public/sector-news'
import type { TrendingNewsEntry } from '../public/trending-news'

/** With this corporate-data mode there is no news about single scrips. */
const sectorsOnly = 1

/** News of the markets: what is talked about, by sector, and the companies' announcements. */
export class MarketNewsPage extends Screen {
  readonly quotes = quotesOf(this)
  readonly reader = new ArticleReader()
  readonly hotPursuit = new HotPursuit(this.reader)
  readonly sectorNews = new SectorNewsList(this.reader)
  readonly announcements = new Announcements()
  readonly hasHotPursuit = g.CMOTMode !== sectorsOnly
  statusMode: NewsMode = this.hasHotPursuit ? 'HotPursuit' : 'News'

  onCreate() {
    AnalyticsService.setVisitedScreen('MARKET NEWS', 'MARKET_NEWS')
    this.observe(() => this.hotPursuit.scripKeys, this.follow)
    keepToday(this, this.beginDay)
  }

  onWillEnter() {
    this.follow()
    this.eventChanged(this.statusMode)
  }

  private async beginDay() {
    if (this.statusMode === 'HotPursuit') await this.hotPursuit.enter()
  }

  private follow() {
    this.quotes.want('touchline', this.hasHotPursuit ? this.hotPursuit.scripKeys : [])
  }

  /** A list that is there already is shown as it is. */
  eventChanged(mode: NewsMode) {
    this.statusMode = mode
    if (mode === 'HotPursuit') void this.hotPursuit.enter()
    else if (mode === 'News') void this.sectorNews.load()
    else void this.announcements.list.load()
  }

  searchNews() {
    newsSearch.go(this)
  }

  scripInfo({ scripKey }: TrendingNewsEntry) {
    return withScrip(this, rowOfKey(scripKey), openQuote)
  }
}
