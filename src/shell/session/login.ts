import { atMost } from '@/core/at-most'
import { toastservice } from '@/core/dialogs'
import { serverMessage } from '@/core/http'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { clsAPIParser, RestApiService } from '@/services/authentication'
import { replyText } from '@/services/gateway'
import { choose } from '@/ui/overlays'
import { bringMissingConfiguration, renewConfiguration } from '../initialize/configuration'
import { pluginsInitialize } from '../start/device-details'
import { isHandshakeOver } from '../start/handshake'
import type { LoginRecord, LoginResponse } from './records'

/** Login types of a first step. A second step always has the type "TOKEN", which must not become `g.loginType`. */
const firstSteps = ['PASSWORD', 'PASSWORD_TDES', 'MPIN', 'FINGERPRINT']

const unable = 'Oops something went wrong. Unable to proceed.'

/** The user id of the latest login request. A late reply for another user must not open a session. */
let latestUserId = ''

/**
 * Waits for what a login needs: the handshake, the broker's API key and the device id. Rejects when the handshake is
 * too slow, so that a password is not sent unencrypted.
 */
export async function readyToLogIn() {
  const rest = atMost(5000, Promise.allSettled([bringMissingConfiguration(), pluginsInitialize()]))
  if (!(await isHandshakeOver(30_000))) throw unable
  await rest
}

/**
 * Logs in with a password, an M-PIN, a fingerprint or the token of a second step. Resolves once the reply has been
 * processed; `LoginResponse` lists the four outcomes. If a session was opened, its first screen is already opening.
 * Rejects with the gateway's refusal (`errorCode`, `message`) or a plain text when the request fails.
 */
export async function login(request: LoginRecord): Promise<LoginResponse> {
  if (firstSteps.includes(request.login_type)) g.loginType = request.login_type
  latestUserId = request.user_id
  await readyToLogIn()
  const reply = await send(request).catch((error: unknown) => {
    if (!refusesApiKey(error)) throw error
    void renewConfiguration()
    return getNewAPIKey(error, request)
  })
  return latestUserId === request.user_id ? processLoginResponse(reply, request) : reply
}

const send = (request: LoginRecord) => RestApiService.getLoginResponse(request)

const keyRefusals = ['API KEY EXPIRED.', 'API KEY MUST BE PROVIDED.', 'INCORRECT API KEY.']

function refusesApiKey(error: unknown) {
  const { message } = Object(error) as { message?: unknown }
  return typeof message === 'string' && keyRefusals.includes(message.trim().toUpperCase())
}

/**
 * Retries a login that was refused for its API key, if the configuration sync brings a new key. Checks six times, a
 * second apart, then rethrows the refusal.
 */
async function getNewAPIKey(refusal: unknown, request: LoginRecord, attempt = 1): Promise<LoginResponse> {
  if (settings.loginApiKey !== request.api_key) {
    request.api_key = settings.loginApiKey
    return send(request)
  }
  if (attempt > 5) throw refusal
  await new Promise((resolve) => setTimeout(resolve, 1000))
  return getNewAPIKey(refusal, request, attempt + 1)
}

/** Processes a login reply and returns the final one, which after a forced login is the second reply. */
async function processLoginResponse(reply: LoginResponse, request: LoginRecord): Promise<LoginResponse> {
  const { data } = reply
  if (reply.status !== 'success') {
    showRefusal(reply)
  } else if (data?.register_token) {
    keepRegistration(reply)
  } else if (data?.logonstatus) {
    return forceLogin(reply, request, clsAPIParser.getLoginRequest, processLoginResponse)
  } else {
    await (await import('./session-set-up')).openSession(reply)
  }
  return reply
}

/** Every refusal says something, also when the gateway gives no reason. */
export function showRefusal(reply: LoginResponse) {
  toastservice.showWithButtonDismissOnPageChange(reply.errorString || replyText(reply) || unable)
}

/** Stores a first step's reply. The second-factor screens read the required factor and the token from it. */
function keepRegistration(reply: LoginResponse) {
  const account = reply.data?.sso_response
  g.User.registerresponse = reply
  if (account?.TradingClientID) g.User.userId = account.TradingClientID
  if (account) g.User.aliasID = account.UserID
}

/**
 * Asks a user who is logged in elsewhere whether to end that session. If so, the same body goes out again, and `process`
 * handles the new reply. Where the gateway does not offer that, the user learns why the login goes no further.
 */
export async function forceLogin<Request>(
  reply: LoginResponse,
  request: Request,
  bodyOf: (request: Request) => object | null,
  process: (reply: LoginResponse, request: Request) => Promise<LoginResponse>,
): Promise<LoginResponse> {
  const message =
    replyText(reply.result) || replyText(reply) || 'You are already logged in on another device.'
  if (reply.data?.messageCode !== 'FORCELOGIN') {
    toastservice.showWithButtonDismissOnPageChange(message)
    return reply
  }
  const agreed = await choose({
    title: 'FORCE LOGIN',
    message,
    buttons: [
      { text: 'Confirm', value: true },
      { text: 'cancel', value: false, look: 'quiet' },
    ],
  })
  if (!agreed) return reply
  try {
    return await process(await RestApiService.getForcedLoginResponse(bodyOf(request)), request)
  } catch (error) {
    toastservice.showAtBottom(serverMessage(error) || unable)
    return reply
  }
}
