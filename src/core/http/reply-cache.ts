import { markRaw } from 'vue'
import { insertCacheItems } from '@/core/database/rows'
import type { CachedReply, CacheEntry } from '@/core/records'
import { g } from '@/core/state'
import type { HttpReply } from '@/platform/http'
import { isRefusal } from './http-failure'
import { timediff } from './timediff'

/** An entry keeps its reply as text, so each reader of `response` gets a copy that it may change. */
export function cacheEntry(fields: Omit<CacheEntry, 'response'>, response: string): CacheEntry {
  return markRaw({
    ...fields,
    get response() {
      return JSON.parse(response) as CachedReply
    },
  })
}

const marker = 'reset=true'
export const hasResetMarker = (url: string) => url.includes(marker)
export const withoutResetMarker = (url: string) => url.replace(`&${marker}`, '').replace(`?${marker}`, '')

/** Adds the marker that bypasses the cache. The interceptor removes it before the request is sent. */
export const asking = (path: string) =>
  g.interceptorMode === 'true' ? `${path}${path.includes('?') ? '&' : '?'}${marker}` : path

/** Returns the cached reply for this address, unless it has expired. */
export function freshReply(url: string, asText: boolean): HttpReply | undefined {
  const entry = g.User.cacheurl.get(url)
  if (!entry || !timediff(entry)) return
  const { headers = {}, ...reply } = entry.response
  // An earlier version of the app may have stored a refusal on the phone.
  if (isRefusal(reply.body)) return
  // The same file may be requested as text and as JSON.
  if ((typeof reply.body === 'string') !== asText) return
  return { ...reply, headers, ok: true }
}

/** The gateway's service that an address belongs to: its first path segment. "" for other servers. */
function serviceOf(url: string) {
  const base = g.VirtualDirectory
  return url.startsWith(base) ? url.slice(base.length).split(/[/?]/, 1)[0]! : ''
}

const writeCounts = new Map<string, number>()

/** The number of finished writes to the service of this address. */
export const writesTo = (url: string) => writeCounts.get(serviceOf(url)) ?? 0

/**
 * After a write, the lists of the same service must be requested again: an order changes the order book, the positions
 * and the funds. Master data stays.
 */
export function forgetReplies(url: string) {
  const service = serviceOf(url)
  if (!service) return
  writeCounts.set(service, writesTo(url) + 1)
  const replies = g.User.cacheurl
  for (const entry of replies.values())
    if (!isMasterData(entry.url) && serviceOf(entry.url) === service) replies.delete(entry.url)
}

const routeOf = (url: string) => g.cacheRoutes.find((route) => url.includes(route.url))

/** Replies of a "db" route are stored on the phone. Those of the default route never are, whatever its type. */
export const isMasterData = (url: string) => routeOf(url)?.type === 'db'

export function keepReply(url: string, reply: HttpReply) {
  if (!reply.body || isRefusal(reply.body) || !g.cacheRoutes.length) return
  const route = routeOf(url) ?? g.defaultCache
  if (!route) return
  const { ttl, unit, flushId, type, reqDiff } = route
  const { status, statusText, headers, body } = reply
  const entry = cacheEntry(
    { ttl, unit, flushId, type, reqDiff, url, cachedTime: new Date() },
    JSON.stringify({ status, statusText, url: reply.url, headers, body }),
  )
  const replies = g.User.cacheurl
  // Most addresses, such as searches, are never requested again; without this they would fill the memory.
  for (const old of replies.values()) if (!timediff(old)) replies.delete(old.url)
  replies.set(url, entry)
  if (isMasterData(url)) void insertCacheItems('interceptor', [entry])
}
