import { totpScreen } from '@/credentials/credentials.routes'
import { clsTradingMethod } from '@/market'
import { returnToLogin } from '../public/login/login'
import type { OtpStep } from '../public/otp/otp-step'
import { AuthenticationService } from '../session'
import { messageOf } from './refusal'
import { otpCompletesLogin, registration, tokenLogin } from './registration'

/** Uses the OTP as the second factor. Where an authenticator is compulsory, the OTP only authorises its set-up. */
export async function completeWithOtp(step: OtpStep) {
  if (otpCompletesLogin(registration())) return loginwithOTP(step)
  const reply = await step.verifyOTP()
  if (reply) totpScreen.go({ page: 'FIRSTTIME', reply })
}

async function loginwithOTP(step: OtpStep) {
  try {
    // On success `login` opens the first screen; otherwise it shows the error.
    await AuthenticationService.login(tokenLogin('OTP', step.otp))
  } catch (reason) {
    if (!step.ShowOTPConfirm) return
    const text = messageOf(reason)
    step.refuse(text, typeof reason !== 'string')
    // Some refusals invalidate the first step, so the login starts again.
    if (clsTradingMethod.handleErrorMsges(text)) await returnToLogin()
  }
}
