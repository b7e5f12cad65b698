/*
 * Fetches the tenant's configuration, messages and broker lists in one request and merges them
 * into memory at once, while the writes to the phone are queued. The request names a time for each
 * of the three kinds, and 0 asks for all rows. That same time goes on to `writeToMirror`, which
 * moves it forward only after the rows are stored.
 */
import { clsConstants } from '@/core/constants'
import { SqliteService } from '@/core/database'
import { asking, HttpService } from '@/core/http'
import { record, rows } from '@/core/kinds'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { isGood, report, syncBase, tenantKey, type SyncReply } from './gateway'
import {
  configurationRow,
  mergeConfiguration,
  mergeMessages,
  messageRow,
  type ConfigurationRow,
  type MessageRow,
} from './masters'
import { writeToMirror } from './mirror'
import { mirrored } from './mirror-load'
import { broker, receivedLists } from './watchlist-document'
import { listsOf, takeLists } from './watchlist-store'

const tenantData = record({
  app_info: rows<ConfigurationRow>(configurationRow),
  msg_info: rows<MessageRow>(messageRow),
  watchlist: receivedLists,
})

/** Syncs the broker's configuration, message texts and watchlists. Returns false only when it could not start. */
export async function initializeAppsync() {
  try {
    if (SqliteService.native) {
      await restartFailedScripOnboard()
      g.User.hasUserWL = (await LocalStorageService.getItem('HAS_USER_WL')) === true
    }
    await getAppSyncDetailsByTenant()
    return true
  } catch (error) {
    report('initializeAppsync', error)
    return false
  }
}

/**
 * The restart itself is not awaited, so it does not hold up the sync, and its failure is only
 * reported.
 */
export async function restartFailedScripOnboard() {
  const state = await LocalStorageService.getItem(clsConstants.SCRIP_ONBOARD_KEY)
  if (state !== clsConstants.SCRIP_ONBOARD_FAILED) return
  SqliteService.restartScripOnboard(state).catch((error: unknown) => report('restartScripOnboard', error))
}

/** Returns 0, a full sync, when the phone has no stored rows to apply changes to. */
const changesSince = async (kind: keyof typeof mirrored) =>
  SqliteService.native && mirrored[kind] ? SqliteService.readSyncTime(kind) : 0

export async function getAppSyncDetailsByTenant() {
  try {
    const from = {
      watchlistGlobalAt: await changesSince('watchlistGlobalAt'),
      appInfoAt: await changesSince('appInfoAt'),
      msgInfoAt: await changesSince('msgInfoAt'),
    }
    const isFull = from.watchlistGlobalAt === 0
    const known = listsOf(broker)
    const times = Object.entries(from).map(([kind, time]) => `&${kind}=${time}`)
    const path = `${clsConstants.APPSYNC_BY_TENANT_URL}?tenantId=${tenantKey()}${times.join('')}`
    const reply = await HttpService.getWithOutHeader<SyncReply<unknown>>(asking(syncBase() + path))
    if (!isGood(reply)) return false

    const { app_info, msg_info, watchlist } = tenantData(reply.data)
    // Deleted rows are kept out of memory but still go to `writeToMirror`, which removes them from
    // the phone. An empty list changes neither the rows nor the stored time.
    if (app_info.length) {
      mergeConfiguration(app_info.filter((row) => !SqliteService.isDeleted(row)))
      writeToMirror('appinfos', app_info, 'delete', 'appInfoAt', from.appInfoAt)
    }
    if (msg_info.length) {
      mergeMessages(msg_info.filter((row) => !SqliteService.isDeleted(row)))
      writeToMirror('msginfos', msg_info, 'delete', 'msgInfoAt', from.msgInfoAt)
    }
    // An empty list means "no changes" when asked from 10, but "no lists left" when asked from 0,
    // and then the known ones must go.
    if (watchlist && (watchlist.length || (isFull && known.length))) {
      const lists = takeLists(watchlist, known, isFull)
      writeToMirror('watchlist', lists, 'deleteTenantWatchlist', 'watchlistGlobalAt', from.watchlistGlobalAt)
    }
    return true
  } catch (error) {
    // Makes the next sync a full one. A reply that is merely refused returns above and leaves the
    // times alone.
    await SqliteService.flushTimestamp()
    report('getAppSyncDetailsByTenant', error)
    return false
  }
}
