import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { safely } from '@/core/screen'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { loadIndexMaster, segmentOf } from '@/scrips/public/index-master'
import { isSameIndex, localIndex, type IndexRow } from './index-row'
import { loadWorldIndices } from './world-indices'

const places = 9

/** A new client's favourites. They can't be removed. */
const defaults = [
  { segment: c.C_V_NSE_CASH, token: '26000' },
  { segment: c.C_V_BSE_CASH, token: '19000' },
]
const isDefault = (row: IndexRow) =>
  !row.Global &&
  defaults.some(
    ({ segment, token }) => Number(row.nMarketSegmentId) === segment && String(row.nToken) === token,
  )

/** The favourites as all screens show them, in the order in which they were added. Call `loadFavouriteIndices` first. */
export const favouriteIndices = () => g.User.favouriteIndices

export const isFavouriteIndex = (index: IndexRow) => favouriteIndices().some((row) => isSameIndex(row, index))

/**
 * Reads the client's favourites once per login. Never sort the list that it returns: its order is stored. Rejects when
 * they can't be read; they are unknown then, not empty.
 */
export async function loadFavouriteIndices(): Promise<IndexRow[]> {
  const { User } = g
  if (!User.favouriteIndices.length) {
    const rows = (await storedFavourites()) ?? (await defaultFavourites())
    // Screens load again when the list is replaced, so replacing an empty one by an empty one would never end.
    if (User === g.User && rows.length && !User.favouriteIndices.length) User.favouriteIndices = rows
  }
  if (favouriteIndices().some((row) => row.Global))
    void safely('favouriteIndices', 'refreshWorldFavourites', undefined, refreshWorldFavourites)
  return favouriteIndices()
}

/** Adds an index to the favourites or removes it. Rejects, and changes nothing, when they can't be read. */
export async function toggleFavouriteIndex(index: IndexRow) {
  const { User } = g
  const favourites = await loadFavouriteIndices()
  if (User !== g.User) return
  if (isFavouriteIndex(index)) {
    if (isDefault(index)) return toastservice.showAtBottom(`${index.sIndexDesc} is a default Index!`)
    User.favouriteIndices = favourites.filter((row) => !isSameIndex(row, index))
    if (index.Global) User.isGlobal = true
  } else {
    if (favourites.length >= places)
      return toastservice.showAtBottom(
        `You can add only ${places} Indices to markets main page. Please remove some before adding a new one`,
      )
    User.favouriteIndices = [...favourites, { ...index }]
  }
  await storeFavourites()
}

const userKey = () => `${c.LOCAL_STORAGE_FAVOURITE_INDICES}_${g.User.userId}`

const storeFavourites = () =>
  LocalStorageService.setObject(userKey(), {
    allowedSegment: g.User.viewAllowed,
    details: favouriteIndices().map((row) => ({ ...row, Favourite: true })),
  })

/** The stored favourites that the client may see; nothing when none were ever stored. */
async function storedFavourites() {
  const own = await read(userKey())
  // Older versions stored one list for all users of the phone.
  const details = own ?? (await read(c.LOCAL_STORAGE_FAVOURITE_INDICES))
  if (own) await LocalStorageService.remove(c.LOCAL_STORAGE_FAVOURITE_INDICES)
  const rows = details
    ?.filter((row) => row.Global || CommonMethods.isMktDataAllowed(row.nMarketSegmentId))
    .map((row) => (row.Global ? row : localIndex(row, row.Date)))
  return rows?.filter((row, place) => rows.findIndex((other) => isSameIndex(other, row)) === place)
}

async function read(key: string) {
  const text = await LocalStorageService.getItem<string>(key)
  if (!text) return undefined
  try {
    return (JSON.parse(text) as { details?: IndexRow[] } | null)?.details
  } catch {
    // A damaged list would otherwise keep the client from ever having favourites again.
    return undefined
  }
}

async function defaultFavourites() {
  const master = await loadIndexMaster()
  // A gateway that fails lists no indices. A favourite added then would be stored without the defaults.
  if (!master.length && defaults.some(({ segment }) => CommonMethods.isMktDataAllowed(segment)))
    throw new Error('The list of indices is missing.')
  return defaults.flatMap(({ segment, token }) => {
    const row = master.find((one) => segmentOf(one) === segment && String(one.nToken) === token)
    return row ? [localIndex({ ...row, nMarketSegmentId: segment })] : []
  })
}

/** World indices have no live prices, so their favourites take those of the world list. */
async function refreshWorldFavourites() {
  const { User } = g
  const world = (await loadWorldIndices()).flatMap((group) => group.value)
  if (User !== g.User) return
  for (const row of favouriteIndices()) {
    const now = row.Global && world.find((one) => isSameIndex(one, row))
    if (now) Object.assign(row, now)
  }
  await storeFavourites()
}
