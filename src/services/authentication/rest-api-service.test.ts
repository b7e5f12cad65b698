import { beforeEach, expect, test, vi } from 'vitest'
import { CommonMethods } from '@/core/common'
import { toastservice } from '@/core/dialogs'
import { faults } from '@/core/screen'
import { d, g } from '@/core/state'
import { http } from '@/platform/http'
import { RestApiService as api } from '.'
import type { LoginRecord } from '../records'
import { checkCalls, row } from '../testing/check-calls'
import { FakeServer } from '../testing/fake-server'
import { Unanswered } from './refusal'

const phone = { AppVersion: '2.0.1', DevicePlatform: 'android' }
Object.assign(d, phone)

let server: FakeServer

beforeEach(() => {
  server = new FakeServer()
  vi.spyOn(http, 'request').mockImplementation(server.request)
  g.dConfigMaster.Clear()
  g.dConfigMaster.Add('APP_MAVO_API_KEY', 'K1')
  Object.assign(d, phone)
  g.PlatformMode = 'android'
})

const encrypting = () => {
  g.dConfigMaster.Add('APP_TDES_MODE', 'ON')
  g.dConfigMaster.Add('APP_TRIPLEDES_KEY', 'a key')
}
const sealed = (text: string) => CommonMethods.TripleDESEncrypt(text)
const login = (fields: Partial<LoginRecord> = {}): LoginRecord => ({
  user_id: 'ZOLT01',
  login_type: 'PASSWORD',
  password: 'secret',
  UDID: 'phone',
  second_auth: '',
  second_auth_type: 'REGISTER',
  ...fields,
})
const sentBody = () => server.bodies.at(-1) as Record<string, unknown>

test('a login says who asks, from where, and with which app', async () => {
  const record = login({ api_key: 'old' })
  await api.getLoginResponse(record)
  expect(server.asked).toEqual(['POST authentication/v1/user/session'])
  expect(JSON.parse(JSON.stringify(sentBody()))).toEqual({
    user_id: 'ZOLT01',
    login_type: 'PASSWORD',
    password: 'secret',
    second_auth: '',
    api_key: 'K1',
    source: 'ZOLT',
    UDID: 'phone',
    second_auth_type: 'REGISTER',
    version: '2.0.1',
    build_version: g.buildVersion,
    product_mode: 21,
    deviceinfo: d.GetPluginDetails(),
    sso_response: '',
  })
  expect(record.api_key).toBe('K1')

  d.DevicePlatform = 'iOS'
  await api.getLoginResponse(record)
  expect(sentBody()).toMatchObject({ iosversion: '2.0.1' })
  expect(sentBody()).not.toHaveProperty('version')
})

test.each([
  [login(), 'PASSWORD_TDES', true, false],
  [
    login({ login_type: 'MPIN', second_auth: 's', second_auth_type: 'SESSION_TOKEN' }),
    'MPIN_TDES',
    true,
    false,
  ],
  [login({ login_type: 'MPIN', second_auth: 's', second_auth_type: 'MPIN' }), 'MPIN_TDES', true, true],
  [login({ login_type: 'TOKEN', second_auth: 's', second_auth_type: 'OTP' }), 'TOKEN', false, false],
  [login({ login_type: 'TOKEN', second_auth: 's', second_auth_type: 'MPIN' }), 'TOKEN', false, false],
  [login({ login_type: 'TP_TOKEN' }), 'TP_TOKEN', true, false],
])('where secrets are encrypted, %j goes as %s', async (record, type, password, second) => {
  encrypting()
  await api.getLoginResponse(record)
  expect(sentBody()).toMatchObject({
    login_type: type,
    password: password ? sealed('secret') : 'secret',
    second_auth: second ? sealed('s') : record.second_auth,
  })
  expect(sealed('secret')).not.toBe('secret')
})

test.each([
  ['ON', ''],
  ['on', 'a key'],
])('the mode %s with the key "%s" encrypts nothing', async (mode, key) => {
  g.dConfigMaster.Add('APP_TDES_MODE', mode)
  g.dConfigMaster.Add('APP_TRIPLEDES_KEY', key)
  await api.getLoginResponse(login())
  await api.getChangePasswordResponse({ user_id: 'A', old_password: 'old', new_password: 'new' })
  expect(server.bodies).toMatchObject([
    { login_type: 'PASSWORD', password: 'secret' },
    { old_password: 'old', new_password: 'new', type: '' },
  ])
})

const app = { api_key: 'K1', source: 'ZOLT' }
const deviceinfo = d.GetPluginDetails()
const recovery = { user_id: 'A', hashCode: 'h' }
const prospect = { user_name: 'A', mobile_number: '9', state: 'S', city: 'C', email_id: 'e' }
const newMpin = { user_id: 'A', otp: '1', mpin: '2', mobile_udid: '' }
const enrolment = { userId: 'A', OTP: '1', mobileNo: '9', reqType: 'F' }

checkCalls('RestApiService', api, [
  row(api.getSSOLoginResponse, [{ user_id: 'A', token: 't' }], 'POST authentication/v1/user/session', {
    user_id: 'A',
    login_type: 'TP_TOKEN',
    password: 't',
    ...app,
  }),
  row(api.getForcedLoginResponse, [{ user_id: 'A' }], 'POST authentication/1/v1/applogin', {
    user_id: 'A',
    forceLogin: true,
  }),
  row(api.getLogoutResponse, [], 'DELETE authentication/v1/user/session'),
  row(api.getUserBalanceResponse, [], 'GET authentication/v1/user/balance'),
  row(api.getProfileResponse, [], 'GET authentication/v1/user/profile'),
  row(api.getUserDetailsResponse, ['A/B'], 'GET authentication/1/v1/getUserDetails/A%2FB'),
  row(api.getRegistrationResponse, [prospect], 'POST authentication/v1/user/registration', {
    api_key: 'K1',
    ...prospect,
  }),
  row(api.getOtpResponse, [{}], 'POST authentication/v1/user/sendotp', {
    register_token: 'T1',
    ...app,
    deviceinfo,
  }),
  row(api.getForgotMpinOtpResponse, [recovery], 'POST authentication/v1/user/mpin/otp', {
    ...recovery,
    ...app,
    deviceinfo,
  }),
  row(api.getForgotPasswordOtpResponse, [recovery], 'POST authentication/v1/user/password/otp', {
    ...recovery,
    ...app,
    deviceinfo,
  }),
  row(
    api.getForgotPasswordResponse,
    [{ user_id: 'A', otp: '1' }],
    'POST authentication/v1/user/password/verifyotp',
    { user_id: 'A', otp: '1', product_mode: 21, ...app, deviceinfo },
  ),
  row(api.getForgotMpinResponse, [newMpin], 'POST authentication/v1/user/mpin/verifyotp', {
    ...newMpin,
    ...app,
    deviceinfo,
  }),
  row(
    api.getChangeMPINResponse,
    [{ user_id: 'A', old_mpin: '1', new_mpin: '2' }],
    'PUT authentication/v1/user/mpin',
    { user_id: 'A', old_mpin: '1', new_mpin: '2', ...app, deviceinfo },
  ),
  row(
    api.verifyDetailsforOTPResponse,
    [{ user_id: 'a', mobile: '9' }],
    'POST authentication/v1/user/verifydetails',
    { user_id: 'A', mobile_number: '9', ...app, deviceinfo },
  ),
  row(api.getfingerprintEnableResponse, [enrolment], 'POST authentication/1/v1/validateOTPNormal', {
    ...enrolment,
    api_key: 'K1',
    deviceinfo,
  }),
  row(api.getQRValidateResponse, [{ qrCodeToken: 'q' }], 'POST authentication/v1/user/totp/verify', {
    qrCodeToken: 'q',
  }),
])

test('without a login that waits for its second step, the one-time password is asked for without a body', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  g.User.registerresponse = undefined
  await api.getOtpResponse({})
  expect(server.bodies).toEqual([undefined])
})

const unable = 'Unable to proceed. Please try after sometime. Error code:'
const oops = 'Oops something went wrong. Unable to proceed.'

test.each([
  [0, undefined, oops],
  [401, undefined, oops],
  [500, { message: 'x' }, `${unable}500`],
  [503, undefined, `${unable}503`],
  [401, { errors: 'AUTH-111', message: 'Wrong M-PIN' }, { errorCode: 'AUTH-111', message: 'Wrong M-PIN' }],
  [400, { message: 'Wrong M-PIN' }, { message: 'Wrong M-PIN' }],
  [400, 'Wrong M-PIN', 'Wrong M-PIN'],
])('a failure %i with %j is told as %j', async (status, body, told) => {
  server.status = status
  server.answer = body
  if (!status) vi.spyOn(http, 'request').mockRejectedValue(new Error('offline'))
  await expect(api.getLoginResponse(login())).rejects.toEqual(told)
})

test('a change of credentials whose answer is lost may have worked; one that was never sent has not', async () => {
  const change = { user_id: 'ZOLT01', old_password: 'old', new_password: 'new' }
  const mpin = { user_id: 'ZOLT01', old_mpin: '1', new_mpin: '2' }
  vi.spyOn(http, 'request').mockRejectedValue(new Error('connection reset'))
  await expect(api.getChangePasswordResponse(change)).rejects.toEqual(new Unanswered('password'))
  await expect(api.getChangeMPINResponse(mpin)).rejects.toEqual(new Unanswered('M-PIN'))
  vi.spyOn(toastservice, 'showAtBottom').mockImplementation(() => {})
  d.NetWorkConnected = false
  await expect(api.getChangePasswordResponse(change)).rejects.toBe(oops)
  d.NetWorkConnected = true
})

test.each([408, 499, 502, 504])('a password change that ends with %i may have worked', async (status) => {
  Object.assign(server, { status, answer: '<html>' })
  const change = { user_id: 'ZOLT01', old_password: 'old', new_password: 'new' }
  await expect(api.getChangePasswordResponse(change)).rejects.toEqual(new Unanswered('password'))
})

test('a password with characters that the cipher cannot take is not sent, and they are named', async () => {
  vi.spyOn(faults, 'report').mockImplementation(() => {})
  encrypting()
  const password = 'Prac₹ice₹😀'
  const refusal = { message: 'These characters cannot be used in a password: ₹ 😀' }
  await expect(api.getLoginResponse(login({ password }))).rejects.toEqual(refusal)
  const change = { user_id: 'ZOLT01', old_password: 'old', new_password: password }
  await expect(api.getChangePasswordResponse(change)).rejects.toEqual(refusal)
  expect(server.asked).toEqual([])
})

test('without a key nothing is encrypted, and that is logged', () => {
  const report = vi.spyOn(faults, 'report').mockImplementation(() => {})
  expect(sealed('secret')).toBe('')
  expect(report).toHaveBeenLastCalledWith(expect.objectContaining({ method: 'TripleDESEncryptOCToken' }))
})
