import { handover } from '@/core/browser'
import type { OtpReply } from '@/shell/public/otp/otp-check'
import { route, type NoParams } from '@/ui/stack'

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

route('totp', () => import('./totp/totp.page.vue'), 'needsRecord')
route('registration', () => import('./onboarding/registration.page.vue'))
route('forgotpassword', () => import('./recovery/forgotpassword.page.vue'))
route('changepassword', () => import('./password/changepassword.page.vue'))
route('fingerprint-enable', () => import('./fingerprint/fingerprint-enable.page.vue'))
route('home', () => import('./onboarding/home.page.vue'))
route('forgotmpin', () => import('./recovery/forgotmpin.page.vue'))
route('forgot-userid', () => import('./recovery/forgot-userid.page.vue'))
route('qr-scan', () => import('./links/qr-scan.page.vue'))
route('sso-links', () => import('./links/sso-links.page.vue'))

/** "TOTPENABLE" asks for a code of the existing authenticator. The others set one up, with the token of a verified OTP. */
export type TotpRequest = { page: 'TOTPENABLE' } | { page: 'FIRSTTIME' | 'SETTINGS'; reply: OtpReply }
export const totpScreen = handover<'totp', TotpRequest>('totp')

/** A forgotten password: `otp` is the token of a verified OTP, `userId` the id or alias that it was sent for. */
export type PasswordReset = { pageSource: 'forgotPass'; userId: string; mobile: string; otp: string }
/** "Signin" means that the password has expired. */
export type PasswordChange = { pageSource: 'Signin' | 'settingChangePass' } | PasswordReset
export const changePasswordScreen = handover<'changepassword', PasswordChange>('changepassword')

/** "fngpopup": opened from the offer after a login, so the screen ends on the landing page. */
export const fingerprintEnableScreen = handover<'fingerprint-enable', 'fngpopup'>('fingerprint-enable')
