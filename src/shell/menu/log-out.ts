import { clsConstants as c } from '@/core/constants'
import { AlertService } from '@/core/dialogs'
import { logError } from '@/core/log'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { root } from '@/ui/stack'
import { AuthenticationService, forgetUser, hasQuickLogin, savedUser, anonymousUser } from '../session'

const report = (error: unknown) => logError('AppComponent', 'doLogOut', error)

/** Asks for confirmation, logs out, and opens the user's login screen. */
export async function doLogOut() {
  const title = settings.alertTitle || g.ApplicationName
  if (!(await AlertService.showAlertWithCallback('Are you sure you want to logout?', title))) return
  const { userId } = g.User
  AuthenticationService.logout().catch(() => undefined) // already logged, and the local session has ended
  g.addendumAndNoticesSummary = ''
  // When quick logins use the last session's token, a logout must remove that token.
  if (settings.quickLogin === 'token') {
    await forgetUser(userId).catch(report)
    Object.assign(g.User, { userId: '', aliasID: '' })
    return root(c.C_S_PAGE_ROUTE_LOGIN)
  }
  const user = await savedUser(userId).catch(report)
  if (user) {
    g.ClearGlobalObjects()
    g.User = Object.assign(anonymousUser(), { userId })
  }
  root(hasQuickLogin(user ?? undefined) ? c.C_S_PAGE_ROUTE_MPIN : c.C_S_PAGE_ROUTE_LOGIN)
}
