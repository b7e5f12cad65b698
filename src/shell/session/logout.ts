import { CommonMethods } from '@/core/common'
import { logError } from '@/core/log'
import { safely } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { AppsyncDbService, resetClientCaches } from '@/core/sync'
import { http } from '@/platform/http'
import { RestApiService } from '@/services/authentication'
import type { ApiResponse } from '@/services/gateway'
import { anonymousUser } from './free-stream'
import { letGoOfSession } from './session-end'

const report = (method: string, error: unknown) => logError('AuthenticationService', method, error)

/** Nothing that fails may keep the client logged in. */
const attempt = (work: () => unknown) => void safely('AuthenticationService', 'logout', undefined, work)

/**
 * Ends the session on the phone at once and asks the gateway to end it there. The promise tells only what the gateway
 * said: by then somebody else may be logging in. Until the next login the user record keeps the id of who has left.
 */
export async function logout() {
  const { APPSyncID, userId } = g.User
  attempt(resetClientCaches)
  g.pubsub.publish('STOPWHATSHOTDATA')
  void AppsyncDbService.signOutCognito(APPSyncID)
  letGoOfSession()
  // The request has taken the session's token along when this returns; the record can go.
  const answer = RestApiService.getLogoutResponse()
  attempt(sendSSOBackOfficeLogOff)
  g.User = Object.assign(anonymousUser(), { userId })
  try {
    const reply = await answer
    processLogoutResponse(reply)
    return reply
  } catch (error) {
    report('logout', error)
    throw error
  }
}

/** The client has left either way; a refusal may mean that his session lives on at the gateway. */
export function processLogoutResponse(reply: ApiResponse) {
  if (reply.status !== 'success') report('processLogoutResponse', reply.message ?? reply.errorString)
}

/** The back office, opened from the app without a login of its own, has a session of its own. Nobody waits for this. */
export function sendSSOBackOfficeLogOff() {
  const link = settings.backOfficeLogoffUrl
  const url = link && CommonMethods.createPGURL('', CommonMethods.createDynamicUrl(link))
  if (url)
    http.request({ url, as: 'text' }).catch((error: unknown) => report('sendSSOBackOfficeLogOff', error))
}
