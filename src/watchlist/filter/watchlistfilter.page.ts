import type { WatchlistProfileEntry } from '@/core/records'
import { Screen } from '@/core/screen'
import { back } from '@/ui/stack'
import type { FilterFlag } from './filter-kinds'
import { dropChoice, noChoice, readChoice, saveChoice } from './saved-filters'
import type { Direction, SortKey } from './sorting'

export interface FilterParams {
  /** The list to sort and filter. */
  profile: WatchlistProfileEntry
}

/** Sort and filter as a full screen. The watchlist reads the saved choice when the user returns to it. */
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

  /** Clears the choice of this list only. */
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
