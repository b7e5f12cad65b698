import { logError } from '@/core/log'
import type { clsScripKey } from '@/core/records'
import { Model } from '@/core/screen'
import type { Loaded } from '@/ui/components'
import { newsOf, type ScripNewsItem } from './articles'

/** What the panel shows: an article of `newsOf`, or one that comes from elsewhere. */
export type Article = Pick<ScripNewsItem, 'Heading' | 'ArtText' | 'date'> & Partial<ScripNewsItem>

interface Request {
  /** Shown until the article has come. */
  heading: string
  find: () => Promise<Article | undefined>
  /** The other articles; a single article has no "Other News". */
  others?: () => readonly ScripNewsItem[]
}

/** The state of an `ArticlePanel`. A screen calls `open`, `openScrip` or `fetch`; the panel does the rest. */
export class ArticleReader extends Model {
  isOpen = false
  article: Loaded<Article> = { state: 'loading' }
  /** The heading of what is being loaded. */
  heading = ''
  /** The line that names the source of "Other News". */
  credit = ''
  /** "Don't miss out" shows all its scrips. */
  showMoreLessScrip = false
  /** The article is not about a scrip, and nothing follows it. */
  isAlone = false
  private among?: readonly ScripNewsItem[]
  private request?: Request
  /** Shows the article again that was read last. */
  private reopen?: () => void

  /** The other articles about the same company; undefined for an article that stands alone. */
  get otherNews() {
    const { data } = this.article
    return this.among?.filter(
      ({ SNo, CompanyCode }) => SNo !== data?.SNo && (!data || CompanyCode === data.CompanyCode),
    )
  }

  /** Shows one of several articles. The others of its company follow it. */
  open(article: Article, among?: readonly ScripNewsItem[], credit = '') {
    this.reopen = () => this.open(article, among, credit)
    this.request = undefined
    this.article = { state: 'ready', data: article }
    this.heading = article.Heading
    this.among = among
    this.isAlone = !among
    this.credit = credit
    this.isOpen = true
  }

  /** Shows one of the "Other News". */
  openOther(article: ScripNewsItem) {
    this.open(article, this.among, this.credit)
  }

  /**
   * Loads the news of a scrip and shows the latest. Resolves with false when there is none: the panel closes, or keeps
   * what it showed before.
   */
  async openScrip(
    key: clsScripKey,
    {
      heading = '',
      count = 5,
      credit = 'Capital Market News',
    }: { heading?: string; count?: number; credit?: string } = {},
  ) {
    let news: readonly ScripNewsItem[] = []
    const find = async () => {
      news = await newsOf(key, count)
      return news[0]
    }
    return this.load({ heading, find, others: () => news }, credit)
  }

  /** Loads an article that stands alone. */
  fetch(heading: string, find: () => Promise<Article | undefined>) {
    return this.load({ heading, find })
  }

  showmoreLess() {
    this.showMoreLessScrip = !this.showMoreLessScrip
  }

  /** Repeats what has failed. */
  retry() {
    return this.request && this.load(this.request, this.credit)
  }

  close() {
    this.isOpen = false
    this.request = undefined
    this.reopen = undefined
    this.showMoreLessScrip = false
  }

  private async load(request: Request, credit?: string) {
    Object.assign(this, { request, heading: request.heading, among: undefined, isOpen: true })
    this.article = { state: 'loading' }
    this.isAlone = !request.others
    try {
      const article = await request.find()
      if (!this.isFor(request)) return true
      if (article) this.open(article, request.others?.(), credit)
      else if (this.reopen) this.reopen()
      else this.close()
      return Boolean(article)
    } catch (error) {
      logError('ArticleReader', 'load', error)
      if (this.isFor(request)) this.article = { state: 'failed', reason: 'The news could not be loaded.' }
      return true
    }
  }

  /** The panel may have been closed, or have gone on to something else. */
  private isFor(request: Request) {
    return this.request?.find === request.find
  }
}
