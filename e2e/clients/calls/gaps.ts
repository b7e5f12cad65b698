import { vi } from 'vitest'
import { g } from '@/core/state'
import { resetClientCaches } from '@/core/sync'
import { http, type HttpReply, type HttpRequest } from '@/platform/http'
import { at, put, type Gap, type Json, type Path } from '@/services/testing/gaps'

const { request } = http
const sent = vi.spyOn(http, 'request')

function forgetReplies() {
  g.User.cacheurl.clear()
  resetClientCaches()
}

/** Makes a call once for real, and returns how to repeat it on the same replies with a gap in its last one. */
export async function recorded(call: () => Promise<unknown>) {
  const replies: [address: string, reply: HttpReply][] = []
  const addressOf = ({ method = 'GET', url }: HttpRequest) => `${method} ${url}`
  sent.mockImplementation(async (one: HttpRequest) => {
    const reply = await request(one)
    replies.push([addressOf(one), structuredClone(reply)])
    return reply as never
  })
  forgetReplies()
  const whole = await call()
  /** Null for a call that is answered on the phone. */
  const body = (replies.at(-1)?.[1].body ?? null) as Json
  shorten(body)

  async function repeat(gap?: Gap) {
    const left = structuredClone(replies)
    if (gap) put(left.at(-1)![1].body as Json, gap)
    sent.mockImplementation(async (one: HttpRequest) => {
      const at = left.findIndex(([address]) => address === addressOf(one))
      return left.splice(Math.max(at, 0), 1)[0]![1] as never
    })
    forgetReplies()
    return call()
  }
  return { whole, body, repeat }
}

/** Two rows show everything: one gets the gap, and the other must stay. */
function shorten(value: Json) {
  if (Array.isArray(value))
    value.splice(0, value.length, ...[...value, ...structuredClone(value)].slice(0, 2))
  if (value && typeof value === 'object') Object.values(value).forEach(shorten)
}

/** Where a reply holds what was asked for. The rest of its envelope says how the request went. */
export const contentsOf = (body: Json): Path =>
  [['data'], ['result'], ['ResponseObject', 'resultset']].find((path) => at(body, path) !== undefined) ?? []

/** Where the call's result has a value of the reply. Undefined when the call makes something else of it. */
export function placeIn(whole: unknown, body: Json, path: Path): Path | undefined {
  const kindOf = (value: unknown) => (Array.isArray(value) ? 'list' : typeof value)
  const kind = kindOf(at(body, path))
  const places = [path, ['resp', ...path], path.slice(contentsOf(body).length)]
  return places.find((place) => {
    const found = at(whole, place)
    return found !== undefined && (kindOf(found) === kind || typeof found !== 'object')
  })
}

/** The lists that have fewer rows in `reply` than in `whole`. At the `gap` itself, `lost` rows may be missing. */
export function shorterLists(whole: unknown, reply: unknown, gap: Path, lost: number): string[] {
  const visit = (before: unknown, after: unknown, path: Path): string[] => {
    if (!before || typeof before !== 'object' || path.join() === gap.join()) return []
    const isOwner = path.join() === gap.slice(0, -1).join()
    const missing = Array.isArray(before) ? before.length - (Array.isArray(after) ? after.length : 0) : 0
    if (missing > (isOwner ? lost : 0)) return [path.join('.')]
    // Rows that stay move up by one.
    return Object.keys(before).flatMap((name, i) =>
      i < missing
        ? []
        : visit(at(before, [name]), at(after, [missing ? i - missing : name]), [...path, name]),
    )
  }
  return visit(whole, reply, [])
}
