import { g } from '@/core/state'
import { fieldOf, messageOf } from './http-failure'

const endOfSession = [
  'INVALID SESSION',
  'SESSION DATA NOT RECEIVED',
  'THE USER IS NOT AUTHORIZED',
  'SESSION ID NOT AVAILABLE',
]

/** Returns the text for the user when an error response means that the session has ended. */
export function expiryText(body: unknown) {
  const data = fieldOf(body, 'data')
  if (fieldOf(data, 'status') === 0 && fieldOf(data, 'errorCode') === 'SESSION_EXPIRED') {
    return String(fieldOf(data, 'errorString') ?? 'Session Expired!')
  }
  const message = messageOf(body).toUpperCase()
  if (endOfSession.some((text) => message.includes(text)) || hasLostItsSession(body))
    return 'Session Expired!'
}

/** The gateway sends this error with HTTP status 200 too. */
export const hasLostItsSession = (body: unknown) =>
  fieldOf(body, 'status') === 'error' && messageOf(body).toUpperCase().includes('ERROR IN FETCHING SESSIONID')

/** Publishes the expiry, unless it concerns an earlier session. */
export function announceExpiry(text: string, sessionId: string) {
  if (sessionId === g.User.sessionId) g.pubsub.publish('SESSIONEXPIRE_GATEWAY', text)
}
