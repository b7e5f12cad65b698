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
