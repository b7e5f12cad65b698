import { clsConstants } from '@/core/constants'
import { logError } from '@/core/log'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { clsTradingMethod } from '@/market'
import { WatchlistService } from '@/services/watchlists'
import { root } from '@/ui/stack'
import { admit } from './admission'
import { openLinkedWatchlist } from '../public/landing-page'
import { openPrices, setExchangeRules } from './live-channels'
import type { GuestUserRecord } from './records'
import { syncIdOf } from './user-record'

// People without an account see prices and keep lists of their own on the phone.

/** Rights to the segments that the broker opens to guests. To be given before the first screen of a guest. */
export function grantGuestRights() {
  const names = settings.guestSegments.map((segment) => clsTradingMethod.getApiExchangeName(segment))
  g.User.loginAllowed = g.User.viewAllowed = clsTradingMethod.getApiExchangeMktSegment(names)
  setExchangeRules()
}

/** Makes the session of a guest whom the gateway knows by this token. */
export async function becomeGuest(userId: string, token: string) {
  const id = userId.trim()
  const guest = { isGuestUser: true, userId: id, sessionId: token, APPSyncID: syncIdOf(id) }
  if (!(await admit((user) => Object.assign(user, guest)))) return
  grantGuestRights()
  openPrices()
  g.pubsub.publish('MENU_DYNAMIC')
}

/** The one guest of this phone, who comes back at the next start. */
export function rememberGuest(userId: string, token: string) {
  const record: GuestUserRecord = { guestMode: true, userId, access_token: token, isGuestUser: true }
  return LocalStorageService.setObject(clsConstants.LOCAL_STORAGE_USER_DETAILS, record)
}

/** A guest begins with the watchlist that a link has brought, with the markets, or with his own lists. */
export async function openGuestLandingPage() {
  // The gateway may have ended his session already.
  if (!g.User.isGuestUser || openLinkedWatchlist()) return
  if (settings.guestLandingPage === '2') return root(clsConstants.C_S_PAGE_ROUTE_MARKETMAIN)
  const lists = await WatchlistService.getWatchlistProfile().catch((error: unknown) => {
    logError('AuthenticationService', 'openGuestLandingPage', error)
    return undefined
  })
  root(lists ? clsConstants.C_S_PAGE_ROUTE_WATCHLIST : clsConstants.C_S_PAGE_ROUTE_CREATE_WATCHLIST_EXISTING)
}
