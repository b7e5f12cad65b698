import { clsConstants } from '@/core/constants'
import { logError } from '@/core/log'
import { settings } from '@/core/settings'
import { LocalStorageService } from '@/core/storage'
import { root } from '@/ui/stack'
import type { GuestUserRecord, SavedUserRecord } from '../session/records'
import { isFromEarlierDay, lastLoginOf, loginRouteOf, savedUsers } from '../session/saved/saved-users'
import { readRecord } from '../session/saved/stored-record'

const alone = clsConstants.LOCAL_STORAGE_USER_DETAILS

/** Chooses the first screen. Falls back to the sign-in on any failure. */
export async function routeInitialize() {
  try {
    if (settings.isSingleSignOn) return root(clsConstants.C_S_PAGE_ROUTE_LOGIN)
    const users = await savedUsers()
    const latest = latestOf(users)
    const candidate = latest ?? readRecord<SavedUserRecord>(await LocalStorageService.getItem(alone))
    if (candidate) await beginDay(candidate)
    const login = loginRouteOf(candidate)
    if (login === clsConstants.C_S_PAGE_ROUTE_LOGIN && isGuest(candidate)) await resumeGuest(candidate)
    else root(login)
    // Forget a guest who has since opened an account.
    if (latest) await LocalStorageService.remove(alone)
  } catch (error) {
    logError('InitializePage', 'routeInitialize', error)
    root(clsConstants.C_S_PAGE_ROUTE_LOGIN)
  }
}

/** Returns the user who logged in last; on a tie, the later one in the list. */
function latestOf(users: SavedUserRecord[]) {
  const time = (user: SavedUserRecord) => lastLoginOf(user) ?? 0
  return users.reduce<SavedUserRecord | undefined>(
    (latest, user) => (latest && time(latest) > time(user) ? latest : user),
    undefined,
  )
}

/** The indices of an earlier day are loaded again. */
async function beginDay(user: SavedUserRecord) {
  if (isFromEarlierDay(user))
    await LocalStorageService.removeSelectKey(clsConstants.LOCAL_STORAGE_DOMESTIC_INDICES)
}

const isGuest = (record: object | undefined): record is GuestUserRecord =>
  record !== undefined && 'guestMode' in record && record.guestMode === true

/** Resumes the stored guest session without asking the gateway. */
async function resumeGuest({ userId, access_token }: GuestUserRecord) {
  const { becomeGuest, openGuestLandingPage } = await import('../session/guest-session')
  await becomeGuest(userId, access_token)
  await openGuestLandingPage()
}
