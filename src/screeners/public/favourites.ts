import { clsConstants as c } from '@/core/constants'
import { rows } from '@/core/kinds'
import { logError } from '@/core/log'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import type { ScreenerGroupRow } from '@/services/records'
import { screenerGroup } from '@/services/records/screeners'
import { loadScanList } from './scan-list'

const MOST = 9
const FEWEST = 5

type User = typeof g.User

/** Each user of the phone has a list of his own. */
const keyOf = (user: User) => `${c.LOCAL_STORAGE_FAVOURITE_SCREENERS}_${user.userId}`

/** Text that can't be read counts as an empty list, else the star would never work again. */
async function stored(user: User): Promise<ScreenerGroupRow[]> {
  const text = await LocalStorageService.getItem<string>(keyOf(user))
  try {
    return rows(screenerGroup)(JSON.parse(text || '[]'))
  } catch (error) {
    logError('favourites', 'stored', error)
    return []
  }
}

async function store(user: User, rows: ScreenerGroupRow[]) {
  await LocalStorageService.setObject(keyOf(user), rows)
  user.favouriteScreeners = rows
}

/** Reading and writing take turns, so that a second tap works on what the first one left. */
let turns: Promise<unknown> = Promise.resolve()
function inTurn<T>(work: (user: User) => Promise<T>): Promise<T> {
  const { User } = g
  const turn = turns.then(() => work(User))
  turns = turn.catch(() => {})
  return turn
}

const favourite = (group: ScreenerGroupRow): ScreenerGroupRow => ({ ...group, Favourite: true })
const hasNameOf = (group: ScreenerGroupRow) => (row: ScreenerGroupRow) => row.GroupName === group.GroupName
const isSame = (group: ScreenerGroupRow) => (row: ScreenerGroupRow) =>
  hasNameOf(group)(row) && String(row.GroupId) === String(group.GroupId)

/** The user's favourites as last read. */
const current = () => g.User.favouriteScreeners

export const isFavourite = (group: ScreenerGroupRow) => current().some(isSame(group))

/** The user's favourites, in the order in which they were added. Rejects when the storage can't be read. */
export const readFavourites = () =>
  inTurn(async (user) => {
    if (!user.favouriteScreeners.length) user.favouriteScreeners = await stored(user)
    return user.favouriteScreeners
  })

/**
 * Adds the group to the favourites, or removes it. Returns why it was refused, or nothing. Rejects, with nothing
 * changed, when the storage fails.
 */
export const toggleFavourite = (group: ScreenerGroupRow) =>
  inTurn(async (user) => {
    const rows = await stored(user)
    const others = rows.filter((row) => !hasNameOf(group)(row))
    if (rows.some(isSame(group))) {
      // A shorter list is one that the markets home has not filled yet: it may shrink, as it may grow.
      if (rows.length === FEWEST) return 'There should be atleast 5 Screeners in My Favourite Screeners.'
      await store(user, others)
    } else {
      if (others.length >= MOST)
        return 'You can add only 9 Screeners to my favourite. Please remove some before adding a new one'
      await store(user, [...others, favourite(group)])
    }
  })

/**
 * The favourites for the markets home. A user with fewer than five gets all price-based groups beside his own. Rejects,
 * with nothing stored, when the groups or the storage can't be read.
 */
export async function fillFavourites() {
  if ((await readFavourites()).length >= FEWEST) return current()
  const groups = await loadScanList()
  return inTurn(async (user) => {
    const rows = await stored(user)
    if (rows.length >= FEWEST) return rows
    const missing = groups.filter((group) => group.Category === 'Price Based' && !rows.some(hasNameOf(group)))
    if (missing.length) {
      await store(user, [...rows, ...missing.map(favourite)])
      // An older form of the list, for everybody on the phone.
      await LocalStorageService.remove(c.LOCAL_STORAGE_FAVOURITE_SCREENERS)
    }
    return user.favouriteScreeners
  })
}
