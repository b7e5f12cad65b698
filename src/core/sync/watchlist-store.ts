import { ref } from 'vue'
import { SqliteService } from '@/core/database'
import type { WatchlistProfile } from '@/core/records'
import { g } from '@/core/state'
import { broker, readWatchlist, type ReceivedWatchlist } from './watchlist-document'

/** A second copy of the broker's lists: they are fetched only at start-up, and a logout discards `g.User`. */
const brokerLists = new Map<string, WatchlistProfile>()

const changes = ref(0)
/** Reactive. Grows with every change of a stored list: whoever has seen a lower number shows outdated lists. */
export const watchlistChanges = () => changes.value

export const listsOf = (owner: string) =>
  [...g.User.watchlistProfile.values()].filter((list) => list.sUserId === owner)

export function putList(list: WatchlistProfile) {
  if (list.sUserId === broker) brokerLists.set(list.id, list)
  g.User.watchlistProfile.set(list.id, list)
  changes.value++
}

export function dropList(id: string) {
  brokerLists.delete(id)
  g.User.watchlistProfile.delete(id)
  g.profileScrip.Remove(id)
  changes.value++
}

/** Stores a list that was changed elsewhere, and drops the scrips cached for its old version. */
export function replaceList(list: WatchlistProfile) {
  g.profileScrip.Remove(list.id)
  putList(list)
}

/**
 * Stores the lists of a sync and drops the deleted ones. `known` are the lists that were stored when it was requested. A
 * full sync need not name deleted lists, so those of `known` that it leaves out are dropped too.
 */
export function takeLists(received: ReceivedWatchlist[], known: WatchlistProfile[], isFull: boolean) {
  const lists = received.map(readWatchlist)
  if (isFull) for (const { id } of known) if (!lists.some((list) => list.id === id)) dropList(id)
  for (const list of lists) {
    const present = g.User.watchlistProfile.get(list.id)
    const hasChanged = present !== undefined && !known.includes(present)
    // The user's change is newer than the reply. A list that was there before is the gateway's, whatever its version.
    if (hasChanged && Number(present._version) > Number(list._version)) continue
    if (SqliteService.isDeleted(list)) dropList(list.id)
    else replaceList(list)
  }
  return lists
}

export function bringBackBrokerLists() {
  const lists = g.User.watchlistProfile
  for (const list of brokerLists.values()) if (!lists.has(list.id)) lists.set(list.id, list)
}

/** Converts a stored list to the record that the screens use. */
export const asEntry = (list: WatchlistProfile) => ({
  ...list,
  nWatchListId: list.id,
  sCreatedBy: list.sUserId,
  nTenantId: list.sTenantId,
})
