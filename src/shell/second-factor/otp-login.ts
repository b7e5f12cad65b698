import { ParamService } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { go, root, settled } from '@/ui/stack'
import { AuthenticationService, loginRouteOf, savedUser } from '../session'
import { checkOtp } from './otp-check'
import type { OtpStep } from './otp-step'
import { messageOf } from './refusal'
import { otpCompletesLogin, registration, tokenLogin } from './registration'

/**
 * Uses a one-time password as the second factor. Where an authenticator is compulsory it only opens the way to set one
 * up. An answer that comes after the step was closed changes nothing.
 */
export async function completeWithOtp(step: OtpStep) {
  if (otpCompletesLogin(registration())) return login(step)
  const { reply, refusal } = await checkOtp(g.User.userId.trim().toUpperCase(), step.otp)
  if (!step.ShowOTPConfirm) return
  if (refusal !== undefined) return step.refuse(refusal)
  step.close()
  Object.assign(ParamService, { myParam: reply, page: 'FIRSTTIME' })
  go(c.C_S_PAGE_ROUTE_TOTP)
  await settled()
}

async function login(step: OtpStep) {
  try {
    // The session service opens the first screen, or says why there is none.
    await AuthenticationService.login(tokenLogin('OTP', step.otp))
    await settled()
  } catch (reason) {
    if (!step.ShowOTPConfirm) return
    const text = messageOf(reason)
    step.refuse(text)
    // Some refusals end the whole login: it begins anew.
    if (clsTradingMethod.handleErrorMsges(text)) root(loginRouteOf(await savedUser(g.User.userId)))
  }
}
