import { clsConstants as c } from '@/core/constants'
import { HttpService, isHttpFailure } from '@/core/http'
import { logError } from '@/core/log'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import type { OtpStep } from './otp-step'
import { tryAgain } from './refusal'

/** An accepted password. `data` is a token that proves it to the calls that follow. */
export interface OtpReply {
  status: string
  code?: string
  message?: string
  data?: string
}

export const expired = 'The entered OTP is expired.'
export const incorrect = 'Incorrect OTP. Please try again.'

/** Has the gateway look at a one-time password, without logging in. No reply: the client has been told why not. */
export async function checkOtp(step: OtpStep): Promise<OtpReply | undefined> {
  const path = `${c.AUTHENTICATION}${g.versionId}${c.C_S_API_AUTHENTICATION_OTP_VERIFY}`
  try {
    const reply = await HttpService.postJson<OtpReply>(g.VirtualDirectory, path, {
      user_id: g.User.userId.trim().toUpperCase(),
      api_key: settings.loginApiKey,
      source: c.PRODUCT_SOURCE,
      otp: step.otp,
      mobileNo: '',
    })
    if (reply.status !== 'success') step.refuse(incorrect, true)
    else if (reply.code !== 's-101') step.refuse(tryAgain, false)
    else return reply
  } catch (error) {
    logError('OtpStep', 'verifyOTP', error)
    const text = refusalOf(error)
    step.refuse(text ?? tryAgain, text !== undefined)
  }
}

/** A lost line says nothing about the password. */
function refusalOf(failure: unknown) {
  if (!isHttpFailure(failure) || !failure.status || failure.status >= 500) return undefined
  const { code, message } = Object(failure.error) as OtpReply
  const isExplained = message === expired || code === c.ECODE_OTP_VALIDATION_CHECK
  return (isExplained && message) || incorrect
}
