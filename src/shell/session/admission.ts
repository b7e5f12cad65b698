import type { clsUser } from '@/core/records'
import { g } from '@/core/state'
import { forgetLastUser } from '@/core/sync'
import { atMost } from '../start/at-most'
import { loadKeptData } from '../start/kept-data'
import { anonymousUser } from './free-stream'

/**
 * How every session begins, a client's and a guest's: with a user record of its own, which `fill` completes, and with
 * nothing left of whoever was here before. False when the session has ended again meanwhile.
 */
export async function admit(fill: (user: clsUser) => void) {
  // Only what the phone has brought back from its database goes along; whose it is will be seen in a moment.
  const { userId, watchlistProfile, hasUserWL, userPreference, savedUserPref, cacheurl } = g.User
  const kept = { watchlistProfile, hasUserWL, userPreference, savedUserPref, cacheurl }
  g.User = Object.assign(anonymousUser(), { userId }, kept)
  g.IsSessionExpiredGateway = false
  fill(g.User)
  const { sessionId } = g.User
  const stands = () => g.User.sessionId === sessionId

  await loadKeptData()
  if (!stands()) return false
  const hasForgotten = await atMost(
    5000,
    forgetLastUser().then(() => true),
  )
  if (hasForgotten || !stands()) return stands()

  // A database that does not answer must not keep the client out, nor the former one's data in.
  const { loginType, firstMPINSet } = g
  g.ClearGlobalObjects({ User: Object.assign(anonymousUser(), { userId }), loginType, firstMPINSet })
  fill(g.User)
  return true
}
