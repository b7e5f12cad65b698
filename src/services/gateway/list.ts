import { asking, HttpService, timediff } from '@/core/http'
import { g } from '@/core/state'
import type { ApiResponse } from './reply'

/**
 * "false": only the kept reply, {} when there is none that is still fresh; nothing is sent. "true": a fresh reply,
 * which is then the kept one. Without either, the kept reply while it is fresh, else a new one.
 */
export type Reset = 'true' | 'false' | ''

/** Lists that screens draw twice: at once from the kept reply, and again when the fresh one is there. */
export async function readList<Reply extends ApiResponse>(path: string, reset?: Reset): Promise<Reply> {
  if (reset !== 'false') return HttpService.getJson<Reply>(g.VirtualDirectory, reset ? asking(path) : path)
  const entry = g.User.cacheurl.get(g.VirtualDirectory + path)
  return (entry && timediff(entry) ? entry.response.body : {}) as Reply
}
