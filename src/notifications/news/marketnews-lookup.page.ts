import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { quotesOf } from '@/feed'
import { openQuote } from '@/scripinfo/public/open-quote'
import { withScrip } from '@/scrips/public/with-scrip'
import { rowOfKey } from '@/services/scrips'
import { matching } from '@/ui/components/filters/matching'
import { newsSearch } from '../notifications.routes'
import { ArticleReader } from '../public/article-reader'
import { holdingArticles, holdingCards, type HoldingNewsCard } from '../public/holding-news'
import { readSectorNews, type SectorNewsItem } from '../public/sector-news'
import { trendingNews, type TrendingNewsEntry } from '../public/trending-news'

/** Searches the news that the screen before had on show. */
export class MarketnewsLookupPage extends Screen {
  private readonly searched = newsSearch.take() ?? { mode: 'HotPursuit' }
  readonly statusMode = this.searched.mode
  readonly quotes = quotesOf(this)
  readonly reader = new ArticleReader()
  searchTextNews = ''
  /** The announcement that is unfolded; "" for none. */
  private unfolded = ''

  onCreate() {
    if (this.statusMode !== 'HotPursuit') return
    this.quotes.want('touchline', [
      ...trendingNews().map(({ scripKey }) => scripKey),
      ...this.whatshotlist.map(({ scripDet }) => scripDet),
    ])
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
    return this.matches(this.searched.sectorNews ?? [], ({ Heading }) => Heading)
  }

  get tempAnnouncementData() {
    if (this.statusMode !== 'Announcement') return []
    return this.matches(this.searched.announcements ?? [], ({ Caption }) => Caption)
  }

  get showNoDataFound() {
    return (
      this.searchTextNews.trim() !== '' &&
      ![this.filterHoldingList, this.filterTrendList, this.newsSearchData, this.tempAnnouncementData].some(
        ({ length }) => length,
      )
    )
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
