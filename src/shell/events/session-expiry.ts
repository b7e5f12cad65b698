import { SdkCommunicationService } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { safely } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { AppsyncDbService } from '@/core/sync'
import { root } from '@/ui/stack'
import { anonymousUser, applyFreeFeed, getReadyForSession } from '../session/free-stream'
import { hasQuickLogin, savedUser } from '../session/saved/saved-users'
import { cleanUpSession } from '../session/session-end'

export function listenToSessionExpiry() {
  g.pubsub.subscribe('SESSIONEXPIRE', () => (g.isSdkMode ? leaveToHost() : logOutSessionExpired()))
  g.pubsub.subscribe('SESSIONEXPIRE_GATEWAY', (text) => {
    // All running requests are refused together, so handle only the first. A refusal that arrives after a logout must
    // not interrupt the next user's login.
    if (g.IsSessionExpiredGateway || !g.User.sessionId) return
    if (g.isSdkMode) return leaveToHost()
    g.IsSessionExpiredGateway = true
    const leaving = logOutSessionExpired()
    toastservice.showWithButton(text, undefined, 'Ok', 3000)
    return leaving
  })
}

const leaveToHost = () => SdkCommunicationService.exitZolt('logout session', false)

/** Clears a session that has expired at the gateway, and opens the user's login screen. */
async function logOutSessionExpired() {
  const { userId, APPSyncID } = g.User
  cleanUpSession()
  if (settings.isSingleSignOn) {
    // The single-sign-on page needs the user id, so only the tokens are cleared.
    Object.assign(g.User, { sessionId: '', OCToken: '', logonSuccessFlag: false })
    applyFreeFeed(g.User)
    root(c.C_S_PAGE_ROUTE_SIGNIN)
  } else {
    g.User = anonymousUser()
    // If the storage cannot be read, fall back to the full login.
    const saved = await safely('AppComponent', 'logOutSessionExpired', undefined, () => savedUser(userId))
    const isQuick = hasQuickLogin(saved)
    // The M-PIN screen would otherwise show another account of this phone, into which the client then logs in.
    if (isQuick) g.User.userId = userId
    root(isQuick ? c.C_S_PAGE_ROUTE_MPIN : c.C_S_PAGE_ROUTE_SIGNIN)
    void AppsyncDbService.signOutCognito(APPSyncID)
  }
  await getReadyForSession()
}
