import {
  AUTHENTICATION,
  C_S_API_AUTHENTICATION_CHANGE_MPIN,
  C_S_API_AUTHENTICATION_CHANGE_PASSWORD,
  C_S_API_AUTHENTICATION_QR_VERIFY,
  C_S_API_AUTHENTICATION_REGISTRATION,
  C_S_API_AUTHENTICATION_RESET_MPIN_OTP,
  C_S_API_AUTHENTICATION_RESET_PASSWORD_OTP,
  C_S_API_AUTHENTICATION_VERIFY_DETAILS,
  C_S_API_AUTHENTICATION_VERIFY_MPIN_OTP,
  C_S_API_AUTHENTICATION_VERIFY_OTP,
  C_S_API_AUTHENTICATION_VERIFY_PASSWORD_OTP,
  C_S_API_DELETE_TOTP,
} from '../../../src/core/constants/service-paths'
import { clients, type Client } from '../../accounts/client'
import { Refusal, type Call } from '../../http/router'
import { fieldsOf, open, secured, sessionOf, success, textOf } from '../gateway'
import { setting } from '../masters'
import { checkMpin, checkPassword } from './login'
import { namedClient } from './login.routes'
import { checkApiKey, checkOtp, isTokenFor, PRACTICE_OTP, sendOtp, tokenFor, uncovered } from './secrets'

const here = `${AUTHENTICATION}v1`
const done = (message: string, data?: unknown) => success(data, { code: 's-101', message })

const bodyOf = (call: Call) => {
  const fields = fieldsOf(call.body)
  return (name: string) => textOf(fields[name])
}

function checkToken(client: Client, token: string): void {
  if (!isTokenFor('otp', client, token)) throw new Refusal(401, 'INCORRECT OTP TOKEN.')
}

function setPassword(client: Client, password: string): void {
  const longest = Number(setting('APP_PASSWORD_LENGTH')) || 12
  if (
    password.length < 8 ||
    password.length > longest ||
    !/[a-z]/i.test(password) ||
    !/[^a-z]/i.test(password)
  )
    throw new Refusal(400, 'Password does not meet the policy requirement.')
  if (password === client.password) throw new Refusal(400, 'The new password must differ from the old one.')
  Object.assign(client, { password, passwordExpired: false, wrongPasswords: 0 })
}

function setMpin(client: Client, mpin: string): void {
  if (!/^\d+$/.test(mpin) || mpin.length !== (Number(setting('APP_MPIN_LEN')) || 4))
    throw new Refusal(400, 'Please enter valid MPIN.')
  if (mpin === client.mpin) throw new Refusal(400, 'The new MPIN must differ from the old one.')
  Object.assign(client, { mpin, mpinExpired: false, wrongMpins: 0 })
}

/** A client whose password or M-PIN has expired changes it without a session. */
const whoChanges = (call: Call) => (call.headers.authorization ? sessionOf(call).client : namedClient(call))

/** An expired secret still proves who somebody is. */
function despite(client: Client, flag: 'passwordExpired' | 'mpinExpired', check: () => void): void {
  const expired = client[flag]
  client[flag] = false
  try {
    check()
  } finally {
    client[flag] = expired
  }
}

const otpFor = (path: string) =>
  open('POST', `${here}${path}`, (call) => {
    sendOtp(namedClient(call).userId)
    return success(undefined, { message: 'OTP sent' })
  })

const signedIn = [
  secured('DELETE', `${here}${C_S_API_DELETE_TOTP}`, (_call, client) => {
    client.totp = false
    return success(undefined, { message: 'TOTP Setting Disabled Successfully' })
  }),
  secured('POST', `${here}/user/verifytotp`, (call, client) => {
    if (bodyOf(call)('second_auth') !== PRACTICE_OTP) throw new Refusal(401, 'Incorrect TOTP.')
    client.totp = true
    return success()
  }),
  /** Signs the client in on the web trading site, whose login page shows the code. */
  secured('POST', `${here}${C_S_API_AUTHENTICATION_QR_VERIFY}`, (call) => {
    if (!bodyOf(call)('qrCodeToken')) throw new Refusal(400, 'Invalid QR code')
    return success()
  }),
  /** Switches the fingerprint login of a device on (with the token of a verified one-time password) or off. */
  secured('POST', `${AUTHENTICATION}:tenant/v1/setMPIN`, (call, client) => {
    const device = bodyOf(call)('udid')
    const on = device !== '' && device !== 'NULL'
    if (on) {
      checkToken(client, bodyOf(call)('otp'))
      client.devices.add(device)
    }
    client.biometrics = on
    return success()
  }),
]

export const routes = [
  ...signedIn,
  otpFor(C_S_API_AUTHENTICATION_RESET_MPIN_OTP),
  otpFor(C_S_API_AUTHENTICATION_RESET_PASSWORD_OTP),

  open('POST', `${here}${C_S_API_AUTHENTICATION_VERIFY_DETAILS}`, (call) => {
    const client = namedClient(call)
    if (bodyOf(call)('mobile_number') !== client.mobile)
      throw new Refusal(400, 'Invalid details. Please try again')
    sendOtp(client.userId)
    return success({ request_id: tokenFor('otp', client, 'details') })
  }),
  open('POST', `${here}${C_S_API_AUTHENTICATION_VERIFY_OTP}`, (call) => {
    const client = namedClient(call)
    if (!isTokenFor('otp', client, bodyOf(call)('request_id'))) throw new Refusal(400, 'Invalid request')
    checkOtp(client.userId, bodyOf(call)('otp'))
    return done('OTP verified', tokenFor('otp', client))
  }),
  open('POST', `${here}${C_S_API_AUTHENTICATION_VERIFY_PASSWORD_OTP}`, (call) => {
    const client = namedClient(call)
    checkOtp(client.userId, bodyOf(call)('otp'))
    return done('OTP verified', tokenFor('otp', client))
  }),

  open('PUT', `${here}${C_S_API_AUTHENTICATION_CHANGE_MPIN}`, (call) => {
    const client = whoChanges(call)
    const field = bodyOf(call)
    despite(client, 'mpinExpired', () => checkMpin(client, field('old_mpin')))
    setMpin(client, field('new_mpin'))
    return done('M-PIN changed')
  }),
  open('PUT', `${here}${C_S_API_AUTHENTICATION_CHANGE_PASSWORD}`, (call) => {
    const client = whoChanges(call)
    const field = bodyOf(call)
    const covered = field('type') === 'TDES'
    despite(client, 'passwordExpired', () => checkPassword(client, uncovered(field('old_password'), covered)))
    setPassword(client, uncovered(field('new_password'), covered))
    return done('Password changed')
  }),
  open('PUT', `${here}${C_S_API_AUTHENTICATION_CHANGE_PASSWORD}/reset`, (call) => {
    const client = namedClient(call)
    const field = bodyOf(call)
    checkToken(client, field('otp'))
    setPassword(client, uncovered(field('new_password'), field('type') === 'TDES'))
    return done('Password changed')
  }),
  /** Sets the first M-PIN, or a new one in place of a forgotten one. */
  open('POST', `${here}${C_S_API_AUTHENTICATION_VERIFY_MPIN_OTP}`, (call) => {
    const client = namedClient(call)
    const field = bodyOf(call)
    checkToken(client, field('otp'))
    setMpin(client, field('mpin'))
    if (field('mobile_udid')) {
      client.devices.add(field('mobile_udid'))
      client.biometrics = true
    }
    return done('M-PIN set')
  }),
  open('POST', `${AUTHENTICATION}:tenant/v1/validateOTPNormal`, (call) => {
    checkApiKey(call)
    checkOtp(bodyOf(call)('userId'), bodyOf(call)('OTP'))
    return done('OTP verified')
  }),
  open('POST', `${here}/user/registertotp`, (call) => {
    const client = namedClient(call)
    checkToken(client, bodyOf(call)('otp'))
    client.totp = true
    return success({ qrImg: practiceQr, authSecret: 'PRACTICEPRACTICE' })
  }),

  open('GET', `${here}/user/details`, ({ query, headers }) => {
    if (headers.api_key !== setting('APP_MAVO_API_KEY')) throw new Refusal(401, 'INCORRECT API KEY.')
    const found = clients.all.filter(({ pan, guest }) => !guest && pan === query.pan?.trim().toUpperCase())
    return {
      status: found.length > 0,
      data: found.map(({ userId, born }) => ({ user_id: userId, dob: born })),
    }
  }),
  open('POST', `${here}${C_S_API_AUTHENTICATION_REGISTRATION}`, (call) => {
    checkApiKey(call)
    const mobile = bodyOf(call)('mobile_number')
    const known = prospects.has(mobile) || clients.all.some((client) => client.mobile === mobile)
    prospects.add(mobile)
    const message = known ? 'Mobile Number or Email Id already registered' : 'Registration Successful'
    return { status: 'Success', code: 's-101', message }
  }),
]

const prospects = new Set<string>()

/** Stands where a real gateway shows the key as a picture for authenticator apps. */
const practiceQr = `data:image/svg+xml,${encodeURIComponent(
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 200 200"><rect width="200" height="200" fill="#fff"/><path d="M16 16h48v48H16zM136 16h48v48h-48zM16 136h48v48H16z" fill="none" stroke="#000" stroke-width="10"/><text x="100" y="108" text-anchor="middle" font-family="monospace" font-size="22">${PRACTICE_OTP}</text></svg>`,
)}`
