/*
 * Decides whether a login may open a session. A password is answered with a short-lived
 * registration token, which a second request brings back together with a second factor; an M-PIN
 * or a known device can enter in one step. The checks sit in two maps keyed by the type the
 * request names, and each passes by returning and fails by throwing. Wrong tries are counted on
 * the client itself, so they last from one request to the next. Every way in but the host's ends
 * in one function that settles what happens to sessions on other devices.
 */
import type { Client } from '../../accounts/client'
import { clients } from '../../accounts/client'
import { sessions } from '../../accounts/sessions'
import { Refusal, type Call } from '../../http/router'
import { fieldsOf, success, textOf } from '../gateway'
import { setting } from '../masters'
import { factsOf, sessionData } from './login-reply'
import { refused } from './refused'
import {
  checkApiKey,
  checkOtp,
  checkOtpToken,
  checkTotp,
  isTokenFor,
  PRACTICE_OTP,
  sendOtp,
  tokenFor,
  uncovered,
} from './secrets'

/** So many wrong passwords or M-PINs lock the account. */
export const TRIES = 3
/**
 * Ten minutes, in milliseconds.
 */
const REGISTER_LIVES = 10 * 60_000

/**
 * The password field carries whatever the login type calls for: a password, an M-PIN, a device id
 * or, in a second step, the registration token.
 */
interface Login {
  client: Client
  password: string
  second: string
  secondType: string
  device: string
}

type Check = (login: Login) => void

/** The first factor: each check throws what is wrong. */
const firstFactors = new Map<string, Check>([
  ['PASSWORD', ({ client, password }) => checkPassword(client, password)],
  ['MPIN', ({ client, password }) => checkMpin(client, password)],
  ['FINGERPRINT', ({ client, password }) => checkDevice(client, password)],
])

/** What may complete a login whose first factor was answered with a registration token. */
const secondFactors = new Map<string, Check>([
  ['OTP', ({ client, second }) => checkOtp(client.userId, second)],
  ['TP_OTP', ({ client, second }) => checkOtp(client.userId, second)],
  ['TOTP', ({ client, second }) => checkTotp(client, second)],
  ['OTP_TOKEN', ({ client, second }) => checkOtpToken(client, second)],
  ['MPIN', ({ client, second }) => checkMpin(client, second)],
  ['FINGERPRINT', ({ client, second }) => checkDevice(client, second)],
])

function checkPassword(client: Client, password: string): void {
  const locked = () =>
    refused('ECODE_ACC_LOCKED', 'Your account is locked. Please reset your password to unlock it.')
  // Tested before the password is compared, so even the right one does not open a locked account.
  if (client.wrongPasswords >= TRIES) throw locked()
  if (password !== client.password) {
    client.wrongPasswords++
    if (client.wrongPasswords >= TRIES) throw locked()
    throw refused('ECODE_INCORRECT_CLIENTID_OR_PASSWORD', 'Incorrect User ID or password.')
  }
  // Comes after the comparison, so only someone who knows the password learns that it has expired.
  // The count is cleared only beyond this point.
  if (client.passwordExpired) throw refused('ECODE_PWD_EXPIRED', 'Your password has expired.')
  client.wrongPasswords = 0
}

export function checkMpin(client: Client, mpin: string): void {
  const locked = () =>
    refused('ECODE_MPIN_LOCKED_RESET_MPIN', 'Your M-PIN is locked. Please reset your M-PIN.')
  if (client.wrongMpins >= TRIES) throw locked()
  // A client without an M-PIN fails here too, whatever was sent. With three tries the first miss
  // says "2 attempts left", the second "1 attempt left", and the third locks.
  if (!client.mpin || mpin !== client.mpin) {
    client.wrongMpins++
    const left = TRIES - client.wrongMpins
    if (left < 1) throw locked()
    throw refused('ECODE_INVALID_MPIN', `Incorrect M-PIN. ${left} ${left > 1 ? 'attempts' : 'attempt'} left.`)
  }
  if (client.mpinExpired) throw refused('ECODE_MPIN_EXPIRED_RESET_MPIN', 'Your M-PIN has expired.')
  client.wrongMpins = 0
}

function checkDevice(client: Client, device: string): void {
  // The devices are those from which this client has completed a login before, so a fingerprint
  // can never be the first way in on a new one.
  if (!client.biometrics || !client.devices.has(device))
    throw refused(
      'ECODE_FINGERPRINT_AUTHORIZATION_FAILURE',
      'Fingerprint login is not enabled on this device. Kindly login with MPIN.',
    )
}

export function login(call: Call, forced = false): object {
  checkApiKey(call)
  const body = fieldsOf(call.body)
  checkVersion(textOf(body.version || body.iosversion))
  // "PASSWORD_TDES" becomes the type "PASSWORD" with an encrypted password, so the maps need no
  // second set of keys.
  const covered = textOf(body.login_type).endsWith('_TDES')
  const type = textOf(body.login_type).replace('_TDES', '')
  // Leaves before the password is decrypted, since that field holds the host's token here and is
  // compared as it was sent.
  if (type === 'TP_TOKEN') return hostLogin(call, textOf(body.user_id), textOf(body.password))

  const client = clients.find(textOf(body.user_id))
  if (!client || client.guest)
    throw refused('ECODE_INCORRECT_CLIENTID_OR_PASSWORD', 'Incorrect User ID or password.')
  if (client.suspended) throw refused('ECODE_USER_SUSPENDED', 'User is suspended.')
  const attempt: Login = {
    client,
    // The registration token of a second step is no secret of the client's.
    password: type === 'TOKEN' ? textOf(body.password) : uncovered(textOf(body.password), covered),
    second: textOf(body.second_auth),
    secondType: textOf(body.second_auth_type),
    device: textOf(body.UDID),
  }
  if (type === 'TOKEN') {
    // Must precede the second factor: a stale registration then neither spends the one-time
    // password nor counts as a wrong M-PIN.
    checkRegistration(client, attempt.password)
    const check = secondFactors.get(attempt.secondType)
    if (!check) throw refused('ECODE_REQ_BODY_VALIDATIONS', 'Unknown second factor')
    check(attempt)
    return enter(call, attempt, forced)
  }
  const check = firstFactors.get(type)
  if (!check) throw refused('ECODE_REQ_BODY_VALIDATIONS', 'Unknown login type')
  check(attempt)
  // A password never opens a session by itself. An M-PIN or fingerprint leads to a second step
  // only when the request asks for one.
  if (type === 'PASSWORD' || attempt.secondType === 'REGISTER') return success(registration(client))
  if (
    attempt.secondType === 'SESSION_TOKEN' &&
    !isTokenFor('device', client, attempt.second.replace(/^S\./, ''))
  )
    throw refused('ECODE_UNSUCESSFUL_MPIN_FINGERPRINT_LOGIN', 'Please login with your password.')
  return enter(call, attempt, forced)
}

/** Compared part by part, as numbers. */
function checkVersion(version: string): void {
  const parts = version.split('.').map(Number)
  const wanted = setting('APP_ANDROID_APPVERSION').split('.').map(Number)
  // Finds the first part that differs; missing parts count as 0. For 2.10.0 against a wanted 2.9.0
  // that is the second part, and 10 is not less than 9, so it passes, where a comparison as text
  // would refuse it. A request without a version passes as well.
  const at = wanted.findIndex((part, i) => part !== (parts[i] ?? 0))
  if (version && at >= 0 && (parts[at] ?? 0) < (wanted[at] ?? 0))
    throw refused('ECODE_VERSION_CHECK', 'Please update the app.')
}

function checkRegistration(client: Client, token: string): void {
  // The age below is read out of the token, so the signature has to hold before that number means
  // anything.
  if (!isTokenFor('register', client, token)) throw new Refusal(401, 'INCORRECT PASSWORD TOKEN.')
  if (Date.now() - Number(token.split('.')[1]) > REGISTER_LIVES)
    throw new Refusal(401, 'PASSWORD TOKEN EXPIRED.')
}

/**
 * Masks what the app shows before the login is complete: 9820012310 becomes 98XXXXXX10.
 */
const registration = (client: Client) => ({
  register_token: tokenFor('register', client, String(Date.now())),
  ...factsOf(client),
  mobile_no: client.mobile.replace(/^(..).*(..)$/, '$1XXXXXX$2'),
  email: client.email.replace(/^(..)[^@]*/, '$1****'),
})

/** Opens the session, unless somebody has to be asked first. */
function enter(call: Call, { client, device, second }: Login, forced: boolean): object {
  const elsewhere = sessions.of(client).filter((session) => session.device !== device)
  // Answers with a question and opens nothing. The first check has already used up the one-time
  // password, so it must be marked as sent again or the repeated request would fail.
  if (client.oneSessionOnly && elsewhere.length && !forced) {
    // The same one-time password comes again with the answer.
    if (second === PRACTICE_OTP) sendOtp(client.userId)
    return {
      ...success({ user_id: client.userId, logonstatus: 1, messageCode: 'FORCELOGIN' }),
      result: { message: 'You are already logged in on another device. Do you want to log in here?' },
    }
  }
  if (client.oneSessionOnly) elsewhere.forEach((session) => sessions.end(session))
  // From now on this device may log in by fingerprint, if the client has that turned on.
  client.devices.add(device)
  return success(sessionData(sessions.open(client, device), call))
}

/** The token that the practice host app hands over. */
export const HOST_TOKEN = 'practice-host'

function hostLogin(call: Call, userId: string, token: string): object {
  const client = clients.find(userId)
  if (!client || token !== HOST_TOKEN) throw new Refusal(401, 'LOGIN UNSUCCESSFUL.')
  return success(sessionData(sessions.open(client, 'host'), call))
}
