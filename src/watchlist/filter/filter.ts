import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { isSameList } from '../lists/kinds-of-list'
import type { WatchlistRow } from '../rows/watchlist-row'
import type { WatchlistPage } from '../screen/watchlist.page'
import { filtered, filterFlags, kindsIn, type FilterFlag } from './filter-kinds'
import { dropChoice, noChoice, readChoice, saveChoice, type FilterChoice } from './saved-filters'
import { sorted, type Direction, type SortKey } from './sorting'

const hasPrice = ({ tick }: WatchlistRow) => Number(tick.LTP) > 0
const countOf = ({ filter }: FilterChoice) => filterFlags.filter((flag) => filter[flag]).length
const isEmpty = (choice: FilterChoice) => !choice.sorting && !countOf(choice)
const copyOf = (choice: FilterChoice): FilterChoice => ({ ...choice, filter: { ...choice.filter } })

/** Sorts and filters the rows. The choice is saved per list, so a list opens as it was left. */
export class WatchlistFilter extends Model {
  /** The choice that the displayed rows follow. */
  applied = noChoice()
  /** The choice in the sheet, until it is applied. */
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

  /** The filters that the sheet offers for this list. */
  get offeredFlags() {
    return kindsIn(this.page.watchListScripts)
  }

  /** Applies the saved choice of the current list. Runs after each load and on re-entering the screen. */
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

  /** How many rows got their first price since the last sort by price, and so are out of place. */
  get newlyPriced() {
    return this.unpriced.filter(hasPrice).length
  }

  // The sheet

  /** Choosing the selected sort again removes it. */
  setSortType(key: SortKey, direction: Direction) {
    const isChosen = this.draft.sorting === key && this.draft.sortingType === direction
    this.draft.sorting = isChosen ? '' : key
    this.draft.sortingType = isChosen ? '' : direction
    this.isFilterApplied = true
  }

  setFilterType(flag: FilterFlag) {
    this.draft.filter[flag] = !this.draft.filter[flag]
    this.isFilterApplied = true
  }

  /** "Apply" */
  async goBack() {
    await this.save(this.draft).catch(() => {})
    this.page.sheets.showFilterPopup = false
  }

  /** "Clear". Also called after the user has reordered the list by hand. */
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
