import { CommonMethods } from '@/core/common'
import type { WatchlistProfile, WatchlistScripEntry } from '@/core/records'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { tenantKey } from './gateway'
import { eachOnce, numberedAfter, without, type ListToSave, type ScripOfList } from './watchlist-document'
import { asEntry } from './watchlist-store'

// A guest has nothing on the gateway: his lists live on the phone alone.

function storageKey() {
  g.guestUserWatchlistProfileKey = `${g.User.userId}_${g.ComId}_WATCHLIST`
  return g.guestUserWatchlistProfileKey
}

export const guestLists = async () =>
  (await LocalStorageService.getItem<WatchlistProfile[]>(storageKey())) ?? []

async function storeList(lists: WatchlistProfile[], changed: WatchlistProfile) {
  const others = lists.filter((list) => list.id !== changed.id)
  const at = lists.findIndex((list) => list.id === changed.id)
  await LocalStorageService.setItem(storageKey(), others.toSpliced(at < 0 ? others.length : at, 0, changed))
  g.User.watchlistProfile.set(changed.id, changed)
}

/** False when there is no such list. */
async function changeList(id: string, change: (list: WatchlistProfile) => Partial<WatchlistProfile>) {
  const lists = await guestLists()
  const list = lists.find((entry) => entry.id === id)
  if (!list) return false
  await storeList(lists, { ...list, ...change(list) })
  return true
}

export const renameGuestList = (id: string, name: string) =>
  changeList(id, () => ({ sWatchListName: name.toUpperCase() }))

export const deleteGuestScrips = (id: string, scrips: readonly ScripOfList[]) =>
  changeList(id, (list) => ({ scrips: without(list.scrips, scrips) }))

export const replaceGuestScrips = (id: string, scrips: readonly ScripOfList[]) =>
  changeList(id, () => ({ scrips: scrips.map(guestEntry) }))

export async function deleteGuestList(id: string) {
  const lists = await guestLists()
  const others = lists.filter((list) => list.id !== id)
  await LocalStorageService.setItem(storageKey(), others)
  g.User.watchlistProfile.delete(id)
  return others.length < lists.length
}

/** Adds the scrips to a list, or makes a list of them. */
export async function saveGuestScrips(
  list: ListToSave,
  scrips: readonly WatchlistScripEntry[],
  scripsToDrop: readonly ScripOfList[],
) {
  const lists = await guestLists()
  const stored = list.nWatchListId
    ? lists.find((entry) => entry.id === String(list.nWatchListId))
    : newList(list)
  if (!stored) return false
  const added = numberedAfter(stored.scrips, scrips.map(guestEntry))
  const changed = { ...stored, scrips: eachOnce([...without(stored.scrips, scripsToDrop), ...added]) }
  await storeList(lists, changed)
  g.userSelectedWatchlist = asEntry(changed)
  return true
}

const newList = (list: ListToSave): WatchlistProfile => ({
  id: String(CommonMethods.getWatchlistId()),
  sWatchListName: list.sWatchListName,
  bIsPrivate: list.bIsPrivate,
  bIsDefault: list.bIsDefault,
  _version: 1,
  sUserId: list.sCreatedBy,
  sTenantId: tenantKey(),
  sSettings: null,
  scrips: [],
})

const guestEntry = ({ nWatchListId: _list, sCreatedBy: _owner, ...entry }: ScripOfList) => ({
  ...entry,
  sSettings: null,
})
