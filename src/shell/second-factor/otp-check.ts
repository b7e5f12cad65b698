import { clsConstants as c } from '@/core/constants'
import { HttpService, isHttpFailure } from '@/core/http'
import { logError } from '@/core/log'
import { settings } from '@/core/settings'
import { g } from '@/core/state'

/** An accepted password. `data` is a token that proves it to the calls that follow. */
export interface OtpReply {
  status: string
  code?: string
  message?: string
  data?: string
}

export const expired = 'The entered OTP is expired.'
const incorrect = 'Incorrect OTP. Please try again.'
const failed = 'Oops something went wrong. Please try again.'

/** Has the gateway look at a one-time password, without logging in: the answer has the reply or a refusal's text. */
export async function checkOtp(
  user_id: string,
  otp: string,
): Promise<{ reply: OtpReply; refusal?: undefined } | { reply?: undefined; refusal: string }> {
  const path = `${c.AUTHENTICATION}${g.versionId}${c.C_S_API_AUTHENTICATION_OTP_VERIFY}`
  const body = { user_id, api_key: settings.loginApiKey, source: c.PRODUCT_SOURCE, otp, mobileNo: '' }
  try {
    const reply = await HttpService.postJson<OtpReply>(g.VirtualDirectory, path, body)
    if (reply.status !== 'success') return { refusal: incorrect }
    return reply.code === 's-101' ? { reply } : { refusal: failed }
  } catch (error) {
    logError('OtpStep', 'verifyOTP', error)
    return { refusal: refusalOf(error) }
  }
}

/** A lost line says nothing about the password. */
function refusalOf(failure: unknown) {
  if (!isHttpFailure(failure) || !failure.status || failure.status >= 500) return failed
  const { code, message } = Object(failure.error) as OtpReply
  const isExplained = message === expired || code === c.ECODE_OTP_VALIDATION_CHECK
  return (isExplained && message) || incorrect
}
