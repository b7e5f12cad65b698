import { SqliteService } from '@/core/database'
import type { WatchlistProfile } from '@/core/records'
import { g } from '@/core/state'
import { broker, readWatchlist, type ReceivedWatchlist } from './watchlist-document'

/** The broker's lists are fetched at start-up only, but a session that ends takes its whole user record with it. */
const brokerLists = new Map<string, WatchlistProfile>()

export const listsOf = (owner: string) =>
  [...g.User.watchlistProfile.values()].filter((list) => list.sUserId === owner)

export function putList(list: WatchlistProfile) {
  if (list.sUserId === broker) brokerLists.set(list.id, list)
  g.User.watchlistProfile.set(list.id, list)
}

export function dropList(id: string) {
  brokerLists.delete(id)
  g.User.watchlistProfile.delete(id)
  g.profileScrip.Remove(id)
}

/** A list as another device has changed it: what was made of the old one no longer holds. */
export function replaceList(list: WatchlistProfile) {
  g.profileScrip.Remove(list.id)
  putList(list)
}

/**
 * Puts what a sync has brought in the place of the old lists; a deleted one goes. A full sync need not name the deleted
 * ones: `replaced` are the lists that were there when it was asked for, and those that it leaves out go too.
 */
export function takeLists(received: ReceivedWatchlist[], replaced: WatchlistProfile[]) {
  const lists = received.map(readWatchlist)
  for (const { id } of replaced) if (!lists.some((list) => list.id === id)) dropList(id)
  for (const list of lists) {
    if (SqliteService.isDeleted(list)) dropList(list.id)
    else replaceList(list)
  }
  return lists
}

export function bringBackBrokerLists() {
  const lists = g.User.watchlistProfile
  for (const list of brokerLists.values()) if (!lists.has(list.id)) lists.set(list.id, list)
}

/** As the screens pass a list around. */
export const asEntry = (list: WatchlistProfile) => ({
  ...list,
  nWatchListId: list.id,
  sCreatedBy: list.sUserId,
  nTenantId: list.sTenantId,
})
