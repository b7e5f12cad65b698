/*
 * Fills the app's memory from the phone's database before or beside a sync with the gateway. All
 * rows are read first; then settings and messages are merged, and watchlists, cached replies and
 * the preference are taken over as far as they suit the current user. What memory already holds of
 * these last three wins over the copy on the phone. `mirrored` records what was found.
 */
import { SqliteService } from '@/core/database'
import { cacheEntry, timediff } from '@/core/http'
import type { CacheEntry, UserPreference } from '@/core/records'
import { g } from '@/core/state'
import { report } from './gateway'
import { ownerOfKeptData } from './last-user'
import { mergeConfiguration, mergeMessages, type ConfigurationRow, type MessageRow } from './masters'
import { inTurn } from './mirror'
import { takePreference } from './preference-document'
import { broker, readWatchlist, type ReceivedWatchlist } from './watchlist-document'
import { putList } from './watchlist-store'

type CacheRow = Omit<CacheEntry, 'response' | 'cachedTime'> & { response: string; cachedTime: string }

/** The kinds of which the mirror had rows. Only these can be synced incrementally. */
export const mirrored = { appInfoAt: false, msgInfoAt: false, watchlistGlobalAt: false }

/** Loads the mirror, the phone's copy of the last syncs. Returns whether it had a configuration. */
export const initAppsyncFromSqlite = () => inTurn(load)

async function load() {
  try {
    if (!(await SqliteService.isDatabase(SqliteService.dbName)).result) return false
    const configuration = await SqliteService.getItems<ConfigurationRow>('appinfos')
    const messages = await SqliteService.getItems<MessageRow>('msginfos')
    const watchlists = await SqliteService.getItems<ReceivedWatchlist>('watchlist')
    const [preference] = await SqliteService.getItems<UserPreference>('userpref')
    const replies = await SqliteService.getItems<CacheRow>('interceptor')
    const owner = await ownerOfKeptData()

    // From here to `takePreference` nothing is awaited, so the user can't change between the check
    // and the use of the rows.
    mergeConfiguration(configuration)
    mergeMessages(messages)
    // A user may have signed in meanwhile: don't load another user's data, or overwrite newer copies.
    const { APPSyncID, watchlistProfile, savedUserPref } = g.User
    // With nobody signed in, the kept data is loaded as it is. A signed-in user whose id differs
    // from the owner's, or an unknown owner, counts as another user.
    const isOtherUser = APPSyncID !== '' && APPSyncID !== owner
    const lists = watchlists.filter((list) => !SqliteService.isDeleted(list)).map(readWatchlist)
    for (const list of lists) {
      // The broker's lists are for everyone; personal ones are skipped for another user.
      if (!watchlistProfile.has(list.id) && (list.sUserId === broker || !isOtherUser)) putList(list)
    }
    if (!isOtherUser) {
      restoreReplies(replies)
      if (preference && !savedUserPref) await takePreference(preference)
    }

    // Set only once everything above has passed; a failure on the way leaves the marks as they
    // were.
    mirrored.appInfoAt = configuration.length > 0
    mirrored.msgInfoAt = messages.length > 0
    // A user's own lists don't count here: with only those in the mirror, the mark stays false.
    mirrored.watchlistGlobalAt = lists.some((list) => list.sUserId === broker)
    return mirrored.appInfoAt
  } catch (error) {
    await SqliteService.flushTimestamp()
    report('initAppsyncFromSqlite', error)
    return false
  }
}

/**
 * Puts kept replies back into the user's cache by address. Those for which `timediff` gives a
 * falsy result are removed from the database instead, without waiting for it.
 */
function restoreReplies(rows: CacheRow[]) {
  const replies = g.User.cacheurl
  for (const { response, cachedTime, ...fields } of rows) {
    // The database holds the time as text; the entry needs a `Date`.
    const entry = cacheEntry({ ...fields, cachedTime: new Date(cachedTime) }, response)
    if (!timediff(entry)) void SqliteService.removeCacheItems('interceptor', entry)
    else if (!replies.has(entry.url)) replies.set(entry.url, entry)
  }
}
