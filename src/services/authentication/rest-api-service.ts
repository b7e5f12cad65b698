import { clsConstants as c } from '@/core/constants'
import { maybe, record, text } from '@/core/kinds'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { callsOf, path, readResult, unread, type Contents } from '../gateway'
import type { LoginRecord, LoginResponse, PasswordChangeRecord } from '../records'
import { loginData, userNames, userProfile } from '../records/login'
import * as bodies from './api-parser'
import { handleChangeError, handleError } from './refusal'
import { loadCipher, unusableCharacters } from './secrets'

export { handleError }

const { get, post, put, remove } = callsOf('RestApiService', () => c.AUTHENTICATION)

/** Every call resolves with the unchanged reply, or rejects with the result of `handleError`. */
const withRefusal = <Reply>(call: Promise<Reply>, changes?: Options['changes']) =>
  call.catch((failure: unknown) => {
    throw changes ? handleChangeError(changes, failure) : handleError(failure)
  })

interface Options {
  verb?: typeof post
  /** What the call changes at the gateway, even if its answer is lost. */
  changes?: 'password' | 'M-PIN'
}

const read =
  <Data>(method: string, address: string, contents: Contents<Data, unknown>) =>
  () =>
    withRefusal(get(method, g.versionId + address, contents))

/** A call whose body `build` makes from a record. If that fails, it is sent without a body and the gateway refuses it. */
const send =
  <Given, Data>(
    method: string,
    address: string,
    build: (record: Given) => object | null,
    contents: Contents<Data, unknown>,
    { verb = post, changes }: Options = {},
  ) =>
  (record: Given) =>
    withRefusal(verb(method, g.versionId + address, build(record) ?? undefined, contents), changes)

/**
 * A request with passwords is not sent when its body could not be built: the gateway would count it as a wrong attempt.
 * It rejects like a refusal without a code.
 */
const sendPasswords =
  <Given, Data>(
    method: string,
    address: string,
    build: (record: Given) => object | null,
    passwordsOf: (record: Given) => (string | undefined)[],
    contents: Contents<Data, unknown>,
    { verb = post, changes }: Options = {},
  ) =>
  async (record: Given) => {
    if (settings.encryptsSecrets) await withRefusal(loadCipher())
    const body = build(record)
    if (body) return withRefusal(verb(method, g.versionId + address, body, contents), changes)
    throw {
      message:
        unusableCharacters(...passwordsOf(record)) ??
        'Oops something went wrong, Kindly contact administrator.',
    }
  }

// The session

const loginReply = { data: maybe(loginData) }

const login = <Given>(
  method: string,
  build: (record: Given) => object | null,
  passwordsOf: (record: Given) => (string | undefined)[] = () => [],
) => sendPasswords(method, c.C_S_API_AUTHENTICATION, build, passwordsOf, loginReply)

export const getLoginResponse = login<LoginRecord>('getLoginResponse', bodies.getLoginRequest, (record) => [
  record.password,
  record.second_auth,
])
/** With a host app's token. */
export const getSSOLoginResponse = login('getSSOLoginResponse', bodies.getSSOLoginRequest)
/** Repeats a login by its body, and ends the session that the client has elsewhere. Rejects with the `HttpFailure`. */
export const getForcedLoginResponse = (body: object | null): Promise<LoginResponse> =>
  post('getForcedLoginResponse', `${g.LocalComId}v1/applogin`, { ...body, forceLogin: true }, loginReply)
export const getLogoutResponse = () =>
  withRefusal(remove('getLogoutResponse', g.versionId + c.C_S_API_AUTHENTICATION, unread))

// The user

export const getUserBalanceResponse = read('getUserBalanceResponse', c.C_S_API_AUTHENTICATION_BALANCE, {
  data: record({}),
})
export const getProfileResponse = read('getProfileResponse', c.C_S_API_AUTHENTICATION_PROFILE, {
  data: userProfile,
})

/** By user id or alias. `status` 1 means found. */
export const getUserDetailsResponse = (userId: string) =>
  withRefusal(
    readResult(
      get(
        'getUserDetailsResponse',
        `${g.LocalComId}${g.versionId}` + path`/getUserDetails/${userId}`,
        unread,
      ),
      userNames,
    ),
  )

// Credentials

export const getRegistrationResponse = send(
  'getRegistrationResponse',
  c.C_S_API_AUTHENTICATION_REGISTRATION,
  bodies.getRegistrationRequest,
  unread,
)
export const getOtpResponse = send(
  'getOtpResponse',
  c.C_S_API_AUTHENTICATION_SEND_OTP,
  bodies.getOtpRequest,
  unread,
)
export const getForgotMpinOtpResponse = send(
  'getForgotMpinOtpResponse',
  c.C_S_API_AUTHENTICATION_RESET_MPIN_OTP,
  bodies.getForgotMpinOtpRequest,
  unread,
)
export const getForgotPasswordOtpResponse = send(
  'getForgotPasswordOtpResponse',
  c.C_S_API_AUTHENTICATION_RESET_PASSWORD_OTP,
  bodies.getForgotMpinOtpRequest,
  unread,
)
export const getForgotPasswordResponse = send(
  'getForgotPasswordResponse',
  c.C_S_API_AUTHENTICATION_VERIFY_PASSWORD_OTP,
  bodies.getForgotPasswordOtpRequest,
  { data: text },
)
export const getForgotMpinResponse = send(
  'getForgotMpinResponse',
  c.C_S_API_AUTHENTICATION_VERIFY_MPIN_OTP,
  bodies.getForgotMpinChangeRequest,
  unread,
  { changes: 'M-PIN' },
)
export const getChangeMPINResponse = send(
  'getChangeMPINResponse',
  c.C_S_API_AUTHENTICATION_CHANGE_MPIN,
  bodies.getChangeMPINRequest,
  unread,
  { verb: put, changes: 'M-PIN' },
)
export const getChangePasswordResponse = sendPasswords(
  'getChangePasswordResponse',
  c.C_S_API_AUTHENTICATION_CHANGE_PASSWORD,
  bodies.getChangePwdRequest,
  (record: PasswordChangeRecord) => [record.old_password, record.new_password],
  unread,
  { verb: put, changes: 'password' },
)
export const verifyDetailsforOTPResponse = send(
  'verifyDetailsforOTPResponse',
  c.C_S_API_AUTHENTICATION_VERIFY_DETAILS,
  bodies.verifyDetailsforOTPRequest,
  { data: record({ request_id: text }) },
)
/** Logs the user in on the web site whose code the phone has scanned. */
export const getQRValidateResponse = send(
  'getQRValidateResponse',
  c.C_S_API_AUTHENTICATION_QR_VERIFY,
  (scanned: { qrCodeToken: string }) => scanned,
  unread,
)
export const getfingerprintEnableResponse = (
  record: Parameters<typeof bodies.getFingerPrintEnableRequest>[0],
) =>
  withRefusal(
    post(
      'getfingerprintEnableResponse',
      `${g.LocalComId}${g.versionId}/validateOTPNormal`,
      bodies.getFingerPrintEnableRequest(record) ?? undefined,
      unread,
    ),
  )
