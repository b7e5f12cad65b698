import { clsConstants as c } from '@/core/constants'
import { AlertService } from '@/core/dialogs'
import { logError } from '@/core/log'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { root } from '@/ui/stack'
import { AuthenticationService, forgetUser } from '../session'
import { openLoginOf } from '../session/log-off'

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
  await openLoginOf(userId)
}
