import { randomBytes } from 'node:crypto'

/** What the broker remembers of people who have no account, or are not signed in yet. */
export const visitors = {
  /** A guest's mobile number is taken as it is, without a one-time password. */
  trustsGuests: false,
  /** The mobile numbers that have asked for an account. */
  registered: new Set<string>(),
  reset(): void {
    visitors.trustsGuests = false
    visitors.registered.clear()
    webLogins.clear()
  },
}

/** The codes that the web trading site shows, and who has scanned each; empty while nobody has. */
const webLogins = new Map<string, string>()

export const newWebLogin = (): string => {
  const token = randomBytes(12).toString('hex')
  webLogins.set(token, '')
  return token
}

export const webLoginOf = (token: string): string | undefined => webLogins.get(token)

/** A code lets one person in, once. */
export function admitToWeb(token: string, userId: string): boolean {
  if (webLogins.get(token) !== '') return false
  webLogins.set(token, userId)
  return true
}
