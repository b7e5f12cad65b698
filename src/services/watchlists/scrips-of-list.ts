import { SqliteService } from '@/core/database'
import type { clsScripDetail } from '@/core/records'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { AppsyncDbService } from '@/core/sync'
import type { Numeric } from '@/market/figures/numbers'
import { reported } from '../gateway'
import { lookUpScrips } from '../scrips'

/**
 * The scrips of a list in its order, including expired contracts; null when there is no such list. They are looked up
 * once and then cached until the list changes.
 */
export const getWatchlistProfileScrip = (listId: Numeric, _owner?: string, _flag?: boolean) =>
  reported('WatchlistService', 'getWatchlistProfileScrip', scripsOf(String(listId)))

async function scripsOf(id: string): Promise<clsScripDetail[] | null> {
  const kept = g.profileScrip.getItem(id)
  if (kept) return kept
  const { User } = g
  const before = User.watchlistProfile.get(id)
  const entries = await entriesOf(id)
  if (!entries) return null
  const scrips = await lookUpScrips(entries)
  // Don't cache an empty result, or one for a list that has changed or a user who has signed out meanwhile.
  const isCurrent = User === g.User && User.watchlistProfile.get(id) === before
  if (isCurrent && scrips.length) g.profileScrip.Add(id, scrips)
  return scrips
}

/** The entries of a user's or broker's list, in display order. */
async function entriesOf(id: string) {
  const own = await AppsyncDbService.getWatchListProfiles()
  const all = [...own, ...(await AppsyncDbService.getWatchListGlobalProfiles())]
  const entries = all
    .find((list) => list.id === id)
    ?.scrips.filter((entry) => !SqliteService.isDeleted(entry))
    .sort((a, b) => Number(a.nSequenceNo) - Number(b.nSequenceNo))
  return settings.newestScripFirst ? entries?.reverse() : entries
}
