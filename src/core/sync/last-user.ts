import { SqliteService } from '@/core/database'
import { UserData } from '@/core/records/user-data'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { report } from './gateway'
import { inTurn } from './mirror'
import { broker } from './watchlist-document'

const lastUser = 'lastSyncId'

/** The user whose lists, preferences and cached responses are on the phone; null when unknown. */
export const ownerOfKeptData = () => LocalStorageService.getItem<string>(lastUser).catch(() => null)

const cleanUps: (() => void)[] = []
/** Registers a clean-up for user data that a service keeps outside the app-wide state. */
export const whenClientLeaves = (forget: () => void) => void cleanUps.push(forget)

/** Resets the session's state outside `g.User`. Also called when a session ends or has expired. */
export function resetClientCaches() {
  g.watchlistSyncDone = g.watchlistSyncFailed = false
  g.profileScrip.Clear()
  g.User.BankAccList = []
  g.UPIGatewayList = []
  g.userSelectedMFWatchlist = ''
  g.mfAllowed = false
  g.MFPortfolio = []
  g.User.defaultFontSize = 'normal'
  cleanUps.forEach((forget) => forget())
}

/**
 * Removes the previous user's synced data from memory and from the phone, if another user has signed in. Called at the
 * start of every session, before anything is loaded.
 */
export async function forgetLastUser() {
  const { User } = g
  const present = User.APPSyncID
  if ((await ownerOfKeptData()) === present) return
  // When the phone answers too late, the user is in already, with a new record that the session is filling.
  if (User === g.User) forgetInMemory()
  try {
    // The owner is removed first, so that after a failed clean-up the next sign-in tries again.
    await LocalStorageService.remove(lastUser)
    await inTurn(async () => {
      if (await forgetOnPhone()) await LocalStorageService.setItem(lastUser, present)
    })
  } catch (error) {
    report('forgetLastUser', error)
  }
}

function forgetInMemory() {
  resetClientCaches()
  // The running login has set these already.
  const { User, loginType, firstMPINSet } = g
  g.ClearGlobalObjects({ User, loginType, firstMPINSet })
  const brokerLists = [...User.watchlistProfile].filter(([, list]) => list.sUserId === broker)
  Object.assign(User, new UserData(), { watchlistProfile: new Map(brokerLists) })
}

async function forgetOnPhone() {
  await SqliteService.storeSyncTime('watchlistAt', 0)
  await SqliteService.storeSyncTime('userPrefAt', 0)
  await LocalStorageService.setItem('HAS_USER_WL', false)
  if (!SqliteService.native) return true
  const done = [
    await SqliteService.removeCacheItems('interceptor'),
    // An empty full sync empties the table.
    await SqliteService.insertItems('userpref', [], 'delete', 0),
    await SqliteService.insertItems('watchlist', [], 'deleteUserWatchlist', 0),
  ]
  return done.every((result) => result !== false)
}
