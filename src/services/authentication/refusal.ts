import { isHttpFailure } from '@/core/http'

const unavailable = [500, 503]

/**
 * Converts a failed call for the login screens. Returns a text for the user when the gateway is unavailable or sent no
 * body, `{ errorCode, message }` when the body has an error code, and else the body itself.
 */
export function handleError(failure: unknown): unknown {
  const { status = 0, error = undefined } = isHttpFailure(failure) ? failure : {}
  if (unavailable.includes(status)) {
    return `Unable to proceed. Please try after sometime. Error code:${status}`
  }
  if (!status || !error) return 'Oops something went wrong. Unable to proceed.'
  const { errors, message } = Object(error) as { errors?: string; message?: string }
  return errors ? { errorCode: errors, message } : error
}

/** Rejected by a change of credentials that has left the phone and got no answer: it may have worked. */
export class Unanswered {
  /** For the user, who must not try it again with the old credentials until the account is locked. */
  readonly message: string
  constructor(what: 'password' | 'M-PIN') {
    this.message = `Your ${what} may have been changed. Try to log in with the new one.`
  }
}

/** Sent by whoever stands between the phone and the gateway, and has lost the answer or given up waiting for it. */
const lostAnswers = [408, 499, 502, 504]

/** A success that cannot be read leaves it open too. */
const isUnanswered = (failure: unknown) =>
  isHttpFailure(failure) && !failure.unsent && (failure.status < 300 || lostAnswers.includes(failure.status))

/** `handleError` for a change of credentials. */
export const handleChangeError = (what: 'password' | 'M-PIN', failure: unknown) =>
  isUnanswered(failure) ? new Unanswered(what) : handleError(failure)
