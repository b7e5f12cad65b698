import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { quotesOf } from '@/feed'
import { openQuote } from '@/scripinfo/public/open-quote'
import { withScrip } from '@/scrips/public/with-scrip'
import { rowOfKey } from '@/services/scrips'
import { loading, ready, type Loaded } from '@/ui/components'
import { matching } from '@/ui/components/filters/matching'
import { newsSearch } from '../notifications.routes'
import { ArticleReader } from '../public/article-reader'
import { holdingArticles, holdingCards, type HoldingNewsCard } from '../public/holding-news'
import { readSectorNews, type SectorNewsItem } from '../public/sector-news'
import { trendingNews, type TrendingNewsEntry } from '../public/trending-news'

/** Searches the news that the screen before had on show. */
export class MarketnewsLookupPage extends Screen {
  private readonly searched = newsSearch.take()
  readonly statusMode = this.searched?.statusMode ?? 'HotPursuit'
  readonly quotes = quotesOf(this)
  readonly reader = new ArticleReader()
  searchTextNews = ''
  /** The announcement that is unfolded; "" for none. */
  private unfolded = ''

  onCreate() {
    this.observe(() => this.scripKeys, this.follow)
    this.follow()
  }

  private get scripKeys() {
    if (this.statusMode !== 'HotPursuit') return []
    return [...trendingNews().map(({ scripKey }) => scripKey), ...this.whatshotlist.map((s) => s.scripDet)]
  }

  private follow() {
    this.quotes.want('touchline', this.scripKeys)
  }

  /** The scrips with market events, which stand beside an article about a scrip. */
  get whatshotlist() {
    return this.statusMode === 'HotPursuit' ? g.EventListScrip : []
  }

  get filterHoldingList() {
    return this.statusMode === 'HotPursuit' ? this.matches(holdingCards(), ({ Heading }) => Heading) : []
  }

  /** By headline, or when none matches by symbol. */
  get filterTrendList() {
    if (this.statusMode !== 'HotPursuit') return []
    const byHeading = this.matches(trendingNews(), ({ Heading }) => Heading)
    return byHeading.length ? byHeading : this.matches(trendingNews(), ({ symbol }) => symbol)
  }

  get newsSearchData() {
    if (this.statusMode !== 'News') return []
    return this.matches(this.searched?.sectorNews.news.rows ?? [], ({ Heading }) => Heading)
  }

  get tempAnnouncementData() {
    if (this.statusMode !== 'Announcement') return []
    return this.matches(this.searched?.announcements.list.rows ?? [], ({ Caption }) => Caption)
  }

  get showNoDataFound() {
    return (
      this.searchTextNews.trim() !== '' &&
      ![this.filterHoldingList, this.filterTrendList, this.newsSearchData, this.tempAnnouncementData].some(
        ({ length }) => length,
      )
    )
  }

  /** Before the lists are there, nobody can say that nothing matches. */
  get lists(): Loaded<unknown> {
    if (!this.searched) return ready(true)
    const { hotPursuit, sectorNews, announcements } = this.searched
    if (this.statusMode === 'HotPursuit')
      return hotPursuit.awaitsCards && !hotPursuit.cardNews.length ? loading() : hotPursuit.trendingScrips
    if (this.statusMode === 'News' && !sectorNews.chosen) return sectorNews.sectors
    const { isLoaded, failed } = this.statusMode === 'News' ? sectorNews.news : announcements.list
    if (isLoaded) return ready(true)
    return failed ? { state: 'failed', reason: 'The news could not be loaded.' } : loading()
  }

  private matches<Item>(items: readonly Item[], textOf: (item: Item) => string) {
    return matching(items, this.searchTextNews, textOf)
  }

  showdetailsCardNews(card: HoldingNewsCard) {
    this.reader.open(card, holdingArticles(), 'Capital Market News')
  }

  /** A scrip without an article stays listed: a later tap asks again. */
  showdetailsNews({ scripKey, Heading }: TrendingNewsEntry) {
    return this.reader.openScrip(scripKey, { heading: Heading, credit: 'Powered by Capital Market' })
  }

  showSectorDescription(item: SectorNewsItem) {
    return readSectorNews(this.reader, item)
  }

  isUnfolded(id: string) {
    return this.unfolded === id
  }

  showAnnouncement(id: string) {
    this.unfolded = this.unfolded === id ? '' : id
  }

  scripInfo({ scripKey }: TrendingNewsEntry) {
    return withScrip(this, rowOfKey(scripKey), openQuote)
  }
}
