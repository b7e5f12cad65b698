import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import type { FilterFlags } from './filter-kinds'
import type { Direction, SortKey } from './sorting'

export interface FilterChoice {
  sorting: SortKey | ''
  sortingType: Direction | ''
  filter: FilterFlags
  /** How many filters are set. */
  filterCount?: number
}

/** The choice of one client for one list. */
interface SavedWatchlistFilter {
  filterId: string
  filter: FilterChoice
}

export const noChoice = (): FilterChoice => ({ sorting: '', sortingType: '', filter: {}, filterCount: 0 })

/** One entry of the phone's storage holds the choices of all clients, another one those of guests. */
const storageKey = () =>
  g.User.isGuestUser ? c.LOCAL_STORAGE_GUEST_WATCHLIST_FILTER : c.LOCAL_STORAGE_WATCHLIST_FILTER

const idOf = (listId: string | number) => `${g.User.userId}_${listId}`

/** What can't be read counts as none: a list must open whatever is stored. */
async function readAll(key = storageKey()): Promise<SavedWatchlistFilter[]> {
  const text = await LocalStorageService.getItem<string>(key)
  try {
    const entries = JSON.parse(text ?? '[]') as SavedWatchlistFilter[] | null
    return Array.isArray(entries) ? entries.filter((entry) => entry?.filterId && entry.filter) : []
  } catch {
    return []
  }
}

export const readChoice = async (listId: string | number) => {
  const id = idOf(listId)
  return (await readAll()).find(({ filterId }) => filterId === id)?.filter
}

/** The last change stands last. */
export function saveChoice(listId: string | number, filter: FilterChoice) {
  const entry = { filterId: idOf(listId), filter }
  return change((entries) => [...entries.filter(({ filterId }) => filterId !== entry.filterId), entry])
}

export function dropChoice(listId: string | number) {
  const id = idOf(listId)
  return change((entries) => entries.filter(({ filterId }) => filterId !== id))
}

let latest: Promise<unknown> = Promise.resolve()

/** One after the other, else two changes at a time would lose one. */
function change(work: (entries: SavedWatchlistFilter[]) => SavedWatchlistFilter[]) {
  const key = storageKey()
  const done = latest.then(async () => LocalStorageService.setObject(key, work(await readAll(key))))
  latest = done.catch(() => undefined)
  return done
}
