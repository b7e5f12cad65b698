import { toastservice } from '@/core/dialogs'
import { d, g } from '@/core/state'
import { PlatformError } from '@/platform/error'
import type { HttpReply, HttpRequest } from '@/platform/http'
import type { HttpFailure } from './http-failure'
import { decryptReply, encryptRequest, goesEncrypted } from './payload-encryption'
import { freshReply, hasResetMarker, keepReply, withoutResetMarker } from './reply-cache'
import { announceExpiry, expiryText, hasLostItsSession } from './session-expiry'

const offlineText = 'No Internet. Please Check your internet connection.'
const sentOffline = ['handshake', 'info']
/** What the app reports about itself is no business of the user's. */
const droppedSilently = ['loggerservice/log', 'writetoAnalytics']

/**
 * Stands between every request and the network: refuses what can't be sent now, answers from kept replies, encrypts
 * and decrypts, notices the end of the session. Rejects with an `HttpFailure` and nothing else.
 */
export async function intercept(
  request: HttpRequest,
  next: (request: HttpRequest) => Promise<HttpReply>,
): Promise<HttpReply> {
  const { method = 'GET', url } = request
  refuseOffline(method, url)

  const asText = request.as === 'text'
  const caching = method === 'GET' && g.interceptorMode === 'true' && request.as !== 'binary'
  const key = caching ? withoutResetMarker(url) : url
  const kept = caching && !hasResetMarker(url) ? freshReply(key, asText) : undefined
  if (kept) return kept

  const user = g.User
  const { sessionId } = user
  const reply = await exchange({ ...request, url: key }, asText, next)
  if (!reply.ok) {
    const expired = expiryText(reply.body)
    if (expired) announceExpiry(expired, sessionId)
    throw refusal(reply)
  }
  if (hasLostItsSession(reply.body)) announceExpiry('Session Expired!', sessionId)
  // A reply that comes after a change of user belongs to nobody; a guest who logs in keeps his record.
  if (caching && user === g.User && sessionId === user.sessionId) keepReply(key, reply)
  return reply
}

function refuseOffline(method: string, url: string) {
  if (d.NetWorkConnected || !['POST', 'PUT'].includes(method)) return
  if (sentOffline.some((text) => url.includes(text))) return
  if (!droppedSilently.some((text) => url.includes(text))) toastservice.showAtBottom(offlineText)
  throw failure(offlineText, 0)
}

async function exchange(
  request: HttpRequest,
  asText: boolean,
  next: (request: HttpRequest) => Promise<HttpReply>,
) {
  let status = 0
  try {
    const keyText = goesEncrypted(request) ? g.encKeyServer : undefined
    const reply = await next(keyText ? await encryptRequest(request, keyText) : request)
    status = reply.status
    return keyText ? await decryptReply(reply, keyText, asText) : reply
  } catch (cause) {
    // A success that was no JSON has lost its status on the way; it was an answer all the same.
    const unreadable = cause instanceof PlatformError && cause.kind === 'unreadable'
    throw failure(cause instanceof Error ? cause.message : String(cause), unreadable ? 200 : status)
  }
}

const failure = (msg: string, status: number): HttpFailure => ({ error: undefined, msg, status })

const refusal = ({ status, statusText, body }: HttpReply): HttpFailure => ({
  error: body,
  msg: `${status} - ${statusText} Details: ${JSON.stringify(body)}`,
  status,
})
