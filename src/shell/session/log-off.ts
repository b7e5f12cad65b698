import { clsConstants as c } from '@/core/constants'
import { logError } from '@/core/log'
import { g } from '@/core/state'
import { root } from '@/ui/stack'
import { anonymousUser } from './free-stream'
import { logout } from './logout'
import { hasQuickLogin, savedUser } from './saved/saved-users'

/** Ends the session without a question and opens the login screen of the user, whom the phone keeps. */
export async function logOff() {
  const { userId } = g.User
  logout().catch(() => undefined) // already logged, and the local session has ended
  await openLoginOf(userId)
}

/** Forgets the ended session and opens the user's login screen. */
export async function openLoginOf(userId: string) {
  const user = await savedUser(userId).catch((error: unknown) =>
    logError('AuthenticationService', 'logOff', error),
  )
  if (user) {
    g.ClearGlobalObjects()
    g.User = Object.assign(anonymousUser(), { userId })
  }
  root(hasQuickLogin(user ?? undefined) ? c.C_S_PAGE_ROUTE_MPIN : c.C_S_PAGE_ROUTE_LOGIN)
}
