import { atMost } from '@/core/at-most'
import type { clsUser } from '@/core/records'
import { g } from '@/core/state'
import { forgetLastUser, resetClientCaches } from '@/core/sync'
import { loadKeptData } from '../start/kept-data'
import { anonymousUser } from './free-stream'

/**
 * Starts a session, for a registered user or a guest: creates a fresh user record, lets `fill` complete it, and clears
 * the previous user's data. Returns false when the session has ended meanwhile.
 */
export async function admit(fill: (user: clsUser) => void) {
  // Keep only what was restored from the database; `forgetLastUser` drops it below if it is another user's.
  const { userId, watchlistProfile, hasUserWL, userPreference, savedUserPref, cacheurl } = g.User
  const kept = { watchlistProfile, hasUserWL, userPreference, savedUserPref, cacheurl }
  g.User = Object.assign(anonymousUser(), { userId }, kept)
  g.IsSessionExpiredGateway = false
  fill(g.User)
  const { sessionId } = g.User
  const isActive = () => g.User.sessionId === sessionId

  await loadKeptData()
  if (!isActive()) return false
  const hasForgotten = await atMost(
    5000,
    forgetLastUser().then(() => true),
  )
  if (hasForgotten || !isActive()) return isActive()

  // The database timed out. Let the user in, but clear the previous user's data from memory.
  const { loginType, firstMPINSet } = g
  g.ClearGlobalObjects({ User: Object.assign(anonymousUser(), { userId }), loginType, firstMPINSet })
  resetClientCaches()
  fill(g.User)
  return true
}
