import { clsConstants as c } from '@/core/constants'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { callsOf, path } from '../gateway'
import type {
  IdentityRecord,
  LoginData,
  LoginRecord,
  LoginResponse,
  PasswordChangeRecord,
  UserProfileDetails,
} from '../records'
import * as bodies from './api-parser'
import { handleError } from './refusal'
import { loadCipher, unusableCharacters } from './secrets'

export { handleError }

const { get, post, put, remove } = callsOf('RestApiService', () => c.AUTHENTICATION)

/** Every call resolves with the unchanged reply, or rejects with the result of `handleError`. */
const withRefusal = <Reply>(call: Promise<Reply>) =>
  call.catch((failure: unknown) => {
    throw handleError(failure)
  })

const read =
  <Data>(method: string, address: string) =>
  () =>
    withRefusal(get<Data>(method, g.versionId + address))

/** A call whose body `build` makes from a record. If that fails, it is sent without a body and the gateway refuses it. */
const send =
  <Given, Data = unknown>(
    method: string,
    address: string,
    build: (record: Given) => object | null,
    verb = post,
  ) =>
  (record: Given) =>
    withRefusal(verb<Data>(method, g.versionId + address, build(record) ?? undefined))

/**
 * A request with passwords is not sent when its body could not be built: the gateway would count it as a wrong attempt.
 * It rejects like a refusal without a code.
 */
const sendPasswords =
  <Given, Data = unknown>(
    method: string,
    address: string,
    build: (record: Given) => object | null,
    passwordsOf: (record: Given) => (string | undefined)[],
    verb = post,
  ) =>
  async (record: Given) => {
    if (settings.encryptsSecrets) await withRefusal(loadCipher())
    const body = build(record)
    if (body) return withRefusal(verb<Data>(method, g.versionId + address, body))
    throw {
      message:
        unusableCharacters(...passwordsOf(record)) ??
        'Oops something went wrong, Kindly contact administrator.',
    }
  }

// The session

const login = <Given>(
  method: string,
  build: (record: Given) => object | null,
  passwordsOf: (record: Given) => (string | undefined)[] = () => [],
) =>
  sendPasswords<Given, LoginData>(method, c.C_S_API_AUTHENTICATION, build, passwordsOf) as (
    record: Given,
  ) => Promise<LoginResponse>

export const getLoginResponse = login<LoginRecord>('getLoginResponse', bodies.getLoginRequest, (record) => [
  record.password,
  record.second_auth,
])
/** With a host app's token. */
export const getSSOLoginResponse = login('getSSOLoginResponse', bodies.getSSOLoginRequest)
export const getLogoutResponse = () =>
  withRefusal(remove('getLogoutResponse', g.versionId + c.C_S_API_AUTHENTICATION))

// The user

export const getUserBalanceResponse = read<Record<string, unknown>>(
  'getUserBalanceResponse',
  c.C_S_API_AUTHENTICATION_BALANCE,
)
export const getProfileResponse = read<UserProfileDetails>(
  'getProfileResponse',
  c.C_S_API_AUTHENTICATION_PROFILE,
)

type UserDetails = { status?: number; result?: { user_id: string; alias_id: string } }

/** By user id or alias. `status` 1 means found. */
export const getUserDetailsResponse = (userId: string): Promise<UserDetails> =>
  withRefusal(
    get('getUserDetailsResponse', `${g.LocalComId}${g.versionId}` + path`/getUserDetails/${userId}`),
  ) as Promise<UserDetails>

// Credentials

export const getRegistrationResponse = send(
  'getRegistrationResponse',
  c.C_S_API_AUTHENTICATION_REGISTRATION,
  bodies.getRegistrationRequest,
)
export const getOtpResponse = send('getOtpResponse', c.C_S_API_AUTHENTICATION_SEND_OTP, bodies.getOtpRequest)
export const getForgotMpinOtpResponse = send(
  'getForgotMpinOtpResponse',
  c.C_S_API_AUTHENTICATION_RESET_MPIN_OTP,
  bodies.getForgotMpinOtpRequest,
)
export const getForgotPasswordOtpResponse = send(
  'getForgotPasswordOtpResponse',
  c.C_S_API_AUTHENTICATION_RESET_PASSWORD_OTP,
  bodies.getForgotMpinOtpRequest,
)
export const getForgotPasswordResponse = send(
  'getForgotPasswordResponse',
  c.C_S_API_AUTHENTICATION_VERIFY_PASSWORD_OTP,
  bodies.getForgotPasswordOtpRequest,
)
export const getForgotMpinResponse = send(
  'getForgotMpinResponse',
  c.C_S_API_AUTHENTICATION_VERIFY_MPIN_OTP,
  bodies.getForgotMpinChangeRequest,
)
export const getChangeMPINResponse = send(
  'getChangeMPINResponse',
  c.C_S_API_AUTHENTICATION_CHANGE_MPIN,
  bodies.getChangeMPINRequest,
  put,
)
export const getChangePasswordResponse = sendPasswords<PasswordChangeRecord>(
  'getChangePasswordResponse',
  c.C_S_API_AUTHENTICATION_CHANGE_PASSWORD,
  bodies.getChangePwdRequest,
  (record) => [record.old_password, record.new_password],
  put,
)
export const verifyDetailsforOTPResponse = send<IdentityRecord, { request_id: string }>(
  'verifyDetailsforOTPResponse',
  c.C_S_API_AUTHENTICATION_VERIFY_DETAILS,
  bodies.verifyDetailsforOTPRequest,
)
/** Logs the user in on the web site whose code the phone has scanned. */
export const getQRValidateResponse = send(
  'getQRValidateResponse',
  c.C_S_API_AUTHENTICATION_QR_VERIFY,
  (scanned: { qrCodeToken: string }) => scanned,
)
export const getfingerprintEnableResponse = (
  record: Parameters<typeof bodies.getFingerPrintEnableRequest>[0],
) =>
  withRefusal(
    post(
      'getfingerprintEnableResponse',
      `${g.LocalComId}${g.versionId}/validateOTPNormal`,
      bodies.getFingerPrintEnableRequest(record) ?? undefined,
    ),
  )
