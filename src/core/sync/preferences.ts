import { clsConstants } from '@/core/constants'
import { SqliteService } from '@/core/database'
import { asking, HttpService } from '@/core/http'
import type { UserPreference } from '@/core/records'
import { g } from '@/core/state'
import { isConflict, isGood, report, samePerson, syncBase, tenantKey, type SyncReply } from './gateway'
import { takePreference } from './preference-document'

/** The preferences in a list of one, or an empty list. */
export async function getUserPreferenceData() {
  return g.User.userPreference ? [g.User.userPreference] : []
}

export async function saveUpdateUserPreferenceData(preference: Partial<UserPreference>) {
  const user = g.User
  const isStillThere = samePerson()
  try {
    const { sExchange, sInAppNotification, sNotification, sOrder, sProfilePicPath, sTheme } = preference
    const fields = { sExchange, sInAppNotification, sNotification, sOrder, sProfilePicPath, sTheme }
    const saved = user.savedUserPref
    const path = clsConstants.APPSYNC_USERPREFERENCE_URL
    const reply = saved?.id
      ? await HttpService.putJson<SyncReply<UserPreference>>(syncBase(), path, {
          ...fields,
          _version: saved._version,
          id: saved.id,
        })
      : await HttpService.postJson<SyncReply<UserPreference>>(syncBase(), path, {
          ...fields,
          sUserId: user.APPSyncID,
          sTenantId: tenantKey(),
        })
    if (!isGood(reply)) return false
    if (!isStillThere()) return true
    user.savedUserPref = reply.data
    user.userPreference = reply.data && { ...reply.data }
    return true
  } catch (error) {
    report('saveUpdateUserPreferenceData', error)
    if (isConflict(error) && isStillThere())
      await refresh().catch((reason: unknown) => report('refreshPreferences', reason))
    return false
  }
}

/** Another device has saved since: on the gateway's copy the next save can succeed, and undoes nothing. */
async function refresh() {
  const isStillThere = samePerson()
  const times = `?watchlistAt=${SqliteService.syncedAt.watchlistAt}&userPrefAt=0`
  const path = asking(clsConstants.APPSYNC_BY_USER_URL + times)
  const reply = await HttpService.getJson<SyncReply<{ user_preference?: UserPreference[] }>>(syncBase(), path)
  if (!isGood(reply) || !isStillThere()) return
  const [current] = reply.data?.user_preference ?? []
  if (current && !SqliteService.isDeleted(current)) await takePreference(current)
  else g.User.savedUserPref = undefined
}
