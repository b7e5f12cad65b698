import { clsConstants } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { d, g } from '@/core/state'
import { totpScreen } from '@/credentials/credentials.routes'
import { replyText } from '@/services/gateway'
import { loginData } from '@/services/records/login'
import { go } from '@/ui/stack'
import type { OtpReply } from '../public/otp/otp-check'
import type { LoginData, LoginRecord } from '../session'

/** Returns the first step's reply data, while a login is waiting for its second step. */
export const registration = (): LoginData => g.User.registerresponse?.data ?? loginData({})

const usesAuthenticator = ({ ptnType }: LoginData) => ['TOTP', 'TOTP_OPT'].includes(ptnType)

/** True when the account uses TOTP and has an authenticator registered. */
export const hasAuthenticator = (data: LoginData) => usesAuthenticator(data) && data.totp_enabled === true

/** True when the account uses TOTP but has no authenticator yet. */
const needsAuthenticator = (data: LoginData) => usesAuthenticator(data) && data.totp_enabled === false

/** True when an OTP completes the login. Otherwise it only authorises the set-up of an authenticator. */
export const otpCompletesLogin = (data: LoginData) =>
  hasAuthenticator(data) || Boolean(data.ptnType && data.ptnType !== 'TOTP')

/**
 * Returns true when a second step is required, and takes the real user id from the reply: an alias may have been typed.
 */
export function takeRegistration() {
  const { register_token, user_id, alias_id } = registration()
  if (!register_token) return false
  if (user_id) g.User.userId = user_id
  if (alias_id) g.User.aliasID = alias_id
  return true
}

/** Opens the screen for the second factor. Returns false when an OTP is the only choice. */
export function openSecondFactor() {
  const data = registration()
  if (data.fingerprint_enabled) go(clsConstants.C_S_PAGE_VERIFY_2FA)
  else if (hasAuthenticator(data)) askForAuthenticatorCode()
  else return false
  return true
}

export function askForAuthenticatorCode() {
  totpScreen.go({ page: 'TOTPENABLE' })
}

/** Continues after a verified OTP: to the authenticator set-up if one is needed, else to the second factor. */
export function continueAfterOtp(reply: OtpReply) {
  if (needsAuthenticator(registration())) totpScreen.root({ page: 'FIRSTTIME', reply })
  else {
    // The next screen may ask for another OTP, in a view that looks the same.
    const message = replyText(reply)
    if (message) toastservice.showAtBottom(message)
    go(clsConstants.C_S_PAGE_VERIFY_2FA)
  }
}

/** Builds the request of a login's second step from the first step's token and the second factor. */
export const tokenLogin = (
  second_auth_type: NonNullable<LoginRecord['second_auth_type']>,
  second_auth: string,
): LoginRecord => ({
  user_id: g.User.aliasID || g.User.userId,
  login_type: 'TOKEN',
  password: registration().register_token,
  UDID: d.DeviceUDID,
  second_auth,
  second_auth_type,
})
