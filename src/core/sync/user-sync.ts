import { clsConstants } from '@/core/constants'
import { SqliteService } from '@/core/database'
import { asking, HttpService } from '@/core/http'
import { record, rows } from '@/core/kinds'
import type { UserPreference, WatchlistProfile } from '@/core/records'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { isGood, report, samePerson, syncBase, type SyncReply } from './gateway'
import { inTurn, writeToMirror } from './mirror'
import { initAppsyncFromSqlite } from './mirror-load'
import { takePreference } from './preference-document'
import { restartFailedScripOnboard } from './tenant-sync'
import { receivedLists, type ReceivedWatchlist } from './watchlist-document'
import { bringBackBrokerLists, listsOf, takeLists } from './watchlist-store'

const userData = record({
  user_preference: rows((preference) => preference as UserPreference),
  watchlist: receivedLists,
})

/** Syncs the preferences and watchlists of the user who has just signed in. */
export async function signingCognitoForTradingUser() {
  const user = g.User
  const owner = user.APPSyncID
  const isStillThere = samePerson()
  try {
    bringBackBrokerLists()
    if (SqliteService.native) await restartFailedScripOnboard()
    // An incremental sync needs stored data to apply the changes to.
    const known = user.isGuestUser ? [] : listsOf(owner)
    const { savedUserPref } = user
    const watchlistAt = known.length ? await SqliteService.readSyncTime('watchlistAt') : 0
    const userPrefAt = savedUserPref ? await SqliteService.readSyncTime('userPrefAt') : 0

    const path = `${clsConstants.APPSYNC_BY_USER_URL}?watchlistAt=${watchlistAt}&userPrefAt=${userPrefAt}`
    const reply = await HttpService.getJson<SyncReply<unknown>>(syncBase(), asking(path))
    // The user may have signed out during the request.
    if (!isGood(reply) || !isStillThere()) return false

    g.pubsub.publish('MENU_THEME')
    g.pubsub.publish('MENU_FONT_ZOOM')
    const { user_preference, watchlist: watchlists } = userData(reply.data)
    const [preference] = user_preference
    await Promise.all([
      preference && takeSyncedPreference(preference, userPrefAt, savedUserPref),
      watchlists && takeSyncedLists(watchlists, watchlistAt, known),
    ])
    g.watchlistSyncFailed = false
    g.pubsub.publish('SYNC_COMPLETE', owner)
    return true
  } catch (error) {
    report('signingCognitoForTradingUser', error)
    return false
  }
}

/** `known` are the preferences that were stored when the sync was requested. */
async function takeSyncedPreference(preference: UserPreference, askedFrom: number, known?: UserPreference) {
  const present = g.User.savedUserPref
  // The user's change is newer than the reply.
  const isOutdated = present !== known && Number(present?._version) > Number(preference._version)
  writeToMirror('userpref', [preference], 'delete', 'userPrefAt', askedFrom)
  if (SqliteService.isDeleted(preference)) {
    // The next save has to create a new document.
    g.User.savedUserPref = g.User.userPreference = undefined
  } else if (!isOutdated) await takePreference(preference)
  g.pubsub.publish('MENU_PROFILE')
}

async function takeSyncedLists(received: ReceivedWatchlist[], askedFrom: number, known: WatchlistProfile[]) {
  const isFull = askedFrom === 0
  if (!received.length && !(isFull && known.length)) return
  const makePrivate = g.PlatformMode === 'ios' && settings.makesWatchlistsPrivate
  const taken = makePrivate ? received.map((list) => ({ ...list, bIsPrivate: true })) : received
  const lists = takeLists(taken, known, isFull)
  writeToMirror('watchlist', lists, 'deleteUserWatchlist', 'watchlistAt', askedFrom)
  if (!received.length) return
  g.User.hasUserWL = true
  await LocalStorageService.setItem('HAS_USER_WL', true)
}

/** Called at logout and when a session has expired. The sync id, which callers pass, is not needed. */
export async function signOutCognito(_syncId?: string) {
  g.User.cacheurl.clear()
  try {
    await inTurn(async () => {
      await SqliteService.removeCacheItems('interceptor')
      await SqliteService.flushTimestamp()
    })
    void initAppsyncFromSqlite()
  } catch (error) {
    console.error('Error SignOut .', error)
    report('signOutCognito', error)
  }
}
