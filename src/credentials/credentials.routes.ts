import { handover } from '@/core/browser'
import type { OtpReply } from '@/shell/public/otp-check'
import { later, route, type NoParams } from '@/ui/stack'

declare module '@/ui/stack/routes' {
  interface Screens {
    totp: NoParams
    registration: NoParams
    forgotpassword: NoParams
    changepassword: NoParams
    'fingerprint-enable': NoParams
    home: NoParams
    forgotmpin: NoParams
    'forgot-userid': NoParams
    'qr-scan': NoParams
    'sso-links': NoParams
  }
}

route('totp', later('Authenticator'))
route('registration', later('Registration'))
route('forgotpassword', later('Forgot password'))
route('changepassword', later('Change password'))
route('fingerprint-enable', later('Fingerprint login'))
route('home', later('Guest access'))
route('forgotmpin', later('Forgot M-PIN'))
route('forgot-userid', later('Forgot user ID'))
route('qr-scan', later('Scan QR code'))
route('sso-links', later('Other services'))

/** "TOTPENABLE" asks for a code of the existing authenticator. The others set one up, with the token of a verified OTP. */
export type TotpRequest = { page: 'TOTPENABLE' } | { page: 'FIRSTTIME' | 'SETTINGS'; reply: OtpReply }
export const totpScreen = handover<'totp', TotpRequest>('totp')

/** "Signin" means that the password has expired. A reset carries the token of a verified OTP and the mobile number. */
export type PasswordChange =
  { pageSource: 'Signin' | 'settingChangePass' } | { pageSource: 'forgotPass'; otp: string; mobile: string }
export const changePasswordScreen = handover<'changepassword', PasswordChange>('changepassword')

/** "fngpopup": opened from the offer after a login, so the screen ends on the landing page. */
export const fingerprintEnableScreen = handover<'fingerprint-enable', 'fngpopup'>('fingerprint-enable')
