import { isRefusal } from '@/core/http/http-failure'
import { text, type Kind } from '@/core/kinds'

/**
 * The gateway's reply envelope. Which members come, and which `status` means success, differs from call to call: mostly
 * "success", for holdings, depository and public-issue calls "Success", for a cart's placement and masters `true`.
 */
export type ApiResponse<Data = unknown, Metadata = unknown> = {
  status?: string | number | boolean
  /** For the user; sometimes several. */
  message?: string | string[]
  data?: Data
  metadata?: Metadata
  errorString?: string
  errorCode?: string
  /** "s-101" for accepted credentials. */
  code?: string
}

type Reply = Pick<ApiResponse, 'status' | 'message' | 'errorString'>

/**
 * The back office refuses well-formed requests with HTTP 200. A reply that is not refused is not proof of success:
 * send anything that moves money through `outcomeOf`.
 */
export const isRefused = (reply: Reply | null | undefined) => isRefusal(reply)

/** Returns the gateway's message for the user, or "". */
export function replyText(reply: Reply | null | undefined) {
  const message = Array.isArray(reply?.message) ? reply.message[0] : reply?.message
  return text(message) || text(reply?.errorString)
}

/** What a reply holds, by its kinds. */
export interface Contents<Data, Metadata> {
  data: Kind<Data>
  metadata?: Kind<Metadata>
}

/** For a reply of whose contents nothing is read: they stay as they came. */
export const unread: Contents<unknown, unknown> = { data: (value) => value }

const sent = new WeakMap<object, ApiResponse>()

/** A reply from before it was read, for a host app, which reads it in its own way. */
export const asSent = (reply: object) => sent.get(reply) ?? (reply as ApiResponse)

/**
 * Reads what a reply holds. A refusal stays as it came, as does what is no reply of the gateway, and null counts as no
 * data. Throws when something else stands in the place of a list, which must not look like an empty one.
 */
export function readReply<Data, Metadata>(
  reply: ApiResponse | null,
  { data, metadata }: Contents<Data, Metadata>,
): ApiResponse<Data, Metadata> {
  if (!reply || typeof reply !== 'object' || isRefused(reply)) return reply as ApiResponse<Data, Metadata>
  const read = {
    ...reply,
    data: partOf(reply.data, data),
    ...(metadata && { metadata: partOf(reply.metadata, metadata) }),
  } as ApiResponse<Data, Metadata>
  sent.set(read, reply)
  return read
}

function partOf<Part>(part: unknown, kind: Kind<Part>) {
  if (part == null) return undefined
  const read = kind(part)
  if (Array.isArray(read) && !Array.isArray(part)) throw new Error('The reply has no list')
  return read
}

export type ResultReply<Result> = ApiResponse & { result?: Result }

/** `readReply` for a reply that carries its contents in `result`. */
export async function readResult<Result>(
  call: Promise<ResultReply<unknown>>,
  kind: Kind<Result>,
): Promise<ResultReply<Result>> {
  const reply = await call
  if (!reply || isRefused(reply)) return reply as ResultReply<Result>
  return { ...reply, result: partOf(reply.result, kind) }
}
