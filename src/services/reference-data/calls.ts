import type { Kind } from '@/core/kinds'
import { g } from '@/core/state'
import { callsOf, isRefused, type ApiResponse } from '../gateway'

export const { get, post } = callsOf('nonTransactionService', () => g.Nontransactional)

export type ResultReply<Result> = ApiResponse & { result?: Result }

/**
 * Reads a reply that carries its contents in `result`. A refusal stays as it came, and null counts as no result. Throws
 * when something else stands in the place of a list, which must not look like an empty one.
 */
export async function readResult<Result>(
  call: Promise<ResultReply<unknown>>,
  kind: Kind<Result>,
): Promise<ResultReply<Result>> {
  const reply = await call
  if (!reply || isRefused(reply)) return reply as ResultReply<Result>
  if (reply.result == null) return { ...reply, result: undefined }
  const result = kind(reply.result)
  if (Array.isArray(result) && !Array.isArray(reply.result)) throw new Error('The reply has no list')
  return { ...reply, result }
}

/** For replies that carry their contents in `result`, which is read by its kind. */
export const getResult = <Result>(method: string, address: string, kind: Kind<Result>) =>
  readResult(get(method, g.LocalComId + address), kind)
