import { g } from '@/core/state'
import { callsOf, readList, type ApiResponse, type Contents, type Reset } from '../gateway'

const prefix = () => g.Transactional

export const { get, post, put, remove } = callsOf('TransactionService', prefix)

/** One of the lists that are drawn from the kept reply first. */
export const list = <Row, Metadata>(
  path: string,
  reset: Reset | undefined,
  contents: Contents<Row[], Metadata>,
) => readList(prefix() + path, reset, contents)

/** For calls whose reply needs no `status`: one that names no error has accepted the request. */
export async function unmarked<Reply extends ApiResponse | null>(call: Promise<Reply>) {
  const reply = await call
  const hasAccepted = typeof reply === 'object' && reply && !reply.errorCode && !reply.errorString
  if (hasAccepted) reply.status ??= 'success'
  return reply
}
