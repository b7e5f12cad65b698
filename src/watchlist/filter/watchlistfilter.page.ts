import type { WatchlistProfileEntry } from '@/core/records'
import { Screen } from '@/core/screen'
import { back } from '@/ui/stack'
import type { FilterFlag } from '../screen/filter-kinds'
import { dropChoice, noChoice, readChoice, saveChoice } from '../screen/saved-filters'
import type { Direction, SortKey } from '../screen/sorting'

export interface FilterParams {
  /** The list whose order and filter are chosen. */
  profile: WatchlistProfileEntry
}

/** Order and filter of a list, on a screen of their own. The watchlist reads the choice when it comes back. */
export class WatchlistfilterPage extends Screen<FilterParams> {
  choice = noChoice()
  isFilterApplied = false

  async onWillEnter() {
    const stored = await readChoice(this.params.profile.nWatchListId)
    if (stored) this.choice = { ...noChoice(), ...stored }
  }

  setSortType(key: SortKey, direction: Direction) {
    Object.assign(this.choice, { sorting: key, sortingType: direction })
    this.isFilterApplied = true
  }

  setFilterType(flag: FilterFlag) {
    this.choice.filter[flag] = !this.choice.filter[flag]
    this.isFilterApplied = true
  }

  /** Of this list only. */
  async clearFilter() {
    this.choice = noChoice()
    this.isFilterApplied = false
    await dropChoice(this.params.profile.nWatchListId)
  }

  /** "Apply" */
  async goBack() {
    const filterCount = Object.values(this.choice.filter).filter(Boolean).length
    await saveChoice(this.params.profile.nWatchListId, { ...this.choice, filterCount })
    back()
  }
}
