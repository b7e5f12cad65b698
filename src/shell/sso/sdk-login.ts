import { atMost } from '@/core/at-most'
import { SdkCommunicationService as host } from '@/core/browser'
import { logError } from '@/core/log'
import { g } from '@/core/state'
import { AppsyncDbService } from '@/core/sync'
import { asSent, readReply, type ApiResponse } from '@/services/gateway'
import { loginData } from '@/services/records/login'
import { openLandingPageOfPhone } from '../public/user/landing-page'
import { openGuestLandingPage } from '../session/guest-session'
import { readGuestReply } from './guest-login'
import * as SSOTokenService from './sso-token-service'

/** What a host app hands over for a new login. */
interface HandOver {
  token?: string
  user_id?: string
  guest_user?: boolean
}

/**
 * Logs in inside a host app, with the host's token or with the login that the host has kept from the last run. The host
 * is told the outcome, and takes over after a failure.
 */
export async function sdkLoginProcess() {
  const { sessionResponce, guestUser, token } = host.persistentData
  try {
    if (!sessionResponce) await sdkLogin()
    else if (guestUser) {
      await SSOTokenService.setGuestLoginData(readGuestReply(sessionResponce))
      await routeGuestUserToWatchList()
    } else {
      const reply = readReply(sessionResponce as ApiResponse, { data: loginData })
      await SSOTokenService.processLoginResponse(reply, { token, user_id: reply.data?.user_id ?? '' })
      await showSession()
    }
  } catch (error) {
    await loginFailed(error)
  }
}

async function sdkLogin() {
  const handOver = host.userConfig.encrypted_auth_data as HandOver | undefined
  if (!handOver) return
  await (handOver.guest_user ? sdkGuestUserLogin(handOver) : sdkRegisterUserLogin(handOver))
}

async function sdkGuestUserLogin({ token = '' }: HandOver) {
  const reply = await SSOTokenService.doSSOGuestLogin(token)
  const { user_id, login_time } = reply.data ?? {}
  const userData = { user_name: user_id, user_id, login_time }
  await host.loginResult('success', { token, sessionResponce: asSent(reply), guestUser: true, userData })
  await routeGuestUserToWatchList()
}

async function sdkRegisterUserLogin({ token, user_id = '' }: HandOver) {
  const reply = await SSOTokenService.login({ token, user_id })
  // Refused, or declined because of a session elsewhere.
  if (!reply.data?.access_token || !g.User.sessionId) throw reply.errorString || 'No session was opened.'
  const { user_name, login_time } = reply.data
  const userData = { user_name, user_id: reply.data.user_id, login_time }
  await host.loginResult('success', { token, sessionResponce: asSent(reply), guestUser: false, userData })
  await showSession()
}

async function showSession() {
  if (!g.User.sessionId) throw 'No session was opened.'
  host.isSDKLogin = true
  await openLandingPageOfPhone()
}

/** Waits for the sync of the guest's watchlists, but opens the landing page even if it fails or hangs. */
async function routeGuestUserToWatchList() {
  host.isSDKLogin = true
  for (const topic of ['MENU_SHOW_HIDE', 'MENU_FONT_ZOOM'] as const) g.pubsub.publish(topic)
  await atMost(15_000, AppsyncDbService.signingCognitoForTradingUser())
  await openGuestLandingPage()
}

async function loginFailed(error: unknown) {
  logError('InitializePage', 'loginFailed', error)
  host.isSDKLogin = false
  await host.loginResult('fail', error)
}
