/** What every call of `HttpService` rejects with. */
export interface HttpFailure {
  /** The body of the refusal: mostly a record of the gateway, sometimes bare text, nothing without an answer. */
  error: unknown
  /** For the log, not for the user. */
  msg: string
  /** 0 when no answer came. */
  status: number
  /** Set when the request certainly never left the phone. `reason` is for the user, and may be "". */
  unsent?: { reason: string }
}

export const isHttpFailure = (reason: unknown): reason is HttpFailure =>
  typeof reason === 'object' && reason !== null && 'msg' in reason && 'status' in reason

/** The gateway's own words in a refusal (the first of several), or "". */
export const serverMessage = (reason: unknown) => (isHttpFailure(reason) ? messageOf(reason.error) : '')

export function messageOf(body: unknown) {
  const message = typeof body === 'string' ? body : fieldOf(body, 'message')
  const first: unknown = Array.isArray(message) ? message[0] : message
  return typeof first === 'string' ? first : ''
}

export const fieldOf = (record: unknown, field: string): unknown =>
  typeof record === 'object' && record !== null ? (record as Record<string, unknown>)[field] : undefined
