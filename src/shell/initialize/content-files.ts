import { SqliteService } from '@/core/database'
import { HttpService } from '@/core/http'
import { count, knows, oneOf, record, rows, text, type Kind } from '@/core/kinds'
import { logError } from '@/core/log'
import type { CacheRoute } from '@/core/records'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'

/** Where the content server keeps the files of this broker. */
export const contentFolder = () => `${settings.contentServer}${g.SubLocalComId || g.LocalComId}${g.versionId}`

/** The sections of the markets home, which reads what they hold. */
export async function loadTabInfo() {
  try {
    const file = await HttpService.getStaticFile(`${contentFolder()}/tabInfo.json`)
    const tabs = rows(record({}))(JSON.parse(file))
    if (tabs.length) g.tabInfoData = tabs
  } catch (error) {
    logError('InitializePage', 'setAppConfig', error)
  }
}

const storedRoutes = 'CACHEROUTE'

const cacheRoute = record({
  id: text,
  url: text,
  ttl: count,
  unit: oneOf('s', 'm', 'h', 'd'),
  flushId: text,
  type: text,
})

/** Without a lifetime a rule says nothing, and without an address it would hold for all of them. */
const readRoutes: Kind<CacheRoute[]> = (list) =>
  rows(cacheRoute)(list).filter((route) => knows(route, 'url', 'ttl', 'unit'))

/** Loads the cache lifetimes: the broker's own rules, else the common ones, else the last valid ones. */
export async function getCacheRoutes() {
  const query = `?random=${Date.now()}`
  const common = `${settings.contentServer}0/${g.versionId}`
  const ask = (folder: string) => HttpService.getStaticFile(`${folder}/cachedRoutes.json${query}`)
  try {
    const file = await ask(contentFolder()).catch(() => ask(common))
    await setCacheRoutes(readRoutes(JSON.parse(file)))
  } catch (error) {
    logError('InitializePage', 'getCacheRoutes', error)
    const stored = readRoutes(await LocalStorageService.getItem(storedRoutes).catch(() => null))
    if (stored.length) g.cacheRoutes = stored
  }
}

async function setCacheRoutes(routes: CacheRoute[]) {
  if (!routes.length) return
  g.cacheRoutes = routes
  g.defaultCache = routes.find(({ id }) => id === 'DEFAUTLCACHE') ?? g.defaultCache
  await LocalStorageService.setItem(storedRoutes, routes)
  await dropStaleReplies(routes)
}

/** When a rule's mark changes, the replies cached under the old mark become stale. */
async function dropStaleReplies(routes: CacheRoute[]) {
  const replies = g.User.cacheurl
  const marked = routes.filter(({ flushId }) => flushId)
  for (const entry of [...replies.values()]) {
    if (!marked.some(({ url, flushId }) => entry.url.includes(url) && entry.flushId !== flushId)) continue
    replies.delete(entry.url)
    await SqliteService.removeCacheItems('interceptor', entry)
  }
}
