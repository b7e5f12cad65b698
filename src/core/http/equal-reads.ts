import type { HttpRequest } from '@/platform/http'
import { isRefusal } from './http-failure'
import type { DecryptedReply } from './payload-encryption'

type Answer = (reply: DecryptedReply) => void

/** The reads that still wait, by what they ask for, in the order in which they were sent. */
const waiting = new Map<string, Set<Answer>>()

/**
 * On a bad line a read can hang while the next one like it gets through, whose reply then answers both: the first can't
 * fail, or bring an older state, after the second is on show. Each gets a copy that it may change.
 */
export const answeredTogether = (
  { url, as, headers, body }: HttpRequest,
  exchange: Promise<DecryptedReply>,
) =>
  new Promise<DecryptedReply>((resolve, reject) => {
    const key = JSON.stringify([url, as, headers, body])
    const equal = waiting.get(key) ?? new Set()
    waiting.set(key, equal.add(resolve))
    const answer = (reply: DecryptedReply) => {
      // A failure or a refusal may concern this one alone.
      const isGood = reply.ok && !reply.isUnreadable && !isRefusal(reply.body)
      for (const earlier of isGood ? equal : []) {
        if (earlier === resolve) break
        earlier(JSON.parse(JSON.stringify(reply)) as DecryptedReply)
      }
      resolve(reply)
    }
    void exchange.then(answer, reject).finally(() => {
      equal.delete(resolve)
      if (!equal.size) waiting.delete(key)
    })
  })
