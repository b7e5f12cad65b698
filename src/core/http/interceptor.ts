import { toastservice } from '@/core/dialogs'
import { d, g } from '@/core/state'
import { PlatformError } from '@/platform/error'
import type { HttpReply, HttpRequest } from '@/platform/http'
import { answeredTogether } from './equal-reads'
import type { HttpFailure } from './http-failure'
import { renewKey } from './key-renewal'
import { decryptReply, encryptRequest, goesEncrypted, type DecryptedReply } from './payload-encryption'
import {
  forgetReplies,
  freshReply,
  hasResetMarker,
  isMasterData,
  keepReply,
  withoutResetMarker,
  writesTo,
} from './reply-cache'
import { isRead, mayRepeat } from './request-kinds'
import { announceExpiry, expiryText, hasLostItsSession } from './session-expiry'

type Send = (request: HttpRequest) => Promise<HttpReply>

const offlineText = 'No Internet. Please Check your internet connection.'
/** The handshake is tried even when the phone reports no network. */
const sentOffline = ['handshake', 'info']
/** Log and analytics records. Their failures are not shown, and start no handshake, whose failure would be logged. */
const isTelemetry = (url: string) =>
  ['loggerservice/log', 'writetoAnalytics'].some((text) => url.includes(text))

/**
 * Every request passes through here: the offline check, the reply cache, encryption with the renewal of its key, and
 * the detection of an expired session. Rejects with an `HttpFailure` and nothing else.
 */
export async function intercept(request: HttpRequest, next: Send): Promise<HttpReply> {
  const { method = 'GET', url } = request
  refuseOffline(method, url)

  const caching =
    method === 'GET' && isRead(request) && g.interceptorMode === 'true' && request.as !== 'binary'
  const key = caching ? withoutResetMarker(url) : url
  const cached = caching && !hasResetMarker(url) ? freshReply(key, request.as === 'text') : undefined
  if (cached) return cached

  const user = g.User
  const { sessionId } = user
  // A guest who logs in keeps the same record, so the session is compared too.
  const isSameSession = () => user === g.User && sessionId === user.sessionId
  const writes = writesTo(key)
  const sent = { ...request, url: key }
  const exchanged = exchangeWithRenewal(sent, next, isSameSession)
  const mayJoin = isRead(request) && request.as !== 'binary'
  const reply = await (mayJoin ? answeredTogether(sent, exchanged) : exchanged).finally(() => {
    // Also after a failure: the gateway may have made the change all the same.
    if (!isRead(request)) forgetReplies(key)
  })
  if (!reply.ok) {
    // An unreadable 401 ends the session only after a renewal of the key was tried, and a write does not wait for that.
    const staysUnauthorized = reply.status === 401 && reply.isUnreadable && mayRepeat(request)
    const expired = staysUnauthorized ? 'Session Expired!' : expiryText(reply.body)
    if (expired) announceExpiry(expired, sessionId)
    throw refusal(reply)
  }
  if (reply.isUnreadable) throw failure('The reply could not be decrypted.', reply.status)
  if (hasLostItsSession(reply.body)) announceExpiry('Session Expired!', sessionId)
  // When a write has finished meanwhile, the reply may show the state before it.
  const isCurrent = writes === writesTo(key) || isMasterData(key)
  if (caching && isSameSession() && isCurrent) keepReply(key, reply)
  return reply
}

/**
 * For a request that carries the token of an earlier session. It is encrypted like any other, but its reply never ends
 * the current session or touches the cache. Resolves with the reply, whatever its status.
 */
export const sendOutsideSession = (request: HttpRequest, next: Send) =>
  exchangeWithRenewal(request, next, () => true)

function refuseOffline(method: string, url: string) {
  if (d.NetWorkConnected || !['POST', 'PUT'].includes(method)) return
  if (sentOffline.some((text) => url.includes(text))) return
  if (!isTelemetry(url)) toastservice.showAtBottom(offlineText)
  throw { ...failure(offlineText, 0), unsent: { reason: offlineText } } satisfies HttpFailure
}

/** When the gateway has changed its key, agrees on a new one and repeats the request once, if it may be repeated. */
async function exchangeWithRenewal(request: HttpRequest, next: Send, isSameSession: () => boolean) {
  const keyText = g.encKeyServer
  const reply = await exchange(request, next)
  if (!reply.isKeyOutdated || !keyText || isTelemetry(request.url)) return reply
  const renewed = renewKey(keyText)
  return mayRepeat(request) && (await renewed) && isSameSession() ? exchange(request, next) : reply
}

async function exchange(request: HttpRequest, next: Send): Promise<DecryptedReply> {
  let status = 0
  let sent = false
  try {
    const keyText = goesEncrypted(request) ? g.encKeyServer : undefined
    const outgoing = keyText ? await encryptRequest(request, keyText) : request
    sent = true
    const reply = await next(outgoing)
    status = reply.status
    return keyText ? await decryptReply(reply, keyText, request.as === 'text') : reply
  } catch (cause) {
    // A success that was no JSON arrives here without its status, but the server did respond.
    const unreadable = cause instanceof PlatformError && cause.kind === 'unreadable'
    const failed = failure(cause instanceof Error ? cause.message : String(cause), unreadable ? 200 : status)
    throw sent ? failed : ({ ...failed, unsent: { reason: '' } } satisfies HttpFailure)
  }
}

const failure = (msg: string, status: number): HttpFailure => ({ error: undefined, msg, status })

const refusal = ({ status, statusText, body }: HttpReply): HttpFailure => ({
  error: body,
  msg: `${status} - ${statusText} Details: ${JSON.stringify(body)}`,
  status,
})
