import { SdkCommunicationService } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { safely } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { AppsyncDbService } from '@/core/sync'
import { root } from '@/ui/stack'
import { getReadyForSession, giveFreePrices, anonymousUser } from '../session/free-stream'
import { hasQuickLogin, savedUser } from '../session/saved-users'
import { letGoOfSession } from '../session/session-end'

export function listenToSessionExpiry() {
  g.pubsub.subscribe('SESSIONEXPIRE', () => (g.isSdkMode ? leaveToHost() : logOutSessionExpired()))
  g.pubsub.subscribe('SESSIONEXPIRE_GATEWAY', (text) => {
    // Everything that was under way is refused as well: the first refusal says it all. And a call that has strayed
    // in after a logout must not throw the next client out of his login.
    if (g.IsSessionExpiredGateway || !g.User.sessionId) return
    if (g.isSdkMode) return leaveToHost()
    g.IsSessionExpiredGateway = true
    const leaving = logOutSessionExpired()
    toastservice.showWithButton(text, undefined, 'Ok', 3000)
    return leaving
  })
}

const leaveToHost = () => SdkCommunicationService.exitZolt('logout session', false)

/** The session has ended at the gateway: the phone lets go of it and shows where this client logs in. */
export async function logOutSessionExpired() {
  const { userId, APPSyncID } = g.User
  letGoOfSession()
  if (settings.isSingleSignOn) {
    // The page of the single sign-on needs to know who it was, but not his tokens.
    Object.assign(g.User, { sessionId: '', OCToken: '', logonSuccessFlag: false })
    giveFreePrices(g.User)
    root(c.C_S_PAGE_ROUTE_SIGNIN)
  } else {
    g.User = anonymousUser()
    // A phone that can't say leads to the full login.
    const saved = await safely('AppComponent', 'logOutSessionExpired', undefined, () => savedUser(userId))
    root(hasQuickLogin(saved) ? c.C_S_PAGE_ROUTE_MPIN : c.C_S_PAGE_ROUTE_SIGNIN)
    void AppsyncDbService.signOutCognito(APPSyncID)
  }
  await getReadyForSession()
}
