import * as codes from '@/core/constants/login-errors'
import { Refusal } from '../../http/router'

/** Refuses a login with the code by which the app knows the reason. */
export const refused = (code: keyof typeof codes, message: string): Refusal =>
  new Refusal(401, message, { status: 'error', message, errors: codes[code] })

export const refusedOtp = (message: string): Refusal =>
  new Refusal(401, message, { status: 'error', message, code: codes.ECODE_OTP_VALIDATION_CHECK })
