import { clsConstants as c } from '@/core/constants'
import { HttpService } from '@/core/http'
import { record, rows, text, typed, type Read } from '@/core/kinds'
import { settings } from '@/core/settings'
import { d, g } from '@/core/state'
import { callsOf, query, readReply, reported, unread, type ApiResponse } from '../gateway'
import { handleChangeError, handleError } from './refusal'
import { encryptedSecret, loadCipher } from './secrets'
import { apiKey, device, product, source } from './sent-by'

// Requests of the screens for lost credentials and second factors. Only those screens load them.

const service = 'Recovery'
const { post, put, remove } = callsOf(service, () => c.AUTHENTICATION)

/** Rejects with what `handleError` makes of the failure. */
const withRefusal = <Reply>(call: Promise<Reply>) =>
  call.catch((failure: unknown) => {
    throw handleError(failure)
  })

/** Checks an OTP that was sent for a lost password or M-PIN. Rejects with the `HttpFailure`, as `OtpStep` wants it. */
export const verifyRecoveryOtp = (record: {
  user_id: string
  otp: string
  mobileNo: string
  request_id: string
}) => {
  const { user_id, otp, mobileNo, request_id } = record
  const body = { user_id, ...apiKey(), ...source(), otp, mobileNo, request_id }
  return post('verifyRecoveryOtp', g.versionId + c.C_S_API_AUTHENTICATION_VERIFY_OTP, body, { data: text })
}

/** Sets a new password in place of a forgotten one. `otp` is the token of a verified OTP. */
export async function resetPassword(record: {
  user_id: string
  new_password: string
  otp: string
  mobileNo: string
}) {
  const { user_id, new_password, otp, mobileNo } = record
  const encrypts = settings.encryptsSecrets
  if (encrypts) await withRefusal(loadCipher())
  const path = `${g.versionId}${c.C_S_API_AUTHENTICATION_CHANGE_PASSWORD}/reset`
  const body = {
    user_id,
    new_password: encrypts ? encryptedSecret(new_password) : new_password,
    ...apiKey(),
    ...source(),
    type: encrypts ? 'TDES' : '',
    ...product,
    otp,
    mobileNo,
    ...device(),
  }
  return put('resetPassword', path, body, unread).catch((failure: unknown) => {
    throw handleChangeError('password', failure)
  })
}

/** The key of an authenticator app, as a picture to scan and as text. */
const totpRegistration = record({ qrImg: text, authSecret: text })
export type TotpRegistration = Read<typeof totpRegistration>

/** Asks for a new authenticator key. `otp` is the token of a verified OTP. */
export const registerTotp = (user_id: string, otp: string) => {
  const body = {
    ...apiKey(),
    user_id,
    source: c.PRODUCT_SOURCE,
    otp,
    app_name: settings.alertTitle || d.AppName,
    ...device(),
  }
  return withRefusal(post('registerTotp', 'v1/user/registertotp', body, { data: totpRegistration }))
}

/** Confirms a new authenticator of the logged-in user with its first code. */
export const verifyTotp = (second_auth: string) =>
  withRefusal(post('verifyTotp', 'v1/user/verifytotp', { second_auth, ...device() }, unread))

/** Ends the authenticator codes of the logged-in user. */
export const deleteTotp = () => withRefusal(remove('deleteTotp', g.versionId + c.C_S_API_DELETE_TOTP, unread))

/** Switches the fingerprint login of this phone on, with the token of a verified OTP, or off with the `udid` "NULL". */
export const setFingerprintLogin = (record: {
  groupId: string
  userId: string
  udid: string
  otp?: string
}) => {
  const { groupId, userId, ...given } = record
  const kind = { deviceType: g.DeviceType, loginType: 'fingerprint', type: 'fng' }
  return withRefusal(
    post('setFingerprintLogin', `${g.LocalComId}v1/setMPIN`, { groupId, userId, ...kind, ...given }, unread),
  )
}

/** Returns the users with this PAN; `dob` is written DD-MM-YYYY. */
export const getUsersByPan = (pan: string) =>
  reported(
    service,
    'getUsersByPan',
    HttpService.getJson<ApiResponse>(
      g.VirtualDirectory,
      `${g.Authentication}${g.versionId}/user/details${query({ pan })}`,
      settings.loginApiKey,
    ).then((reply) => readReply(reply, { data: rows(record({ user_id: typed, dob: text })) })),
  )
