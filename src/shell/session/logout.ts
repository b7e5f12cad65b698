import { CommonMethods } from '@/core/common'
import { logError } from '@/core/log'
import { safely } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { AppsyncDbService } from '@/core/sync'
import { http } from '@/platform/http'
import { RestApiService } from '@/services/authentication'
import type { ApiResponse } from '@/services/gateway'
import { anonymousUser } from './free-stream'
import { repeatLogoutOnFailure } from './saved/pending-logouts'
import { cleanUpSession } from './session-end'

const report = (method: string, error: unknown) => logError('AuthenticationService', method, error)

/** Runs one step of the logout. A failure is logged and must not keep the user logged in. */
const attempt = (work: () => unknown) => void safely('AuthenticationService', 'logout', undefined, work)

/**
 * Ends the session on the phone at once and asks the gateway to end it too. The promise only reports the gateway's
 * reply; by then another user may be logging in. The user record keeps the user id until the next login.
 */
export async function logout() {
  const { APPSyncID, userId } = g.User
  g.pubsub.publish('STOPWHATSHOTDATA')
  void AppsyncDbService.signOutCognito(APPSyncID)
  cleanUpSession()
  // The request reads the token synchronously, so the user record can be replaced right after.
  const request = RestApiService.getLogoutResponse()
  attempt(() => repeatLogoutOnFailure(request))
  attempt(sendSSOBackOfficeLogOff)
  g.User = Object.assign(anonymousUser(), { userId })
  try {
    const reply = await request
    processLogoutResponse(reply)
    return reply
  } catch (error) {
    report('logout', error)
    throw error
  }
}

/** Logs a refused logout: the session may still be valid at the gateway. */
function processLogoutResponse(reply: ApiResponse) {
  if (reply.status !== 'success') report('processLogoutResponse', reply.message ?? reply.errorString)
}

/** Ends the back office's own single-sign-on session. Nothing waits for the reply. */
function sendSSOBackOfficeLogOff() {
  const link = settings.backOfficeLogoffUrl
  const url = link && CommonMethods.createPGURL('', CommonMethods.createDynamicUrl(link))
  if (url)
    http.request({ url, as: 'text' }).catch((error: unknown) => report('sendSSOBackOfficeLogOff', error))
}
