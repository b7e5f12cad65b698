import { clsConstants as c } from '@/core/constants'
import { HttpService, isHttpFailure, serverMessage } from '@/core/http'
import { text } from '@/core/kinds'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { readReply, type ApiResponse } from '@/services/gateway'

/** The reply to an OTP check. `data` is a token that later requests send in place of the typed code. */
export type OtpReply = ApiResponse<string>

export const expired = 'The entered OTP is expired.'
export const incorrect = 'Incorrect OTP. Please try again.'

/** Asks the gateway to check an OTP without logging in. The usual `verify` of an `OtpStep`. */
export async function checkOtp(otp: string, user_id = g.User.userId.trim().toUpperCase(), mobileNo = '') {
  const path = `${c.AUTHENTICATION}${g.versionId}${c.C_S_API_AUTHENTICATION_OTP_VERIFY}`
  const reply = await HttpService.postJson<ApiResponse>(g.VirtualDirectory, path, {
    user_id,
    api_key: settings.loginApiKey,
    source: c.PRODUCT_SOURCE,
    otp,
    mobileNo,
  })
  return readReply(reply, { data: text })
}

/** Returns why the gateway rejected the code, or undefined when the failure was not about the code (network, 5xx). */
export function rejectionText(failure: unknown) {
  if (!isHttpFailure(failure) || !failure.status || failure.status >= 500) return undefined
  const { code } = Object(failure.error) as { code?: unknown }
  const message = serverMessage(failure)
  const isExplained = message === expired || code === c.ECODE_OTP_VALIDATION_CHECK
  return (isExplained && message) || incorrect
}
