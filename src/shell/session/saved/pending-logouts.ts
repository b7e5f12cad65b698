import { clsConstants as c } from '@/core/constants'
import { sendOutsideSession } from '@/core/http'
import { safely } from '@/core/screen'
import { d, g } from '@/core/state'
import { protect, unprotect } from '@/core/storage/protected-value'
import { http } from '@/platform/http'
import { network } from '@/platform/network'
import { storage } from '@/platform/storage'
import { agreeOnKey } from '../../start/handshake'

// A logout that never reaches the gateway leaves the session's token valid. So every logout is recorded, encrypted, until
// the gateway has replied to it, and is repeated when the network returns, at the next start, and on a timer.

interface PendingLogout {
  /** Recorded with the token, so that it never goes to another server that a test build is switched to. */
  url: string
  token: string
  apiKey: string
  /** The first attempt was encrypted, so a repeat waits for a handshake: the gateway may refuse any other form. */
  isEncrypted: boolean
  since: number
}

const keyPrefix = 'PENDING_LOGOUT_'
const retryDelay = 30_000
/** By then the session has expired on its own. */
const giveUpAfter = 7 * 24 * 3_600_000

/** The logouts to repeat, by storage key. One that is being sent is not in here. */
const pending = new Map<string, PendingLogout>()
let retryTimer: ReturnType<typeof setTimeout> | undefined

/** A storage failure is logged; the logout is then still repeated for as long as the app runs. */
const inStorage = (work: () => Promise<void>) =>
  safely('AuthenticationService', 'pendingLogout', undefined, work)

/** Records the current session's logout until `request`, its first attempt, succeeds. Call before the user is cleared. */
export async function repeatLogoutOnFailure(request: Promise<unknown>) {
  const token = g.User.sessionId
  if (!token) return
  const url = g.VirtualDirectory + c.AUTHENTICATION + g.versionId + c.C_S_API_AUTHENTICATION
  const logout = { url, token, apiKey: g.X_API_KEY, isEncrypted: !!g.encKeyServer, since: Date.now() }
  const key = `${keyPrefix}${logout.since}_${Math.random().toString(36).slice(2)}`
  // Stored before the outcome is known, because the user may close the app while the request hangs.
  const stored = inStorage(async () => storage.set(key, await protect(logout)))
  const [attempt] = await Promise.allSettled([request, stored])
  await settle(key, logout, attempt.status === 'fulfilled')
}

/** Called once at start-up: repeats the logouts left by the last run, and listens for the network. */
export async function resumePendingLogouts() {
  network.onChange(({ connected }) => connected && void sendPending())
  for (const key of await storage.keys()) {
    if (!key.startsWith(keyPrefix)) continue
    const logout = (await unprotect(await storage.get(key))) as PendingLogout | null
    if (logout) pending.set(key, logout)
    else await storage.remove(key)
  }
  await sendPending()
}

async function sendPending() {
  const due = [...pending]
  pending.clear()
  await Promise.all(
    due.map(async ([key, logout]) => {
      // A host app can restore a login with the very same token; that session is in use again.
      const isObsolete = logout.token === g.User.sessionId || Date.now() - logout.since > giveUpAfter
      await settle(key, logout, isObsolete || (await send(logout)))
    }),
  )
}

async function settle(key: string, logout: PendingLogout, isDone: boolean) {
  if (isDone) return inStorage(() => storage.remove(key))
  pending.set(key, logout)
  clearTimeout(retryTimer)
  retryTimer = setTimeout(() => d.NetWorkConnected && void sendPending(), retryDelay)
}

/** Returns true when the gateway has dealt with the request; a 401 means that the session has ended already. */
async function send({ url, token, apiKey, isEncrypted }: PendingLogout) {
  if (isEncrypted) await agreeOnKey()
  if (isEncrypted && !g.encKeyServer) return false
  const headers = { Authorization: `Bearer ${token}`, ...(apiKey && { 'x-api-key': apiKey }) }
  const request = { method: 'DELETE', url, headers, timeout: 20_000 } as const
  const reply = await sendOutsideSession(request, (sent) => http.request(sent)).catch(() => undefined)
  // An unreadable reply may be the login page of a public network.
  if (!reply || reply.isKeyOutdated || reply.isUnreadable) return false
  return reply.status < 500 && reply.status !== 408 && reply.status !== 429
}
