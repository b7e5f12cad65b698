import { AnalyticsService } from '@/core/log'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { constituentsLookup } from '@/scripmaster/scripmaster.routes'
import { CDSServicesProvider, glbEvtService, rowsOf } from '@/services'
import { path } from '@/services/gateway'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { quotesOfAll } from '../shared/all-quotes'
import { IndexSort, type SortFigures } from '../shared/index-sort'
import { constituentsOf, type Constituent } from './constituent'
import type { IndexviewdetailsPage } from './indexviewdetails.page'

export type ConstituentsView = 'list' | 'grid'

const figuresOf = ({ Symbol, tick }: Constituent): SortFigures => ({
  name: Symbol,
  price: tick.hasQuote ? Number(tick.LTP) : 0,
  percentage: tick.PercNetChangeRaw,
})

/** The shares of the index, as a list or as a heat map. */
export class IndexConstituents extends Model {
  /** In the order in which they are shown. */
  rows: Loaded<Constituent[]> = loading()
  indiceListGrid: ConstituentsView = 'list'
  /** The ids of the shares in view. */
  private inView: readonly (string | number)[] = []
  /** The quotes of all shares are on their way. */
  private isPricing = false
  private turn = 0
  readonly sort = new IndexSort(() => this.rows.data && this.show(this.rows.data))

  constructor(private readonly page: IndexviewdetailsPage) {
    super()
  }

  async load() {
    const { idexDetails, quotes } = this.page
    this.rows = loading(this.rows)
    if (!glbEvtService.hasEvents()) void glbEvtService.fetchEvents().catch(() => {})
    try {
      const reply = await CDSServicesProvider.getIndexConstituents(
        path`/${idexDetails.Exchange}/${idexDetails.sIndexDesc.toLowerCase()}/100`,
      )
      const rows = constituentsOf(rowsOf(reply), idexDetails.nMarketSegmentId, quotes)
      await this.show(this.sort.sorted(rows, figuresOf))
    } catch {
      // The client has logged why.
      this.rows = failed('The constituents could not be loaded.', this.rows)()
    }
  }

  /** A sort by price first asks for the quotes of all shares. Later ones move no rows. */
  private async show(rows: readonly Constituent[]) {
    const turn = ++this.turn
    if (this.sort.isByPrice) {
      this.rows = loading(ready([...rows]))
      this.isPricing = true
      const live = new Set(this.inView)
      this.subscribe()
      await quotesOfAll(rows.filter(({ id }) => !live.has(id)).map(({ key }) => key))
      if (turn !== this.turn) return
    }
    this.isPricing = false
    this.rows = ready(this.sort.sorted(rows, figuresOf))
    this.subscribe()
  }

  /** Only the shares in view have live prices. */
  follow(ids: readonly (string | number)[]) {
    this.inView = ids
    this.subscribe()
  }

  private subscribe() {
    if (this.page.indicedetails !== 'Constituents') return
    const seen = new Set(this.inView)
    const followed = (this.rows.data ?? []).filter(({ id }) => this.isPricing || seen.has(id))
    this.page.quotes.want(
      'touchline',
      followed.map(({ key }) => key),
    )
  }

  segmentChange(view: ConstituentsView) {
    this.indiceListGrid = view
    const { sIndexDesc: name } = this.page.idexDetails
    AnalyticsService.logActivities(`INDICES_${view.toUpperCase()}`, { name, userID: g.User.userId })
  }

  openIndexViewDetailLookup() {
    const rows = (this.rows.data ?? []).map((row) => row.asFound())
    constituentsLookup.go(rows, { data: this.page.idexDetails })
  }
}
