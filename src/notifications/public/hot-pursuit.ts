import { logError } from '@/core/log'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import type { Loaded } from '@/ui/components'
import { loadEventScrips } from '@/watchlist/public/event-scrips'
import type { ArticleReader } from './article-reader'
import {
  holdingArticles,
  holdingCards,
  loadHoldingCards,
  loadMoreCards,
  type HoldingNewsCard,
} from './holding-news'
import { hasTodaysNews, loadTrendingNews, trendingNews, type TrendingNewsEntry } from './trending-news'

/** News of the client's holdings, and the scrips that are in the news. All screens with news share both lists. */
export class HotPursuit extends Model {
  /** The card in view. */
  slide = 0
  /** The cards that have been in view. */
  private readonly seen = new Set<string>()
  private state: Loaded<true> = { state: 'loading' }
  /** The first cards may still come, so a screen can keep room for them. */
  awaitsCards = true
  /** Scrips without an article, left out until the screen is entered again. */
  private silent: string[] = []

  constructor(private readonly reader: ArticleReader) {
    super()
  }

  get cardNews() {
    return holdingCards()
  }

  /** The scrips with market events. */
  get whatshotlist() {
    return g.EventListScrip
  }

  get trendingScrips(): Loaded<TrendingNewsEntry[]> {
    const entries = trendingNews().filter(({ scripKey }) => !this.silent.includes(String(scripKey)))
    return this.state.state === 'ready'
      ? { state: 'ready', data: entries }
      : { ...this.state, data: entries.length ? entries : undefined }
  }

  /** All scrips whose prices are shown. */
  get scripKeys() {
    return [...trendingNews().map(({ scripKey }) => scripKey), ...this.whatshotlist.map((s) => s.scripDet)]
  }

  /** Loads what no screen has loaded today. */
  async enter() {
    this.silent = []
    if (!hasTodaysNews()) return this.load()
    this.state = { state: 'ready', data: true }
    await this.loadCards(!this.cardNews.length)
  }

  private async loadCards(isAnew = true) {
    if (isAnew) await loadHoldingCards()
    this.awaitsCards = false
    // Only after the holdings, which mark the scrips. An article can do without "Don't miss out".
    await loadEventScrips().catch((error: unknown) => logError('MarketNewsPage', 'loadCards', error))
  }

  /** Loads everything anew. What is known shows meanwhile. */
  async load() {
    void this.loadCards()
    this.state = { state: 'loading' }
    try {
      await loadTrendingNews()
      this.state = { state: 'ready', data: true }
    } catch (error) {
      logError('MarketNewsPage', 'getHotpursuitData', error)
      this.state = { state: 'failed', reason: 'The news could not be loaded.' }
    }
  }

  /**
   * Further holdings get their cards as the client goes on. New cards may also come before the one in view, which then
   * has another index.
   */
  slideChanged(index: number) {
    this.slide = index
    const { ISIN = '' } = this.cardNews[index] ?? {}
    if (this.seen.has(ISIN)) return
    this.seen.add(ISIN)
    void loadMoreCards()
  }

  showdetailsCardNews(card: HoldingNewsCard) {
    this.reader.open(card, holdingArticles(), 'Capital Market News')
  }

  async showdetailsNews({ scripKey, Heading }: TrendingNewsEntry) {
    const options = { heading: Heading, credit: 'Powered by Capital Market' }
    if (!(await this.reader.openScrip(scripKey, options))) this.silent.push(String(scripKey))
  }
}
