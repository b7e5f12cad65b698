/** What every call of `HttpService` rejects with. */
export interface HttpFailure {
  /** The body of the error response: usually a record, sometimes plain text. Undefined when there was no response. */
  error: unknown
  /** For the log, not for the user. */
  msg: string
  /** The HTTP status, or 0 when there was no response. */
  status: number
  /** Set when the request certainly never left the phone. `reason` is for the user, and may be "". */
  unsent?: { reason: string }
}

export const isHttpFailure = (reason: unknown): reason is HttpFailure =>
  typeof reason === 'object' && reason !== null && 'msg' in reason && 'status' in reason

/** Returns the gateway's message in an error response (the first, if there are several), or "". */
export const serverMessage = (reason: unknown) => (isHttpFailure(reason) ? messageOf(reason.error) : '')

export function messageOf(body: unknown) {
  const message = typeof body === 'string' ? body : fieldOf(body, 'message')
  const first: unknown = Array.isArray(message) ? message[0] : message
  return typeof first === 'string' ? first : ''
}

export const fieldOf = (record: unknown, field: string): unknown =>
  typeof record === 'object' && record !== null ? (record as Record<string, unknown>)[field] : undefined

/** Whether the body of a reply with HTTP 200 refuses the request. */
export const isRefusal = (body: unknown) =>
  ['false', '0', 'error'].includes(String(fieldOf(body, 'status')).toLowerCase())
