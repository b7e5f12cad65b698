import { SqliteService } from '@/core/database'
import { asking, HttpService } from '@/core/http'
import type { WatchlistProfile, WatchlistScripEntry } from '@/core/records'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { report, type SyncReply } from './gateway'
import { guestLists } from './guest-watchlists'
import { broker, type ReceivedWatchlist } from './watchlist-document'
import { listsOf } from './watchlist-store'

/** The watchlists of whoever uses the app. */
export async function getWatchListProfiles(): Promise<WatchlistProfile[]> {
  try {
    return await getAppSyncWLForMigration()
  } catch (error) {
    report('getWatchListProfiles', error)
    return []
  }
}

export const getAppSyncWLForMigration = async () =>
  g.User.isGuestUser ? guestLists() : listsOf(g.User.APPSyncID)

/** The broker's own lists. */
export const getWatchListGlobalProfiles = async () => listsOf(broker)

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
    // The id may come from a link that somebody has sent.
    const path = `${g.Nontransactional}${g.versionId}/watchListByUser/${encodeURIComponent(id)}`
    return await HttpService.getJson<SyncReply<ReceivedWatchlist | null>>(g.VirtualDirectory, asking(path))
  } catch (error) {
    report('getWatchlistByWatchlistId', error, 'WatchlistService')
    throw error
  }
}

// Lists are made together with their first scrips, and nothing is left to migrate.
export const saveWatchListProfile = async (_list: unknown) => true
export const deleteAppSyncWLAfterMigration = async (_id: string | number) => {}
export const getWatchlistCount = async () => 0
