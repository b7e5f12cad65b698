import { checkmarkCircleOutline, ellipseOutline } from 'ionicons/icons'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { Tour } from '@/core/tour'
import { quotesOf } from '@/feed'
import { loadIndexMaster, segmentOf } from '@/scrips/public/index-master'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { isScreenCovered, menu } from '@/ui/overlays'
import { favouriteIndices, loadFavouriteIndices } from '../public/favourite-indices'
import { followIndices, localIndex, type IndexRow, type LocalIndex } from '../public/index-row'
import { indexKeyOf } from '../public/open-index'
import { groupsOf, loadWorldIndices } from '../public/world-indices'
import { quotesOfAll } from '../shared/all-quotes'
import { IndexSort, type SortFigures } from '../shared/index-sort'

export type IndexTab = 'FAVOURITES' | 'LOCAL' | 'GLOBAL'

const figuresOf = ({ sIndexDesc, LTP, percentage }: IndexRow): SortFigures => ({
  name: sIndexDesc,
  price: Number(LTP) || 0,
  percentage: Number(percentage) || 0,
})

const keysOf = (rows: readonly IndexRow[]) => rows.flatMap((row) => (row.Global ? [] : indexKeyOf(row)))

/** The user's favourite indices, those of an Indian exchange, or those of the world. */
export class IndexViewPage extends Screen {
  private readonly quotes = quotesOf(this)
  readonly tabs = [
    { value: 'FAVOURITES' as const, text: 'My Favourites' },
    { value: 'LOCAL' as const, text: 'Local' },
    ...(g.CMOTMode ? [{ value: 'GLOBAL' as const, text: 'World' }] : []),
  ]
  selectedTab: IndexTab = 'FAVOURITES'
  currentExchange = ''
  /** The indices of the selected tab, in the order in which they are shown. */
  indices: Loaded<IndexRow[]> = loading()
  /** Those of all exchanges. */
  private localIndices: LocalIndex[] = []
  /** The indices whose prices are live. Others have none, or those of an earlier visit. */
  private live = new Set<string>()
  private turn = 0
  readonly sort = new IndexSort(() => this.indices.data && this.show(this.indices.data))
  readonly tour = new Tour('indexview', [{ id: 'btnIndex', text: 'To view Index details' }], {
    canStart: () =>
      this.lifespan.phase === 'shown' &&
      this.selectedTab === 'FAVOURITES' &&
      !!this.indices.data?.length &&
      !isScreenCovered(),
  })

  onCreate() {
    void AnalyticsService.setVisitedScreen('Indices', 'INDEX_VIEW')
    this.observe(favouriteIndices, () => this.selectedTab === 'FAVOURITES' && this.load())
  }

  async onWillEnter() {
    await this.load()
    this.after(500, this.tour.startUserJourney)
  }

  onWillLeave() {
    // A sort that still waits for quotes is done on the return.
    this.turn++
    this.live.clear()
    this.tour.end()
  }

  onBack() {
    return this.tour.end()
  }

  tabSelection(tab: IndexTab) {
    this.selectedTab = tab
    this.sort.clearFilter()
    this.indices = loading()
    this.follow([])
    return this.load()
  }

  async load() {
    const turn = ++this.turn
    this.indices = loading(this.indices)
    try {
      const rows = await this.rowsOf(this.selectedTab)
      if (turn === this.turn) await this.show(this.sort.sorted(rows, figuresOf))
    } catch (error) {
      if (turn === this.turn) this.indices = failed('Indices could not be loaded.', this.indices)()
      throw error
    }
  }

  private async rowsOf(tab: IndexTab): Promise<IndexRow[]> {
    if (tab === 'FAVOURITES') return loadFavouriteIndices()
    if (tab === 'GLOBAL') return (await loadWorldIndices()).flatMap(({ value }) => value)
    if (!this.localIndices.length)
      this.localIndices = (await loadIndexMaster()).map((row) =>
        localIndex({ ...row, nMarketSegmentId: segmentOf(row) }),
      )
    this.currentExchange ||= g.lstIndicesExchange[0] ?? ''
    return this.localIndices.filter(({ Exchange }) => Exchange === this.currentExchange)
  }

  /**
   * A sort by price first waits for the quotes of those that had no live price. It sorts a copy: the favourites are one
   * list for all screens, and are stored in its order.
   */
  private async show(rows: readonly IndexRow[]) {
    const turn = ++this.turn
    if (this.sort.isByPrice) {
      const missing = keysOf(rows.filter(({ LTP }) => !Number(LTP))).concat(
        keysOf(rows).filter((key) => !this.live.has(String(key))),
      )
      this.indices = loading(ready([...rows]))
      this.follow(this.indices.data!)
      await quotesOfAll(missing)
      if (turn !== this.turn) return
    }
    this.indices = ready(this.sort.sorted(rows, figuresOf))
    this.follow(this.indices.data!)
  }

  private follow(rows: readonly IndexRow[]) {
    followIndices(this.quotes, rows)
    this.live = new Set(keysOf(rows).map(String))
  }

  /** The indices of the world by country, in the order of their first index. */
  get globalIndices() {
    return groupsOf((this.indices.data ?? []).filter((row) => row.Global))
  }

  async selectPopup(tap: Event) {
    const exchanges = g.lstIndicesExchange.map((name) => ({
      text: name,
      value: name,
      icon: name === this.currentExchange ? checkmarkCircleOutline : ellipseOutline,
    }))
    const chosen = await menu(tap, exchanges)
    if (chosen) await this.exchangeSelect(chosen)
  }

  exchangeSelect(name: string) {
    this.currentExchange = name
    return this.load()
  }
}
