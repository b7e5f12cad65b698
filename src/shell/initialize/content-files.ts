import { SqliteService } from '@/core/database'
import { HttpService } from '@/core/http'
import { rows } from '@/core/kinds'
import { logError } from '@/core/log'
import type { CacheRoute, GatewayRow } from '@/core/records'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'

/** Where the content server keeps the files of this broker. */
export const contentFolder = () => `${settings.contentServer}${g.SubLocalComId || g.LocalComId}${g.versionId}`

/** The records of a file's list; each reader takes them as they are. */
const readList = <Row>(text: string) => rows((entry) => entry as Row)(JSON.parse(text))

/** The sections of the markets home. */
export async function loadTabInfo() {
  try {
    const tabs = readList<GatewayRow>(await HttpService.getStaticFile(`${contentFolder()}/tabInfo.json`))
    if (tabs.length) g.tabInfoData = tabs
  } catch (error) {
    logError('InitializePage', 'setAppConfig', error)
  }
}

const storedRoutes = 'CACHEROUTE'

/** Loads the cache lifetimes: the broker's own rules, else the common ones, else the last valid ones. */
export async function getCacheRoutes() {
  const query = `?random=${Date.now()}`
  const common = `${settings.contentServer}0/${g.versionId}`
  const ask = (folder: string) => HttpService.getStaticFile(`${folder}/cachedRoutes.json${query}`)
  try {
    const text = await ask(contentFolder()).catch(() => ask(common))
    await setCacheRoutes(readList(text))
  } catch (error) {
    logError('InitializePage', 'getCacheRoutes', error)
    const stored = await LocalStorageService.getItem<CacheRoute[]>(storedRoutes).catch(() => null)
    if (Array.isArray(stored) && stored.length) g.cacheRoutes = stored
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
