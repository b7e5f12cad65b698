/**
 * What the gateway answers. Which members come, and which `status` means success, differs from call to call: mostly
 * "success", for holdings, depository and public-issue calls "Success", for carts and masters `true`.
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
 * The back office refuses well-formed requests in a reply like any other. For calls that have no mark of success,
 * where what is not refused counts as accepted, and for each single answer of a batch.
 */
export const isRefused = (reply: Reply | null | undefined) => reply?.status === 'error' || reply?.status === 0

/** The gateway's own words to the user, or "". */
export function replyText(reply: Reply | null | undefined) {
  const message = Array.isArray(reply?.message) ? reply.message[0] : reply?.message
  return message || reply?.errorString || ''
}
