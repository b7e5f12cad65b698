/*
 * Keeps a guest's watchlists as one array in the phone's storage and carries each change over to
 * the lists in memory. A change waits for its turn, reads the array, writes it back whole and only
 * then updates memory, so a failed write leaves memory as it was. The changing functions resolve
 * with false when the list they are asked for doesn't exist.
 */
import { CommonMethods } from '@/core/common'
import type { WatchlistProfile, WatchlistScripEntry } from '@/core/records'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { tenantKey } from './gateway'
import { turns } from './turns'
import { eachOnce, numberedAfter, without, type ListToSave, type ScripOfList } from './watchlist-document'
import { asEntry, dropList, putList } from './watchlist-store'

// A guest's lists are stored only on the phone.

function storageKey() {
  // Worked out anew at each call, because user and tenant can change; user 98 of tenant 52 gets
  // "98_52_WATCHLIST". The key is also left in `g`.
  g.guestUserWatchlistProfileKey = `${g.User.userId}_${g.ComId}_WATCHLIST`
  return g.guestUserWatchlistProfileKey
}

export const guestLists = async () =>
  (await LocalStorageService.getItem<WatchlistProfile[]>(storageKey())) ?? []

/** All lists are stored under one key, so changes are queued; otherwise one would overwrite another. */
const inTurn = turns()
/**
 * The lists are read inside the turn, so that a change starts from the result of the one before
 * it.
 */
const withLists = (change: (lists: WatchlistProfile[]) => Promise<boolean>) =>
  inTurn(async () => change(await guestLists()))

async function storeList(lists: WatchlistProfile[], changed: WatchlistProfile) {
  const at = lists.findIndex((list) => list.id === changed.id)
  // A known list keeps its place. For a new one `at` is -1, and splicing at the end, where there
  // is nothing to remove, appends it.
  await LocalStorageService.setItem(storageKey(), lists.toSpliced(at < 0 ? lists.length : at, 1, changed))
  putList(changed)
}

/** False when there is no such list. */
const changeList = (id: string, change: (list: WatchlistProfile) => Partial<WatchlistProfile>) =>
  withLists(async (lists) => {
    const list = lists.find((entry) => entry.id === id)
    if (!list) return false
    // `change` returns only the fields that differ; the others are taken from the stored list.
    await storeList(lists, { ...list, ...change(list) })
    return true
  })

export const renameGuestList = (id: string, name: string) =>
  changeList(id, () => ({ sWatchListName: name.toUpperCase() }))

export const deleteGuestScrips = (id: string, scrips: readonly ScripOfList[]) =>
  changeList(id, (list) => ({ scrips: without(list.scrips, scrips) }))

export const replaceGuestScrips = (id: string, scrips: readonly ScripOfList[]) =>
  changeList(id, () => ({ scrips: scrips.map(guestEntry) }))

export const deleteGuestList = (id: string) =>
  withLists(async (lists) => {
    const others = lists.filter((list) => list.id !== id)
    await LocalStorageService.setItem(storageKey(), others)
    // Runs even if storage had no such list, so that memory doesn't keep one either.
    dropList(id)
    return others.length < lists.length
  })

/** Adds the scrips to a list, or creates a list with them. */
export const saveGuestScrips = (
  list: ListToSave,
  scrips: readonly WatchlistScripEntry[],
  scripsToDrop: readonly ScripOfList[],
) =>
  withLists(async (lists) => {
    const id = list.nWatchListId
    // Ids are stored as text, hence `String`. Without an id a new list is made; an id that isn't
    // found gives false rather than a new list.
    const stored = id ? lists.find((entry) => entry.id === String(id)) : newList(list)
    if (!stored) return false
    const given = scrips.map(guestEntry)
    const added = id ? numberedAfter(stored.scrips, given) : given
    // Dropping comes before adding, so a scrip that is in both arguments ends up in the list.
    const changed = { ...stored, scrips: eachOnce([...without(stored.scrips, scripsToDrop), ...added]) }
    await storeList(lists, changed)
    // The list just saved becomes the selected one.
    g.userSelectedWatchlist = asEntry(changed)
    return true
  })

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

/**
 * Takes the list's id and the creator out of the entry; the list itself carries its id and user.
 */
const guestEntry = ({ nWatchListId: _list, sCreatedBy: _owner, ...entry }: ScripOfList) => ({
  ...entry,
  sSettings: null,
})
