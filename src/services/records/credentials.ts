// What the credential screens hand over. The service itself adds what identifies the app.

export type RegistrationRecord = {
  user_name: string
  mobile_number: string
  state: string
  city: string
  email_id: string
  plugin_info?: unknown
}

/** `hashCode` lets the phone read the message by itself. */
export type OtpRecord = { hashCode?: string }
export type RecoveryRecord = OtpRecord & { user_id: string }
export type PasswordRecoveryRecord = { user_id: string; otp: string }
/** `mobile_udid` is the device's id when fingerprint login is wanted too. */
export type MpinRecoveryRecord = { user_id: string; otp: string; mpin: string; mobile_udid: string | null }
export type MpinChangeRecord = { user_id: string; old_mpin: string; new_mpin: string }
export type PasswordChangeRecord = { user_id: string; old_password: string; new_password: string }
export type FingerprintRecord = { userId: string; OTP: string; mobileNo: string; reqType: string }
export type IdentityRecord = { user_id: string; mobile: string }
