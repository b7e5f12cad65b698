import { clsConstants } from '@/core/constants'
import { SqliteService } from '@/core/database'
import { asking, HttpService } from '@/core/http'
import type { WatchlistProfile, WatchlistScripEntry } from '@/core/records'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { isGood, report, syncBase, type SyncReply } from './gateway'
import { guestLists } from './guest-watchlists'
import { broker, readWatchlist, receivedLists, type ReceivedWatchlist } from './watchlist-document'
import { listsInOrder } from './watchlist-order'

/** The current user's watchlists. */
export async function getWatchListProfiles(): Promise<WatchlistProfile[]> {
  try {
    return await getAppSyncWLForMigration()
  } catch (error) {
    report('getWatchListProfiles', error)
    return []
  }
}

export const getAppSyncWLForMigration = async () =>
  g.User.isGuestUser ? guestLists() : listsInOrder(g.User.APPSyncID)

/** The broker's own lists. */
export const getWatchListGlobalProfiles = () => listsInOrder(broker)

export async function getWatchListScrips(id: string | number) {
  try {
    const scrips = await getAppSyncWLScripsForMigration(id)
    return settings.newestScripFirst ? scrips.toReversed() : scrips
  } catch (error) {
    report('getWatchListScrips', error)
    return []
  }
}

/** Oldest first. */
export async function getAppSyncWLScripsForMigration(id: string | number): Promise<WatchlistScripEntry[]> {
  const lists = g.User.isGuestUser ? await guestLists() : [...g.User.watchlistProfile.values()]
  const scrips = lists.find((list) => list.id === String(id))?.scrips ?? []
  return scrips
    .filter((entry) => !SqliteService.isDeleted(entry))
    .sort((a, b) => Number(a.nSequenceNo) - Number(b.nSequenceNo))
}

/** The list as the gateway has it now; its `data` is null when there is no such list any more. */
export async function getWatchlistByWatchlistId(id: string | number) {
  try {
    // The id may come from a shared link, so it is encoded.
    const path = `${g.Nontransactional}${g.versionId}/watchListByUser/${encodeURIComponent(id)}`
    const reply = await HttpService.getJson<SyncReply<ReceivedWatchlist | null>>(
      g.VirtualDirectory,
      asking(path),
    )
    return { ...reply, data: reply.data ? readWatchlist(reply.data) : null }
  } catch (error) {
    report('getWatchlistByWatchlistId', error, 'WatchlistService')
    throw error
  }
}

/** The user's lists as the gateway has them now. Rejects on failure; changes nothing on the phone. */
export async function fetchOwnLists() {
  const path = `${clsConstants.APPSYNC_BY_USER_URL}?watchlistAt=0&userPrefAt=0`
  const reply = await HttpService.getJson<SyncReply<{ watchlist?: unknown }>>(syncBase(), asking(path))
  if (!isGood(reply)) throw new Error('The gateway refused to list the watchlists.')
  return (receivedLists(reply.data?.watchlist) ?? [])
    .filter((list) => !SqliteService.isDeleted(list))
    .map(readWatchlist)
}

// Lists are created together with their first scrips, and nothing is left to migrate.
export const saveWatchListProfile = async (_list: unknown) => true
export const deleteAppSyncWLAfterMigration = async (_id: string | number) => {}
export const getWatchlistCount = async () => 0
