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
