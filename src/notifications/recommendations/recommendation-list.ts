import { markRaw } from 'vue'
import { toastservice } from '@/core/dialogs'
import { Model } from '@/core/screen'
import type { RecommendationRow } from '@/services'
import { getRecommendations, recommendationsPerPage } from '@/services/events/recommendations'
import { keyOfRow, keyOfScrip, lookUpScrips } from '@/services/scrips'
import { paged, type Page, type Paged } from '@/ui/components'
import { RecoFilter } from './reco-filter'
import { recommendationOf, type Recommendation } from './recommendation'

/** What one pass through the pages has brought so far. */
interface Tally {
  /** As many as the gateway has on all pages. */
  total: number
  received: number
  /** Those whose scrip can't be traded any more. They are not shown. */
  dropped: number
  begunAt: number
  pages: number
  /** The first reading goes on to this page. */
  firstUpTo: number
}

const noTally = (firstUpTo = 1): Tally => ({
  total: 0,
  received: 0,
  dropped: 0,
  begunAt: Date.now(),
  pages: 0,
  firstUpTo,
})

/** The broker closes calls during the day, and not every phone hears of it by a push message. */
const freshMilliseconds = 300_000

/** Each scrip once. Carts have none. */
const scripRows = (rows: readonly RecommendationRow[]) => [
  ...new Map(rows.filter(({ nToken }) => Number(nToken)).map((row) => [keyOfRow(row), row])).values(),
]

/** The broker's recommendations, the latest first. */
export class RecommendationList extends Model {
  private tally = noTally()
  /** As many as there are on all pages, without those dropped so far. */
  private available = 0
  readonly filter: RecoFilter
  readonly pages: Paged<Recommendation>

  constructor() {
    super()
    this.filter = new RecoFilter(() => this.pages.rows)
    this.pages = paged<Recommendation>({
      id: ({ id }) => id,
      read: this.read,
      show: (rows) => rows.filter(this.filter.accepts),
    })
  }

  /** All that there are, or those that the filter leaves. Unknown until a page has arrived. */
  get recoCount() {
    const { isLoaded, rows, shown } = this.pages
    if (!isLoaded) return undefined
    if (this.filter.isFilterApply) return shown.length
    return rows.length && Math.max(this.available, rows.length)
  }

  /** Of the rows on show, for their live prices. */
  get scripRecoKeys() {
    return this.pages.rows.flatMap(({ scrip }) => scrip?.scripDet ?? [])
  }

  isOld() {
    return Date.now() - this.tally.begunAt > freshMilliseconds
  }

  /** Starts again with the latest ones. */
  refresh() {
    this.tally = noTally()
    return this.pages.refresh()
  }

  /** Reads all again that has been loaded, in one go: the user keeps their place in the list. */
  renew() {
    const { pages, firstUpTo } = this.tally
    this.tally = noTally(Math.max(pages, firstUpTo))
    return this.pages.refresh()
  }

  private async read(): Promise<Page<Recommendation>> {
    const { tally } = this
    const received: RecommendationRow[] = []
    let { pages } = tally
    let latest
    do {
      latest = await getRecommendations(++pages)
      received.push(...latest)
    } while (latest.length && pages < tally.firstUpTo)
    const scrips = await this.scripsOf(received)
    const rows = received.flatMap((row) => recommendationOf(row, scrips.get(keyOfRow(row))) ?? [])
    tally.total = Number(received[0]?.nTotalNoRecords) || tally.total
    tally.pages = pages
    tally.received += received.length
    tally.dropped += received.length - rows.length
    if (tally === this.tally) this.available = tally.total - tally.dropped
    const isLast = tally.total ? tally.received >= tally.total : latest.length < recommendationsPerPage
    return { rows: rows.map((row) => markRaw(row)), isLast: !latest.length || isLast }
  }

  private async scripsOf(rows: readonly RecommendationRow[]) {
    try {
      const found = await lookUpScrips(scripRows(rows))
      return new Map(found.map((scrip) => [keyOfScrip(scrip), scrip]))
    } catch (error) {
      toastservice.showAtBottom('Unable to get scrip details.')
      throw error
    }
  }
}
