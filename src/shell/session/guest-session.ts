import { clsConstants } from '@/core/constants'
import { logError } from '@/core/log'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { clsTradingMethod } from '@/market'
import { WatchlistService } from '@/services/watchlists'
import { root } from '@/ui/stack'
import { openLinkedWatchlist } from '../public/user/landing-page'
import { admit } from './admission'
import { takeChartSource } from './chart-source'
import { openPrices, setExchangeRules } from './live-channels'
import type { GuestUserRecord } from './records'
import { syncIdOf } from './user-record'

// Guests have no trading account. They see prices and keep their watchlists on the phone.

/** Grants the segments that the broker opens to guests. Must run before a guest's first screen. */
function grantGuestRights() {
  const names = settings.guestSegments.map((segment) => clsTradingMethod.getApiExchangeName(segment))
  g.User.loginAllowed = g.User.viewAllowed = clsTradingMethod.getApiExchangeMktSegment(names)
  setExchangeRules()
}

/** Starts a guest session with the token that the gateway has issued. */
export async function becomeGuest(userId: string, token: string) {
  if (!token) throw new Error('A guest needs the token of a session.')
  const id = userId.trim()
  const guest = { isGuestUser: true, userId: id, sessionId: token, APPSyncID: syncIdOf(id) }
  if (!(await admit((user) => Object.assign(user, guest)))) return
  grantGuestRights()
  void takeChartSource()
  openPrices()
  g.pubsub.publish('MENU_DYNAMIC')
}

/** Stores the guest for the next start. A phone remembers only one. */
export function rememberGuest(userId: string, token: string) {
  const record: GuestUserRecord = { guestMode: true, userId, access_token: token, isGuestUser: true }
  return LocalStorageService.setObject(clsConstants.LOCAL_STORAGE_USER_DETAILS, record)
}

/** Opens a guest's first screen: a pending shared watchlist, the markets, or the guest's own lists. */
export async function openGuestLandingPage() {
  // The session may have expired already.
  if (!g.User.isGuestUser || openLinkedWatchlist()) return
  if (settings.guestLandingPage === '2') return root(clsConstants.C_S_PAGE_ROUTE_MARKETMAIN)
  const lists = await WatchlistService.getWatchlistProfile().catch((error: unknown) => {
    logError('AuthenticationService', 'openGuestLandingPage', error)
    return undefined
  })
  root(lists ? clsConstants.C_S_PAGE_ROUTE_WATCHLIST : clsConstants.C_S_PAGE_ROUTE_CREATE_WATCHLIST_EXISTING)
}
