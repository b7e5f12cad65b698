import { isHttpFailure } from '@/core/http'

const unavailable = [500, 503]

/**
 * What the login screens are told about a failed call: a text for the client when there was no answer worth the name,
 * else the gateway's own refusal, as `{ errorCode, message }` when it has a code by which they decide.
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
