import type { HttpRequest } from '@/platform/http'
import { isRefusal } from './http-failure'

type Answer = (body: unknown) => void

/** The reads that still wait, by what they ask for, in the order in which they were sent. */
const waiting = new Map<string, Set<Answer>>()

/** Callers may change what they get. */
const copyOf = (body: unknown): unknown =>
  typeof body === 'object' && !ArrayBuffer.isView(body) ? JSON.parse(JSON.stringify(body)) : body

/**
 * On a bad line a request can hang while the next one like it gets through, whose answer then holds for both: the first
 * can't fail, or bring an older state, after the second is on show.
 */
export function answeredTogether<Body>({ url, as, headers, body }: HttpRequest, own: Promise<Body>) {
  const key = JSON.stringify([url, as, headers, body])
  const equal = waiting.get(key) ?? new Set()
  waiting.set(key, equal)
  return new Promise<Body>((resolve, reject) => {
    const answer = resolve as Answer
    equal.add(answer)
    const answerUpToThis = (reply: Body) => {
      const sent = [...equal]
      // None when a later one has answered this already. A refusal may concern this one alone.
      const earlier = isRefusal(reply) ? [] : sent.slice(0, Math.max(0, sent.indexOf(answer)))
      for (const one of earlier) {
        equal.delete(one)
        one(copyOf(reply))
      }
      equal.delete(answer)
      resolve(reply)
    }
    const fail = (reason: unknown) => {
      equal.delete(answer)
      reject(reason)
    }
    void own.then(answerUpToThis, fail).finally(() => {
      if (!equal.size && waiting.get(key) === equal) waiting.delete(key)
    })
  })
}
