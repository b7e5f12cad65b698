import { clsCryptoHelper, toBase64, toUtf8 } from '@/core/crypto'
import { g } from '@/core/state'
import type { HttpReply, HttpRequest } from '@/platform/http'
import { fieldOf, messageOf } from './http-failure'

const neverEncrypted = ['cds', 'uploadProfilePicture', 'handshake', 'info']

/** After the handshake, all requests to the gateway are encrypted, except for a few addresses, forms and downloads. */
export function goesEncrypted({ url, body, as }: HttpRequest) {
  // Only the path decides: the query may hold a search text, and the server's name any word.
  const [address = ''] = splitOnce(url, '?')
  const path = address.replace(/^\w+:\/\/[^/]*/, '')
  return (
    !!g.encKeyServer &&
    address.includes(g.URL) &&
    !neverEncrypted.some((text) => path.includes(text)) &&
    !(body instanceof FormData) &&
    as !== 'binary'
  )
}

/** Encrypts the query and the body into one `payload` each. Rejects on a failure, so nothing is sent unencrypted. */
export async function encryptRequest(request: HttpRequest, keyText: string): Promise<HttpRequest> {
  const [address = '', query] = splitOnce(request.url, '?')
  const headers = { ...request.headers, 'x-bts-enc': g.xbts }
  const url = query
    ? `${address}?payload=${encodeURIComponent(toBase64(toUtf8(await cipher(keyText, parametersOf(query)))))}`
    : request.url
  if (request.body == null) return { ...request, url, headers }
  return { ...request, url, headers, body: { payload: await cipher(keyText, request.body) } }
}

async function cipher(keyText: string, value: unknown) {
  const payload = await clsCryptoHelper.encryptWithAEScbc(keyText, JSON.stringify(value))
  if (!payload) throw new Error('The request could not be encrypted.')
  return payload
}

function parametersOf(query: string) {
  const parameters = query.split('&').filter(Boolean)
  return Object.fromEntries(
    parameters.map((parameter) => {
      const [name = '', value = ''] = splitOnce(parameter, '=')
      return [decoded(name), decoded(value)]
    }),
  )
}

function splitOnce(text: string, separator: string) {
  const at = text.indexOf(separator)
  return at < 0 ? [text] : [text.slice(0, at), text.slice(at + separator.length)]
}

/** Callers insert most values without encoding them, so a "%" may be a literal one. */
function decoded(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

export interface DecryptedReply extends HttpReply {
  /** The gateway could not read the request, or the app cannot decrypt the reply: their keys differ. */
  isKeyOutdated?: boolean
  /** The body could not be decrypted, or a successful reply came without a payload. */
  isUnreadable?: boolean
}

/**
 * Replaces the payload by its decrypted value. An empty reply is returned unchanged, and so is an unencrypted error
 * response, which may come from the gateway or from a proxy.
 */
export async function decryptReply(
  reply: HttpReply,
  keyText: string,
  asText: boolean,
): Promise<DecryptedReply> {
  if (reply.body === null || reply.body === '') return reply
  const record = typeof reply.body === 'string' ? parsed(reply.body) : reply.body
  const payload = fieldOf(record, 'payload')
  if (typeof payload !== 'string') {
    if (reply.ok) return { ...reply, isUnreadable: true }
    return { ...reply, isKeyOutdated: /decrypt/i.test(messageOf(record ?? reply.body)) }
  }
  const plain = await clsCryptoHelper.decryptWithAEScbc(keyText, payload)
  const value = plain === undefined ? undefined : parsed(plain)
  if (value === undefined) return { ...reply, isUnreadable: true, isKeyOutdated: true }
  return { ...reply, body: asText && reply.ok && typeof value !== 'string' ? plain : value }
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}
