import { g } from '@/core/state'
import { root } from '@/ui/stack'
import { loginRouteOf, savedUser } from '../../session/saved/saved-users'

// What the screens for credentials share with the login screens.

export { dismissError, messageOf, showError } from '../../second-factor/refusal'
export { registration, tokenLogin } from '../../second-factor/registration'
export { rememberTab } from '../../second-factor/login-tab'
export { anonymousUser } from '../../session/free-stream'
export { login, readyToLogIn } from '../../session/login'
export { logout } from '../../session/logout'

/** Opens the login screen of a user, by default the current one: for the M-PIN, or for the password. */
export async function returnToLogin(userId = g.User.userId) {
  root(loginRouteOf(await savedUser(userId).catch(() => undefined)))
}
