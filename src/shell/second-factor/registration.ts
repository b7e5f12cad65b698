import { ParamService } from '@/core/browser'
import { clsConstants } from '@/core/constants'
import { d, g } from '@/core/state'
import type { LoginData, LoginRecord } from '../session'
import { go, root } from '@/ui/stack'

/** What the gateway has said about the client whose login waits for its second step. */
export const registration = () => (g.User.registerresponse?.data ?? {}) as LoginData

const usesAuthenticator = ({ ptnType = '' }: LoginData) => ['TOTP', 'TOTP_OPT'].includes(ptnType)

/** Codes of an authenticator are asked for, and there is one. */
export const hasAuthenticator = (data: LoginData) => usesAuthenticator(data) && data.totp_enabled === true

/** Codes of an authenticator are asked for, and one must be set up first. */
const needsAuthenticator = (data: LoginData) => usesAuthenticator(data) && data.totp_enabled === false

/** A one-time password completes the login by itself; else it only proves who sets up an authenticator. */
export const otpCompletesLogin = (data: LoginData) =>
  hasAuthenticator(data) || Boolean(data.ptnType && data.ptnType !== 'TOTP')

/** True when the first step has left a registration. It names the client, who may have given his alias. */
export function takeRegistration() {
  const { register_token, user_id, alias_id } = registration()
  if (!register_token) return false
  if (user_id) g.User.userId = user_id
  if (alias_id) g.User.aliasID = alias_id
  return true
}

/** Opens the screen on which the login goes on; false when a one-time password is all that is left. */
export function openSecondFactor() {
  const data = registration()
  if (Number(data.fingerprint_enabled)) go(clsConstants.C_S_PAGE_VERIFY_2FA)
  else if (hasAuthenticator(data)) askForAuthenticatorCode()
  else return false
  return true
}

export function askForAuthenticatorCode() {
  ParamService.page = 'TOTPENABLE'
  go(clsConstants.C_S_PAGE_ROUTE_TOTP)
}

/** Once a one-time password has proved the client: to the authenticator that he must set up, else to the second factor. */
export function goOnAfterProof() {
  if (!needsAuthenticator(registration())) return go(clsConstants.C_S_PAGE_VERIFY_2FA)
  ParamService.page = 'FIRSTTIME'
  root(clsConstants.C_S_PAGE_ROUTE_TOTP)
}

/** The second step of a login: the token of the first one, and what proves the client once more. */
export const tokenLogin = (
  second_auth_type: NonNullable<LoginRecord['second_auth_type']>,
  second_auth: string,
): LoginRecord => ({
  user_id: g.User.aliasID || g.User.userId,
  login_type: 'TOKEN',
  password: registration().register_token ?? '',
  UDID: d.DeviceUDID,
  second_auth,
  second_auth_type,
})
