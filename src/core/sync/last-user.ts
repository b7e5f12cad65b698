import { SqliteService } from '@/core/database'
import { clsUser } from '@/core/records/user'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { report } from './gateway'
import { inTurn } from './mirror'
import { broker } from './watchlist-document'

const lastUser = 'lastSyncId'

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
  if ((await LocalStorageService.getItem(lastUser).catch(() => null)) === present) return
  // After a load from the phone that may be under way: it would bring the former client's data back.
  await inTurn(async () => {
    forgetInMemory()
    const forgotten = await forgetOnPhone()
    // Else the next sign-in, whoever it is, tries again.
    if (forgotten) await LocalStorageService.setItem(lastUser, present)
  }).catch((error: unknown) => report('forgetLastUser', error))
}

/** What a session loads into its user record, beyond what the login itself says. */
const loaded = [
  ...([
    'cacheurl',
    'userPreference',
    'savedUserPref',
    'hasUserWL',
    'allOrdercartList',
    'ordercartItem',
  ] as const),
  ...(['Holding', 'HoldingHash', 'HoldingScrips', 'fundsDetails', 'totalBuyingPower', 'EDISReqId'] as const),
  ...(['mobile', 'email', 'PAN', 'address', 'bankdetails', 'profileDPDetails', 'profileMFDetails'] as const),
  ...(['favouriteIndices', 'worldIndices', 'favouriteScreeners', 'notificationFlag'] as const),
  ...(['watchlistFilter', 'holdingsFilter', 'positionsFilter'] as const),
]

function forgetInMemory() {
  resetClientCaches()
  // The login that is under way has set these already.
  const { User, loginType, firstMPINSet } = g
  g.ClearGlobalObjects({ User, loginType, firstMPINSet })
  const fresh = new clsUser()
  Object.assign(User, Object.fromEntries(loaded.map((field) => [field, fresh[field]])))
  for (const { id, sUserId } of [...User.watchlistProfile.values()]) {
    if (sUserId !== broker) User.watchlistProfile.delete(id)
  }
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
