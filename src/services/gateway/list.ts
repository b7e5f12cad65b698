import { asking, HttpService, timediff } from '@/core/http'
import { g } from '@/core/state'
import { readReply, type ApiResponse, type Contents } from './reply'

/**
 * "false": only the kept reply, {} when there is none that is still fresh; nothing is sent. "true": a fresh reply,
 * which is then the kept one. Without either, the kept reply while it is fresh, else a new one.
 */
export type Reset = 'true' | 'false' | ''

/** Lists that screens draw twice: at once from the kept reply, and again when the fresh one is there. */
export async function readList<Data, Metadata>(
  path: string,
  reset: Reset | undefined,
  contents: Contents<Data, Metadata>,
): Promise<ApiResponse<Data, Metadata>> {
  if (reset !== 'false')
    return readReply(
      await HttpService.getJson<ApiResponse>(g.VirtualDirectory, reset ? asking(path) : path),
      contents,
    )
  const entry = g.User.cacheurl.get(g.VirtualDirectory + path)
  return readReply(entry && timediff(entry) ? (entry.response.body as ApiResponse) : {}, contents)
}
