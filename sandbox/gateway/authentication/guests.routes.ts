/*
 * Lets people without an account in by mobile number alone. A number is either trusted at once or
 * sent a one-time password that a second call checks, and both ways end in the same step, which
 * finds or creates the guest and opens a session. A host app's token skips the number and enters
 * as one fixed guest.
 */
import { AUTHENTICATION } from '@/core/constants/service-paths'
import { clients, newClient, type Client } from '../../accounts/client'
import { sessions } from '../../accounts/sessions'
import { visitors } from '../../accounts/visitors'
import { clock } from '../../clock'
import { Refusal, type Call } from '../../http/router'
import { fieldsOf, open, success, textOf } from '../gateway'
import { HOST_TOKEN } from './login'
import { loginTime } from './login-reply'
import { checkOtp, sendOtp } from './secrets'

const here = `${AUTHENTICATION}:tenant/v1`

/**
 * Both guest calls pass through here, so a password sent to "+919820012310" is found again under
 * "9820012310". Only a leading "+91" is cut: "919820012310" keeps its twelve digits and is
 * refused.
 */
function mobileOf({ body }: Call): string {
  const mobile = textOf(fieldsOf(body).mobile).replace(/^\+91/, '')
  if (!/^[6-9]\d{9}$/.test(mobile)) throw new Refusal(400, 'Please enter a valid mobile number')
  return mobile
}

function enter(mobile: string) {
  const known = clients.find(mobile)
  // With segments at 0 no exchange is open to the guest.
  const guest: Client =
    known ?? clients.add(newClient({ userId: mobile, name: 'Guest', mobile, guest: true, segments: 0 }))
  const session = sessions.open(guest, 'guest')
  return {
    user_id: guest.userId,
    access_token: session.token,
    login_time: loginTime(clock.now()),
    isFreshGuestUser: !known,
  }
}

/** Guests know only prices and their own lists, so a mobile number is enough of a name. */
export const routes = [
  open('POST', `${here}/setGuestRegDetail`, (call) => {
    const mobile = mobileOf(call)
    if (visitors.trustsGuests) return success(enter(mobile), { message: 'Welcome' })
    sendOtp(mobile)
    return success('', { message: 'OTP sent' })
  }),
  open('POST', `${here}/validateGuestOTP`, (call) => {
    const mobile = mobileOf(call)
    checkOtp(mobile, textOf(fieldsOf(call.body).OTP))
    return success(enter(mobile), { code: 's-101', message: 'Welcome' })
  }),
  open('POST', `${here}/doSSOGuestLogin`, (call) => {
    if (textOf(fieldsOf(call.body).token) !== HOST_TOKEN) throw new Refusal(401, 'LOGIN UNSUCCESSFUL.')
    return success(enter('9000000000'), { message: 'Welcome' })
  }),
]
