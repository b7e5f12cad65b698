import { count, record, text, type Kind } from '@/core/kinds'
import type { UserPreference } from '@/core/records'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { tenantKey } from './gateway'

export const readPreference: Kind<UserPreference> = record({
  id: text,
  _version: count,
  sUserId: text,
  sTenantId: text,
  sExchange: text,
  sInAppNotification: text,
  sNotification: text,
  sOrder: text,
  sProfilePicPath: text,
  sTheme: text,
})

/** `userPreference` is a copy, because screens may change it before it is saved. */
export async function takePreference(received: UserPreference) {
  const preference = readPreference(received)
  g.User.savedUserPref = preference
  g.User.userPreference = { ...preference }
  const picture = preference.sProfilePicPath
  const owner = userIdOf(preference.sUserId)
  if (picture && owner) await LocalStorageService.setItem(`PROFILE_PICTURE_${owner}`, picture)
}

/** At start-up the document comes from the phone before anybody has signed in, so the user id is taken from it. */
function userIdOf(syncId: string) {
  const tenant = `_${tenantKey()}`
  return syncId.endsWith(tenant) ? syncId.slice(0, -tenant.length) : g.User.userId
}
