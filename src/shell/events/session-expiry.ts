import { SdkCommunicationService } from '@/core/browser'
import { clsConstants } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { logError } from '@/core/log'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { AppsyncDbService } from '@/core/sync'
import { closeOverlays } from '@/ui/overlays'
import { root } from '@/ui/stack'
import { getReadyForSession, giveFreePrices, stranger } from '../session/free-stream'
import { endLiveData } from '../session/live-data'
import { hasQuickLogin, savedUser } from '../session/saved-users'

export function listenToSessionExpiry() {
  g.pubsub.subscribe('SESSIONEXPIRE', () => (g.isSdkMode ? leaveToHost() : logOutSessionExpired()))
  g.pubsub.subscribe('SESSIONEXPIRE_GATEWAY', (text) => {
    // Everything that was under way is refused as well: the first refusal says it all.
    if (g.IsSessionExpiredGateway) return
    if (g.isSdkMode) return leaveToHost()
    g.IsSessionExpiredGateway = true
    toastservice.showWithButton(text, undefined, 'Ok', 3000)
    return logOutSessionExpired()
  })
}

const leaveToHost = () => SdkCommunicationService.exitZolt('logout session', false)

/** The session has ended at the gateway: the phone lets go of it and shows where this client logs in. */
export async function logOutSessionExpired() {
  const { userId, APPSyncID, isGuestUser } = g.User
  endLiveData()
  closeOverlays()
  if (settings.isSingleSignOn) {
    // The page of the single sign-on needs to know who it was.
    giveFreePrices(g.User)
    return root(clsConstants.C_S_PAGE_ROUTE_SIGNIN)
  }
  g.User = stranger()
  // A guest would come back at every start, only to be sent away again.
  if (isGuestUser) void LocalStorageService.remove(clsConstants.LOCAL_STORAGE_USER_DETAILS)
  root(
    (await hasQuickLoginHere(userId)) ? clsConstants.C_S_PAGE_ROUTE_MPIN : clsConstants.C_S_PAGE_ROUTE_SIGNIN,
  )
  await AppsyncDbService.signOutCognito(APPSyncID)
  await getReadyForSession()
}

/** A phone that can't say leads to the full login. */
const hasQuickLoginHere = (userId: string) =>
  savedUser(userId).then(hasQuickLogin, (error: unknown) => {
    logError('AppComponent', 'logOutSessionExpired', error)
    return false
  })
