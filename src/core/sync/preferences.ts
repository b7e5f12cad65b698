import { clsConstants } from '@/core/constants'
import { SqliteService } from '@/core/database'
import { asking, HttpService } from '@/core/http'
import type { UserPreference } from '@/core/records'
import { g } from '@/core/state'
import {
  dataOf,
  isConflict,
  isGood,
  report,
  samePerson,
  syncBase,
  tenantKey,
  type SyncReply,
} from './gateway'
import { readPreference, takePreference } from './preference-document'
import { turns } from './turns'

export type PreferenceFields = Pick<
  UserPreference,
  'sExchange' | 'sInAppNotification' | 'sNotification' | 'sOrder' | 'sProfilePicPath' | 'sTheme'
>

/** The fields to change, or a function that derives them from the current ones. It may be called twice. */
export type PreferenceChange =
  Partial<PreferenceFields> | ((current: PreferenceFields) => Partial<PreferenceFields>)

/** The preferences in a list of one, or an empty list. */
export async function getUserPreferenceData() {
  return g.User.userPreference ? [g.User.userPreference] : []
}

const inTurn = turns()

/**
 * Changes these fields of the preference document and keeps all others. When another device has saved since, the change
 * is applied to its version. Resolves with true once the gateway has stored it; only then does `g.User.userPreference`
 * show it. Never rejects.
 *
 *     await changePreferences({ sTheme: 'dark' })
 *     await changePreferences(({ sExchange }) => ({ sExchange: withProduct(sExchange) }))
 */
export function changePreferences(change: PreferenceChange) {
  const isSameUser = samePerson()
  const attempt = () => {
    if (!isSameUser()) return 'failed'
    const current = fieldsOf(g.User.savedUserPref)
    return save({ ...current, ...definedOf(typeof change === 'function' ? change(current) : change) })
  }
  return inTurn(async () => {
    if (isSameUser()) await fetchIfMissing()
    const outcome = await attempt()
    return (outcome === 'conflict' ? await attempt() : outcome) === 'saved'
  }).catch((error: unknown) => {
    report('changePreferences', error)
    return false
  })
}

/** For a screen that shows the preferences. Resolves with false when they are unknown and cannot be fetched. */
export const loadPreferences = () =>
  fetchIfMissing().then(
    () => true,
    (error: unknown) => {
      report('loadPreferences', error)
      return false
    },
  )

/** The sync at the login may have failed, so a missing document does not prove that the gateway has none. */
async function fetchIfMissing() {
  if (!g.User.savedUserPref && !g.User.isGuestUser) await refresh()
}

const fieldsOf = (document: Partial<PreferenceFields> = {}): PreferenceFields => ({
  sExchange: document.sExchange ?? '',
  sInAppNotification: document.sInAppNotification ?? '',
  // At the login, a document without choices subscribes the phone to no push topic at all.
  sNotification: document.sNotification || JSON.stringify(g.lstTopicList),
  sOrder: document.sOrder ?? '',
  sProfilePicPath: document.sProfilePicPath ?? '',
  sTheme: document.sTheme || g.defaultTheme,
})

const definedOf = (fields: Partial<PreferenceFields>): Partial<PreferenceFields> =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined))

/** Sends the record as it is. Screens use `changePreferences`, which cannot undo the settings of another device. */
export const saveUpdateUserPreferenceData = async (preference: Partial<UserPreference>) =>
  (await save(preference)) === 'saved'

async function save(preference: Partial<PreferenceFields>): Promise<'saved' | 'conflict' | 'failed'> {
  const user = g.User
  const isSameUser = samePerson()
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
    if (!isGood(reply)) return 'failed'
    if (!isSameUser()) return 'saved'
    // What the reply leaves out is as it was sent: the next save would otherwise clear it.
    const stored = reply.data && readPreference({ ...saved, ...fields, ...dataOf(reply) })
    user.savedUserPref = stored
    user.userPreference = stored && { ...stored }
    return 'saved'
  } catch (error) {
    report('saveUpdateUserPreferenceData', error)
    if (!isConflict(error) || !isSameUser()) return 'failed'
    await refresh().catch((reason: unknown) => report('refreshPreferences', reason))
    return 'conflict'
  }
}

/** Replaces the phone's copy by the gateway's, on which the next save can succeed. Rejects when the gateway refuses. */
async function refresh() {
  const isSameUser = samePerson()
  const times = `?watchlistAt=${SqliteService.syncedAt.watchlistAt}&userPrefAt=0`
  const path = asking(clsConstants.APPSYNC_BY_USER_URL + times)
  const reply = await HttpService.getJson<SyncReply<{ user_preference?: UserPreference[] }>>(syncBase(), path)
  if (!isGood(reply)) throw new Error('The preferences could not be read.')
  if (!isSameUser()) return
  const [current] = reply.data?.user_preference ?? []
  if (current && !SqliteService.isDeleted(current)) await takePreference(current)
  else g.User.savedUserPref = g.User.userPreference = undefined
}
