import { handover } from '@/core/browser'
import { route, type NoParams } from '@/ui/stack'
import type { OtpReply } from '../public/otp/otp-check'

declare module '@/ui/stack/routes' {
  interface Screens {
    mpinlogin: NoParams
    setmpin: { id?: string }
    changempin: NoParams
  }
}

route('mpinlogin', () => import('./mpinlogin.page.vue'))
route('setmpin', () => import('./setmpin.page.vue'), 'needsRecord')
route('changempin', () => import('./changempin.page.vue'))

/** Takes the reply of the OTP check, whose token authorises setting the M-PIN. */
export const setMpinScreen = handover<'setmpin', OtpReply>('setmpin')
