import { markRaw } from 'vue'
import { insertCacheItems } from '@/core/database/rows'
import type { CachedReply, CacheEntry } from '@/core/records'
import { g } from '@/core/state'
import type { HttpReply } from '@/platform/http'
import { fieldOf } from './http-failure'
import { timediff } from './timediff'

/** An entry keeps its reply as text, so whoever reads `response` gets a copy of his own to change as he likes. */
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

/** The address with the marker that asks for a fresh reply. It never reaches the gateway. */
export const asking = (path: string) =>
  g.interceptorMode === 'true' ? `${path}${path.includes('?') ? '&' : '?'}${marker}` : path

export function freshReply(url: string, asText: boolean): HttpReply | undefined {
  const entry = g.User.cacheurl.get(url)
  if (!entry || !timediff(entry)) return
  const { headers = {}, ...reply } = entry.response
  // The same file may be asked for as text and as JSON.
  if ((typeof reply.body === 'string') !== asText) return
  return { ...reply, headers, ok: true }
}

export function keepReply(url: string, reply: HttpReply) {
  const state = fieldOf(reply.body, 'status')
  if (!reply.body || state === 0 || state === 'error' || !g.cacheRoutes.length) return
  const found = g.cacheRoutes.find((route) => url.includes(route.url))
  const route = found ?? g.defaultCache
  if (!route) return
  const { ttl, unit, flushId, type, reqDiff } = route
  const { status, statusText, headers, body } = reply
  const entry = cacheEntry(
    { ttl, unit, flushId, type, reqDiff, url, cachedTime: new Date() },
    JSON.stringify({ status, statusText, url: reply.url, headers, body }),
  )
  const replies = g.User.cacheurl
  // Most addresses, those of searches for one, are never asked for again: a day of them would fill the memory.
  for (const old of replies.values()) if (!timediff(old)) replies.delete(old.url)
  replies.set(url, entry)
  if (found?.type === 'db') void insertCacheItems('interceptor', [entry])
}
