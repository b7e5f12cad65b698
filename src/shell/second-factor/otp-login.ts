import { ParamService } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { go, root } from '@/ui/stack'
import { AuthenticationService, loginRouteOf, savedUser } from '../session'
import { checkOtp } from './otp-check'
import type { OtpStep } from './otp-step'
import { messageOf } from './refusal'
import { otpCompletesLogin, registration, tokenLogin } from './registration'

/** Uses a one-time password as the second factor. Where an authenticator is compulsory it only opens the way to set one up. */
export async function completeWithOtp(step: OtpStep) {
  if (otpCompletesLogin(registration())) return loginwithOTP(step)
  const reply = await checkOtp(step)
  // The screen may have been left meanwhile.
  if (!reply || !step.ShowOTPConfirm) return
  step.close()
  Object.assign(ParamService, { myParam: reply, page: 'FIRSTTIME' })
  go(c.C_S_PAGE_ROUTE_TOTP)
}

async function loginwithOTP(step: OtpStep) {
  try {
    // The session service opens the first screen, or says why there is none.
    await AuthenticationService.login(tokenLogin('OTP', step.otp))
  } catch (reason) {
    if (!step.ShowOTPConfirm) return
    const text = messageOf(reason)
    step.refuse(text, typeof reason !== 'string')
    // Some refusals end the whole login: it begins anew.
    if (clsTradingMethod.handleErrorMsges(text))
      root(loginRouteOf(await savedUser(g.User.userId).catch(() => undefined)))
  }
}
