/*
 * Lets clients replace a password or M-PIN, either by giving the old one or by proving themselves
 * with a one-time password. In the second case the password sent to the client is exchanged for a
 * token, and the reset routes take that token. Both ways end in the same two setters, which hold
 * the rules for new values, keep the history and clear the lock. Checks throw a refusal, so a
 * setter is not reached after a failed one. Looking clients up by PAN and registering a mobile
 * number are served here as well.
 */
import {
  AUTHENTICATION,
  C_S_API_AUTHENTICATION_CHANGE_MPIN,
  C_S_API_AUTHENTICATION_CHANGE_PASSWORD,
  C_S_API_AUTHENTICATION_REGISTRATION,
  C_S_API_AUTHENTICATION_RESET_MPIN_OTP,
  C_S_API_AUTHENTICATION_RESET_PASSWORD_OTP,
  C_S_API_AUTHENTICATION_VERIFY_DETAILS,
  C_S_API_AUTHENTICATION_VERIFY_MPIN_OTP,
  C_S_API_AUTHENTICATION_VERIFY_OTP,
  C_S_API_AUTHENTICATION_VERIFY_PASSWORD_OTP,
} from '@/core/constants/service-paths'
import { clients, type Client } from '../../accounts/client'
import { visitors } from '../../accounts/visitors'
import { Refusal, type Call } from '../../http/router'
import { fieldsOf, open, sessionOf, success, textOf } from '../gateway'
import { setting } from '../masters'
import { checkMpin, TRIES } from './login'
import { namedClient } from './login.routes'
import {
  checkApiKey,
  checkOtp,
  checkOtpToken,
  isTokenFor,
  otpToken,
  sendOtp,
  tokenFor,
  uncovered,
} from './secrets'

const here = `${AUTHENTICATION}v1`
const done = (message: string, data?: unknown) => success(data, { code: 's-101', message })

const bodyOf = (call: Call) => {
  const fields = fieldsOf(call.body)
  return (name: string) => textOf(fields[name])
}

const REMEMBERED = 5

/**
 * Needs 8 characters up to the configured maximum, or 12 without a usable setting, with at least
 * one letter and one other character: "abcd1234" passes, "abcdefgh" does not.
 */
function setPassword(client: Client, password: string): void {
  const longest = Number(setting('APP_PASSWORD_LENGTH')) || 12
  if (
    password.length < 8 ||
    password.length > longest ||
    !/[a-z]/i.test(password) ||
    !/[^a-z]/i.test(password)
  )
    throw new Refusal(400, 'Password does not meet the policy requirement.')
  // The current password and the four before it are barred. With F in use after E, D, C, B and A,
  // the list is F to B, so A may be used again.
  const known = [client.password, ...client.formerPasswords].slice(0, REMEMBERED)
  if (known.includes(password)) throw new Refusal(400, '1|Password already used')
  // Setting the count of wrong tries to zero also unlocks a locked account.
  Object.assign(client, { password, formerPasswords: known, passwordExpired: false, wrongPasswords: 0 })
}

function setMpin(client: Client, mpin: string): void {
  // Digits alone, and exactly as many as configured, or 4 without a usable setting: "1234" passes,
  // "12a4" and "12345" do not.
  if (!/^\d+$/.test(mpin) || mpin.length !== (Number(setting('APP_MPIN_LEN')) || 4))
    throw new Refusal(400, 'Please enter valid MPIN.')
  const known = [client.mpin, ...client.formerMpins].slice(0, REMEMBERED)
  if (known.includes(mpin)) throw new Refusal(400, 'MPIN cannot be same as last 5 mpin')
  Object.assign(client, { mpin, formerMpins: known, mpinExpired: false, wrongMpins: 0 })
}

/** The old password of a change. It counts although it may have expired, and the texts differ from those of a login. */
function checkOldPassword(client: Client, password: string): void {
  // Once the tries are used up even the right password is refused. A match does not reset the
  // count; setPassword() does that once the new password is accepted.
  if (client.wrongPasswords < TRIES && password === client.password) return
  // Counted before the text is chosen, so the try that reaches the limit already reports the lock.
  client.wrongPasswords++
  throw new Refusal(
    400,
    client.wrongPasswords < TRIES
      ? 'Incorrect Old/Previous password'
      : 'Your account has been locked due to too many attempts. Please reset your password by using Forgot Password option only can able to login.',
  )
}

/** A client whose password or M-PIN has expired changes it without a session. */
const whoChanges = (call: Call, message?: string) =>
  call.headers.authorization ? sessionOf(call).client : namedClient(call, message)

/** An expired M-PIN still proves who somebody is. */
function checkOldMpin(client: Client, mpin: string): void {
  // The mark is lifted just while checkMpin() runs and is put back even when that throws. A wrong
  // M-PIN, or a new one that is refused, therefore leaves the old one expired; setMpin() is what
  // clears the mark.
  const { mpinExpired } = client
  client.mpinExpired = false
  try {
    checkMpin(client, mpin)
  } finally {
    client.mpinExpired = mpinExpired
  }
}

const otpFor = (path: string) =>
  open('POST', `${here}${path}`, (call) => {
    sendOtp(namedClient(call).userId)
    return success(undefined, { message: 'OTP sent' })
  })

export const routes = [
  otpFor(C_S_API_AUTHENTICATION_RESET_MPIN_OTP),
  otpFor(C_S_API_AUTHENTICATION_RESET_PASSWORD_OTP),

  open('POST', `${here}${C_S_API_AUTHENTICATION_VERIFY_DETAILS}`, (call) => {
    const client = namedClient(call)
    // The mobile number must match before a one-time password is sent.
    if (bodyOf(call)('mobile_number') !== client.mobile)
      throw new Refusal(400, 'Invalid details. Please try again')
    sendOtp(client.userId)
    return success({ request_id: tokenFor('request', client, String(Date.now())) })
  }),
  open('POST', `${here}${C_S_API_AUTHENTICATION_VERIFY_OTP}`, (call) => {
    const client = namedClient(call)
    // Ties this step to the one before it: the id must be one made for the same client when the
    // details were verified.
    if (!isTokenFor('request', client, bodyOf(call)('request_id'))) throw new Refusal(400, 'Invalid request')
    checkOtp(client.userId, bodyOf(call)('otp'))
    return done('OTP verified', otpToken(client))
  }),
  open('POST', `${here}${C_S_API_AUTHENTICATION_VERIFY_PASSWORD_OTP}`, (call) => {
    const client = namedClient(call)
    checkOtp(client.userId, bodyOf(call)('otp'))
    // The token handed out here is what the reset routes expect in their field "otp", in place of
    // the digits.
    return done('OTP verified', otpToken(client))
  }),

  open('PUT', `${here}${C_S_API_AUTHENTICATION_CHANGE_MPIN}`, (call) => {
    const client = whoChanges(call)
    const field = bodyOf(call)
    // The old M-PIN has to be checked first, as setMpin() overwrites the value it is compared
    // with.
    checkOldMpin(client, field('old_mpin'))
    setMpin(client, field('new_mpin'))
    return done('M-PIN changed')
  }),
  open('PUT', `${here}${C_S_API_AUTHENTICATION_CHANGE_PASSWORD}`, (call) => {
    const client = whoChanges(call, 'Invalid client Id or password')
    const field = bodyOf(call)
    // One mark covers both passwords, so the old and the new one must be sent in the same form.
    const covered = field('type') === 'TDES'
    checkOldPassword(client, uncovered(field('old_password'), covered))
    setPassword(client, uncovered(field('new_password'), covered))
    return done('Password changed')
  }),
  open('PUT', `${here}${C_S_API_AUTHENTICATION_CHANGE_PASSWORD}/reset`, (call) => {
    const client = namedClient(call)
    const field = bodyOf(call)
    // No old password is asked for, which makes this the way back for a locked account.
    checkOtpToken(client, field('otp'), 'Incorrect OTP.')
    setPassword(client, uncovered(field('new_password'), field('type') === 'TDES'))
    return done('Password changed')
  }),
  /** Sets the first M-PIN, or a new one in place of a forgotten one. */
  open('POST', `${here}${C_S_API_AUTHENTICATION_VERIFY_MPIN_OTP}`, (call) => {
    const client = namedClient(call)
    const field = bodyOf(call)
    // Someone without an M-PIN is setting the first one, and the special text is for those
    // replacing one.
    checkOtpToken(client, field('otp'), client.mpin ? 'Incorrect OTP.' : undefined)
    setMpin(client, field('mpin'))
    // The device is optional. Naming one adds it to the client's devices and switches the
    // fingerprint login on along with the M-PIN.
    if (field('mobile_udid')) {
      client.devices.add(field('mobile_udid'))
      client.biometrics = true
    }
    return done('M-PIN set')
  }),
  open('POST', `${AUTHENTICATION}:tenant/v1/validateOTPNormal`, (call) => {
    checkApiKey(call)
    // The user id is used as it was sent; no client is looked up for it here.
    checkOtp(bodyOf(call)('userId'), bodyOf(call)('OTP'))
    return done('OTP verified')
  }),
  open('GET', `${here}/user/details`, ({ query, headers }) => {
    if (headers.api_key !== setting('APP_MAVO_API_KEY')) throw new Refusal(401, 'INCORRECT API KEY.')
    // Several clients may share one PAN, so all matches are returned, without guests. The PAN
    // asked for is trimmed and put in capitals first. No match gives a false status and an empty
    // list, not a refusal.
    const found = clients.all.filter(({ pan, guest }) => !guest && pan === query.pan?.trim().toUpperCase())
    return {
      status: found.length > 0,
      data: found.map(({ userId, born }) => ({ user_id: userId, dob: born })),
    }
  }),
  open('POST', `${here}${C_S_API_AUTHENTICATION_REGISTRATION}`, (call) => {
    checkApiKey(call)
    const mobile = bodyOf(call)('mobile_number')
    const isClient = clients.all.some((client) => !client.guest && client.mobile === mobile)
    // Must be worked out before the number is added below, or every number would count as known.
    const known = visitors.registered.has(mobile) || isClient
    visitors.registered.add(mobile)
    const message = known ? 'Mobile Number or Email Id already registered' : 'Registration Successful'
    // Status and code are the same for a new and a known number; the text alone tells them apart.
    return { status: 'Success', code: 's-101', message }
  }),
]
