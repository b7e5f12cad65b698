import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { filtered, filterFlags, kindsIn, type FilterFlag } from './filter-kinds'
import { isSameList } from './kinds-of-list'
import { dropChoice, noChoice, readChoice, saveChoice, type FilterChoice } from './saved-filters'
import { sorted, type Direction, type SortKey } from './sorting'
import type { WatchlistRow } from './watchlist-row'
import type { WatchlistPage } from './watchlist.page'

const hasPrice = ({ tick }: WatchlistRow) => Number(tick.LTP) > 0
const countOf = ({ filter }: FilterChoice) => filterFlags.filter((flag) => filter[flag]).length
const isEmpty = (choice: FilterChoice) => !choice.sorting && !countOf(choice)
const copyOf = (choice: FilterChoice): FilterChoice => ({ ...choice, filter: { ...choice.filter } })

/** Order and selection of the rows. Each list remembers its own, so it opens as it was left. */
export class WatchlistFilter extends Model {
  /** What the rows on show follow. */
  applied = noChoice()
  /** What the sheet shows; it holds only once it is applied. */
  draft = noChoice()
  /** The draft has changed. */
  isFilterApplied = false
  private unpriced: WatchlistRow[] = []

  constructor(private readonly page: WatchlistPage) {
    super()
  }

  get isFilterAvailable() {
    return !isEmpty(this.applied)
  }

  /** The filters in force, in the order in which they are offered. */
  get appliedFlags() {
    return filterFlags.filter((flag) => this.applied.filter[flag])
  }

  /** What the sheet offers for this list. */
  get offeredFlags() {
    return kindsIn(this.page.watchListScripts)
  }

  /** After each load, and when the screen comes back: the stored choice of the shown list. */
  async applySortingandFilter() {
    const id = this.page.selProfileId
    if (id === undefined) return
    const stored = await readChoice(id).catch(() => undefined)
    if (isSameList(id, this.page.selProfileId)) this.take({ ...noChoice(), ...stored })
  }

  private take(choice: FilterChoice) {
    this.applied = choice
    this.draft = copyOf(choice)
    this.isFilterApplied = false
    g.filterCount = countOf(choice) + (choice.sorting ? 1 : 0)
    this.arrange()
  }

  arrange() {
    const rows = filtered(this.page.watchListScripts, this.applied.filter)
    const inOverlay = this.page.overlay.row?.key
    this.page.filterWatchlistScripts = sorted(rows, this.applied.sorting, this.applied.sortingType)
    this.page.overlay.keepPlace(inOverlay)
    const isByPrice = ['ltp', 'netChngInRs'].includes(this.applied.sorting)
    this.unpriced = isByPrice ? rows.filter((row) => !hasPrice(row)) : []
  }

  /** Rows that have got their first price since: before, they had no place in an order by price. */
  get newlyPriced() {
    return this.unpriced.filter(hasPrice).length
  }

  // The sheet

  /** The chosen order once more takes it away. */
  setSortType(key: SortKey, direction: Direction) {
    const isChosen = this.draft.sorting === key && this.draft.sortingType === direction
    this.draft.sorting = isChosen ? '' : key
    this.draft.sortingType = isChosen ? '' : direction
    this.changed()
  }

  setFilterType(flag: FilterFlag) {
    this.draft.filter[flag] = !this.draft.filter[flag]
    this.changed()
  }

  /** "Apply" stands at the foot of the whole sheet. */
  private changed() {
    this.isFilterApplied = true
    this.page.sheets.filterStop = 'top'
  }

  /** "Apply" */
  async goBack() {
    await this.save(this.draft)
    this.page.sheets.showFilterPopup = false
  }

  /** "Clear", and what another screen asks for when it has put the list in order. */
  async clearFilter() {
    this.page.sheets.showFilterPopup = false
    await this.save(noChoice())
  }

  // The chips above the list

  removeFilter(flag: FilterFlag) {
    return this.save({ ...this.applied, filter: { ...this.applied.filter, [flag]: false } })
  }

  removeSort() {
    return this.save({ ...this.applied, sorting: '', sortingType: '' })
  }

  private async save(choice: FilterChoice) {
    const id = this.page.selProfileId
    if (id === undefined) return
    const complete = { ...copyOf(choice), filterCount: countOf(choice) }
    this.take(complete)
    await (isEmpty(complete) ? dropChoice(id) : saveChoice(id, complete))
  }
}
