import { SqliteService } from '@/core/database'
import { UserData } from '@/core/records/user-data'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { report } from './gateway'
import { inTurn } from './mirror'
import { broker } from './watchlist-document'

const lastUser = 'lastSyncId'

/** Whose lists, preferences and replies the phone keeps; null when that is not certain. */
export const ownerOfKeptData = () => LocalStorageService.getItem<string>(lastUser).catch(() => null)

const memos: (() => void)[] = []
/** For services that keep something of a client outside the app-wide state: how to let go of it. */
export const whenClientLeaves = (forget: () => void) => void memos.push(forget)

/** What belongs to a session and lies outside its user record; a logout resets it too. */
export function resetClientCaches() {
  g.watchlistSyncDone = false
  g.User.BankAccList = []
  g.UPIGatewayList = []
  g.ipoList = undefined
  g.NFOWatchListData = []
  g.NFOOrderConfirm = false
  g.userSelectedMFWatchlist = ''
  g.LOCAL_STORAGE_MF_WATCHLIST_FILTER = 'MF_WATCHLIST_FILTER'
  g.mfWatchlistFirstInit = true
  g.mfFilterCount = 0
  g.reloadMFWatchlist = false
  g.mfAllowed = false
  g.MFPortfolio = []
  g.User.defaultFontSize = 'normal'
  memos.forEach((forget) => forget())
}

/**
 * For the set-up of every session, before it loads anything: when somebody else signs in than last time, nothing of
 * the former client stays, neither in memory nor on the phone. For the same client nothing changes.
 */
export async function forgetLastUser() {
  const present = g.User.APPSyncID
  if ((await ownerOfKeptData()) === present) return
  forgetInMemory()
  try {
    // Until the phone is known to be clean, what it keeps is nobody's: the next sign-in tries again, whoever it is.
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
  // The login that is under way has set these already.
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
