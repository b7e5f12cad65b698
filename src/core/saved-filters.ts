import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'

interface SavedFilter<Filter> {
  filterId: string
  filter: Filter
}

/** Reads and writes run one at a time: two screens may share a key, and overlapping writes would lose one. */
let queue: Promise<unknown> = Promise.resolve()
function inTurn<T>(work: () => Promise<T>) {
  const done = queue.then(work)
  queue = done.catch(() => undefined)
  return done
}

/** Unreadable data counts as no filters, so that the list still opens. */
async function readAll<Filter>(key: string): Promise<(SavedFilter<Filter> | null)[]> {
  const text = await LocalStorageService.getItem<string>(key)
  try {
    const records: unknown = JSON.parse(text ?? '[]')
    return Array.isArray(records) ? (records as SavedFilter<Filter>[]) : []
  } catch {
    return []
  }
}

/**
 * The sort and filter choices that are kept on the device. One storage key holds a `{ filterId, filter }` record for
 * every user, and each call touches only the record of the user who is signed in when it is made. Pass `list` where
 * a user has a separate choice for each of several lists.
 *
 *     const saved = savedFilters<HoldingsFilter>(c.LOCAL_STORAGE_HOLDINGS_FILTER)
 */
export function savedFilters<Filter>(key: string) {
  const idOf = (list?: string | number) => (list === undefined ? g.User.userId : `${g.User.userId}_${list}`)

  function replace(filterId: string, records: SavedFilter<Filter>[]) {
    return inTurn(async () => {
      const others = (await readAll<Filter>(key)).filter((record) => record?.filterId !== filterId)
      await LocalStorageService.setObject(key, [...others, ...records])
    })
  }

  return {
    async read(list?: string | number): Promise<Filter | undefined> {
      const filterId = idOf(list)
      const records = await inTurn(() => readAll<Filter>(key))
      return records.find((record) => record?.filterId === filterId)?.filter ?? undefined
    },
    /** The record saved last stands last. */
    save(filter: Filter, list?: string | number) {
      const filterId = idOf(list)
      return replace(filterId, [{ filterId, filter }])
    },
    clear: (list?: string | number) => replace(idOf(list), []),
  }
}
