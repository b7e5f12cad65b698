import { vi } from 'vitest'
import { g } from '@/core/state'
import { http, type HttpReply, type HttpRequest } from '@/platform/http'
import { put, type Gap, type Json } from '@/services/testing/gaps'

const { request } = http
const sent = vi.spyOn(http, 'request')

/** Makes a call once for real, and returns how to repeat it on the same replies with a gap in its last one. */
export async function recorded(call: () => Promise<unknown>) {
  const replies: [address: string, reply: HttpReply][] = []
  const addressOf = ({ method = 'GET', url }: HttpRequest) => `${method} ${url}`
  sent.mockImplementation(async (one: HttpRequest) => {
    const reply = await request(one)
    replies.push([addressOf(one), structuredClone(reply)])
    return reply as never
  })
  g.User.cacheurl.clear()
  const whole = await call()
  const last = replies.at(-1)!
  shorten(last[1].body as Json)

  async function repeat(gap?: Gap) {
    const left = structuredClone(replies)
    if (gap) put(left.at(-1)![1].body as Json, gap)
    sent.mockImplementation(async (one: HttpRequest) => {
      const at = left.findIndex(([address]) => address === addressOf(one))
      return left.splice(Math.max(at, 0), 1)[0]![1] as never
    })
    g.User.cacheurl.clear()
    return call()
  }
  return { whole, body: last[1].body as Json, repeat }
}

/** Two rows show everything: one gets the gap, and the other must stay. */
function shorten(value: Json) {
  if (Array.isArray(value))
    value.splice(0, value.length, ...[...value, ...structuredClone(value)].slice(0, 2))
  if (value && typeof value === 'object') Object.values(value).forEach(shorten)
}
