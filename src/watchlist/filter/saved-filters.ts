import { clsConstants as c } from '@/core/constants'
import { savedFilters } from '@/core/saved-filters'
import { g } from '@/core/state'
import type { FilterFlags } from './filter-kinds'
import type { Direction, SortKey } from './sorting'

export interface FilterChoice {
  sorting: SortKey | ''
  sortingType: Direction | ''
  filter: FilterFlags
  /** How many filters are set. */
  filterCount?: number
}

export const noChoice = (): FilterChoice => ({ sorting: '', sortingType: '', filter: {}, filterCount: 0 })

/** Guests and clients have separate storage keys. */
const saved = () =>
  savedFilters<FilterChoice>(
    g.User.isGuestUser ? c.LOCAL_STORAGE_GUEST_WATCHLIST_FILTER : c.LOCAL_STORAGE_WATCHLIST_FILTER,
  )

export const readChoice = (listId: string | number) => saved().read(listId)
export const saveChoice = (listId: string | number, choice: FilterChoice) => saved().save(choice, listId)
export const dropChoice = (listId: string | number) => saved().clear(listId)
