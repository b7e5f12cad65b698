import { clsConstants } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { HttpService, serverMessage } from '@/core/http'
import { logError } from '@/core/log'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { RestApiService } from '@/services/authentication'
import { choose } from '@/ui/overlays'
import { bringMissingConfiguration } from '../initialize/configuration'
import { atMost } from '../start/at-most'
import { pluginsInitialize } from '../start/device-details'
import { isHandshakeOver } from '../start/handshake'
import type { LoginRecord, LoginResponse } from './records'

/** First or only steps; the token of a second step says nothing about how the client logs in. */
const firstSteps = ['PASSWORD', 'PASSWORD_TDES', 'MPIN', 'FINGERPRINT']

/** Whose login was asked for last. What comes after somebody else has begun to log in opens nothing. */
let latestClient = ''

/**
 * A login goes encrypted, with the broker's key and with the phone's id. Mostly all three have long been there.
 * Rejects, like a login without an answer, rather than let a password overtake a slow handshake.
 */
export async function readyToLogIn() {
  const rest = atMost(5000, Promise.allSettled([bringMissingConfiguration(), pluginsInitialize()]))
  if (!(await isHandshakeOver(20_000))) throw 'Oops something went wrong. Unable to proceed.'
  await rest
}

/**
 * Logs in with a password, a fingerprint or the token of a second step. Resolves once the reply has been dealt with:
 * see `LoginResponse` for the four outcomes. When a session has been opened, its first screen is on its way.
 * Rejects when the request fails, with the gateway's refusal (`errorCode`, `message`) or a bare text.
 */
export async function login(request: LoginRecord): Promise<LoginResponse> {
  if (firstSteps.includes(request.login_type)) g.loginType = request.login_type
  latestClient = request.user_id
  await readyToLogIn()
  const reply = await send(request).catch((error: unknown) => {
    if (refusesApiKey(error)) return getNewAPIKey(error, request)
    throw error
  })
  return latestClient === request.user_id ? processLoginResponse(reply, request) : reply
}
export const loginWithMPIN = login

const send = (request: LoginRecord) => RestApiService.getLoginResponse(request)

const keyRefusals = ['API KEY EXPIRED.', 'API KEY MUST BE PROVIDED.', 'INCORRECT API KEY.']

function refusesApiKey(error: unknown) {
  const { message } = Object(error) as { message?: unknown }
  return typeof message === 'string' && keyRefusals.includes(message.trim().toUpperCase())
}

/**
 * The configuration's sync may bring a new key while a login waits. The key is looked at six times, a second apart;
 * a new one sends the login once more.
 */
export async function getNewAPIKey(
  refusal: unknown,
  request: LoginRecord,
  attempt = 1,
): Promise<LoginResponse> {
  if (settings.loginApiKey !== request.api_key) {
    request.api_key = settings.loginApiKey
    return send(request)
  }
  if (attempt > 5) throw refusal
  await new Promise((resolve) => setTimeout(resolve, 1000))
  return getNewAPIKey(refusal, request, attempt + 1)
}

/**
 * Deals with the reply of a login and answers the reply that decided, which after a login by force is another one.
 * Logins that a host app has kept come here too.
 */
export async function processLoginResponse(
  reply: LoginResponse,
  request: LoginRecord,
): Promise<LoginResponse> {
  const { data } = reply
  if (reply.status !== 'success') {
    toastservice.showWithButtonDismissOnPageChange(reply.errorString || reply.message || '')
  } else if (data?.register_token) {
    keepRegistration(reply)
  } else if (data?.logonstatus) {
    return forceLogin(reply, request, processLoginResponse)
  } else {
    await (await import('./session-set-up')).openSession(reply)
  }
  return reply
}

/** A second factor must follow: its screen reads from the user record which one, and sends the token. */
function keepRegistration(reply: LoginResponse) {
  const account = reply.data?.sso_response
  g.User.registerresponse = reply
  if (account?.TradingClientID) g.User.userId = account.TradingClientID
  if (account) g.User.aliasID = account.UserID ?? ''
}

/** The client is logged in elsewhere: he decides whether that session ends. `process` takes the reply that follows. */
export async function forceLogin<Request extends object>(
  reply: LoginResponse,
  request: Request,
  process: (reply: LoginResponse, request: Request) => Promise<LoginResponse>,
): Promise<LoginResponse> {
  if (reply.data?.messageCode !== 'FORCELOGIN') return reply
  const agreed = await choose({
    title: 'FORCE LOGIN',
    message: reply.result?.message,
    buttons: [
      { text: 'Confirm', value: true },
      { text: 'cancel', value: false, look: 'quiet' },
    ],
  })
  if (!agreed) return reply
  try {
    const path = `${clsConstants.AUTHENTICATION}${g.LocalComId}v1/applogin`
    const forced = await HttpService.postJson<LoginResponse>(g.VirtualDirectory, path, {
      ...request,
      forceLogin: true,
    })
    return await process(forced, request)
  } catch (error) {
    logError('AuthenticationService', 'forceLogin', error)
    toastservice.showAtBottom(serverMessage(error) || 'Oops something went wrong. Unable to proceed.')
    return reply
  }
}
