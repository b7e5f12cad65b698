import { safely } from '@/core/screen/guard'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import type * as records from '../records'
import { encryptedSecret } from './secrets'
import { apiKey, device, product, source } from './sent-by'

/** A body that cannot be built is logged and returned as null. */
const builder =
  <Given, Body>(name: string, build: (record: Given) => Body) =>
  (record: Given) =>
    safely<Body | null>('clsAPIParser', name, null, () => build(record))

export const getRegistrationRequest = builder(
  'getRegistrationRequest',
  ({ user_name, mobile_number, state, city, email_id, plugin_info }: records.RegistrationRecord) => ({
    ...apiKey(),
    user_name,
    mobile_number,
    state,
    city,
    email_id,
    plugin_info,
  }),
)

/** Only the first step of a login gives the token that asks for a one-time password. */
function registerToken() {
  const token = g.User.registerresponse?.data?.register_token
  if (!token) throw new Error('No login waits for its second step.')
  return token
}

export const getOtpRequest = builder('getOtpRequest', ({ hashCode }: records.OtpRecord) => ({
  register_token: registerToken(),
  ...apiKey(),
  ...source(),
  hashCode,
  ...device(),
}))

/** For M-PIN and password alike. */
export const getForgotMpinOtpRequest = builder(
  'getForgotMpinOtpRequest',
  ({ user_id, hashCode }: records.RecoveryRecord) => ({
    user_id,
    ...apiKey(),
    ...source(),
    hashCode,
    ...device(),
  }),
)

export const getForgotPasswordOtpRequest = builder(
  'getForgotPasswordOtpRequest',
  ({ user_id, otp }: records.PasswordRecoveryRecord) => ({
    user_id,
    ...apiKey(),
    ...source(),
    otp,
    ...product,
    ...device(),
  }),
)

export const getForgotMpinChangeRequest = builder(
  'getForgotMpinChangeRequest',
  ({ user_id, otp, mpin, mobile_udid }: records.MpinRecoveryRecord) => ({
    user_id,
    otp,
    mpin,
    mobile_udid,
    ...apiKey(),
    ...source(),
    ...device(),
  }),
)

export const getChangeMPINRequest = builder(
  'getChangeMPINRequest',
  ({ user_id, old_mpin, new_mpin }: records.MpinChangeRecord) => ({
    user_id,
    old_mpin,
    new_mpin,
    ...apiKey(),
    ...source(),
    ...device(),
  }),
)

export const getChangePwdRequest = builder(
  'getChangePwdRequest',
  ({ user_id, old_password, new_password }: records.PasswordChangeRecord) => {
    const encrypts = settings.encryptsSecrets
    const sent = (password: string) => (encrypts ? encryptedSecret(password) : password)
    return {
      user_id,
      old_password: sent(old_password),
      new_password: sent(new_password),
      ...apiKey(),
      ...source(),
      type: encrypts ? 'TDES' : '',
      ...product,
      ...device(),
    }
  },
)

export const getFingerPrintEnableRequest = builder(
  'getFingerPrintEnableRequest',
  ({ userId, OTP, mobileNo, reqType }: records.FingerprintRecord) => ({
    userId,
    ...apiKey(),
    OTP,
    mobileNo,
    reqType,
    ...device(),
  }),
)

export const verifyDetailsforOTPRequest = builder(
  'verifyDetailsforOTPRequest',
  ({ user_id, mobile }: records.IdentityRecord) => ({
    user_id: user_id.toUpperCase(),
    ...apiKey(),
    ...source(),
    mobile_number: mobile,
    ...device(),
  }),
)
