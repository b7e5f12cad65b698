import { clsConstants } from '@/core/constants'
import { g } from '@/core/state'
import { http, type HttpRequest } from '@/platform/http'
import { intercept } from './interceptor'
import { isRead } from './request-kinds'

// The address is always `base` + `path`. Every call resolves with the reply's body or rejects with an `HttpFailure`.

type Headers = Record<string, string>

/** In milliseconds, for the whole of a request. */
const timeout = 60_000
/**
 * A request that has no sign of an answer after so long will get none. On a slow line a phone waits twice, because it first
 * asks whether it may send the request. Less than the 30 s after which `send` holds an order back.
 */
const patience = 25_000
/** A web view sends so many requests to a server at once. Further ones wait for their turn. */
const atOnce = 6
/** The addresses of the requests that have not ended. */
const underWay: string[] = []

/** Reads can be repeated, and so can the change of a watchlist. Other writes get the whole time. */
const endsSoon = (request: HttpRequest) =>
  isRead(request) || (request.method !== 'POST' && request.url.includes(clsConstants.APPSYNC_WATCHLIST_URL))

function exchange(request: HttpRequest) {
  const { method = 'GET', url } = request
  // A web view holds a read back until an equal one has ended. It may pass, but leaves places to another read and an order.
  const isRepeated = method === 'GET' && underWay.includes(url)
  const mustWait = underWay.length >= (isRepeated ? atOnce - 2 : atOnce)
  const limits = mustWait || !endsSoon(request) ? { timeout } : { timeout, patience }
  const cache = isRepeated && !mustWait ? 'no-store' : 'default'
  underWay.push(url)
  return http
    .request({ ...request, ...limits, cache })
    .finally(() => underWay.splice(underWay.indexOf(url), 1))
}

async function send<T>(request: HttpRequest): Promise<T> {
  const reply = await intercept(request, exchange)
  return reply.body as T
}

const apiKey = (): Headers => (g.X_API_KEY ? { 'x-api-key': g.X_API_KEY } : {})
const bearer = (): Headers => ({ Authorization: `Bearer ${g.User.sessionId}` })
const session = (): Headers => ({ ...(g.User.sessionId ? bearer() : {}), ...apiKey() })
const tenant = (): Headers => ({ jTenantToken: '1', jTenantID: g.LocalComId.slice(0, -1), ...apiKey() })

/** Without a session, `key` is sent as the only header. With a session it is ignored. */
export const getJson = <T = unknown>(base: string, path: string, key?: string | null) =>
  send<T>({ url: base + path, headers: key && !g.User.sessionId ? { api_key: key } : session() })

export const getJsonForSearch = <T = unknown>(base: string, path: string) => getJson<T>(base, path)

/** The body is sent as JSON, except for `FormData`. */
export const postJson = <T = unknown>(base: string, path: string, body?: unknown) =>
  send<T>({ method: 'POST', url: base + path, headers: session(), body })

export const putJson = <T = unknown>(base: string, path: string, body?: unknown) =>
  send<T>({ method: 'PUT', url: base + path, headers: session(), body })

export const deleteJson = <T = unknown>(base: string, path: string) =>
  send<T>({ method: 'DELETE', url: base + path, headers: session() })

export const get = (base: string, path: string) =>
  send<string>({ url: base + path, headers: session(), as: 'text' })

export const getWithHeaders = <T = unknown>(base: string, path: string) =>
  send<T>({ url: base + path, headers: { ...bearer(), ...tenant() } })

export const postWithHeaders = <T = unknown>(base: string, path: string, body: unknown) =>
  send<T>({ method: 'POST', url: base + path, headers: apiKey(), body })

export const postWithHeadersCDS = <T = unknown>(base: string, path: string, body: unknown) =>
  send<T>({ method: 'POST', url: base + path, headers: tenant(), body })

/** `request` is the request's text, followed by "/" and the socket's session token if it needs one. */
export function post<T = unknown>(base: string, path: string, request: string) {
  const [strRequest, strOCToken] = request.split('/')
  const body = strOCToken ? { strRequest, strOCToken, EncOCToken: true } : { strRequest }
  return send<T>({ method: 'POST', url: base + path, headers: apiKey(), body })
}

export const getWithOutHeader = <T = unknown>(url: string) => send<T>({ url })
export const getStaticFile = (url: string) => send<string>({ url, as: 'text' })
export const getStaticPdfFile = (url: string) => send<Uint8Array<ArrayBuffer>>({ url, as: 'binary' })
