import type { WatchlistProfile } from '@/core/records'
import { g } from '@/core/state'
import { broker } from './watchlist-document'

/** The broker's lists are fetched at start-up only, but a session that ends takes its whole user record with it. */
const brokerLists = new Map<string, WatchlistProfile>()

export function putList(list: WatchlistProfile, lists = g.User.watchlistProfile) {
  if (list.sUserId === broker) brokerLists.set(list.id, list)
  lists.set(list.id, list)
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
