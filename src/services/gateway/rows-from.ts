import { replyText, type ApiResponse } from './reply'

/** A read that the gateway has refused. The message is the gateway's, and may be "". */
export class RefusedRead extends Error {}

/** The rows of a successful response. Rejects for any other, so that a refusal can't pass for an empty list. */
export async function rowsFrom<Row>(request: Promise<ApiResponse<Row[]>>): Promise<Row[]> {
  const reply = await request
  if (reply.status !== 'success') throw new RefusedRead(reply.errorString || replyText(reply))
  return reply.data ?? []
}
