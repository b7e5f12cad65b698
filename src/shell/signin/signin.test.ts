// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { ParamService } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { totpScreen } from '@/credentials/credentials.routes'
import { http, type HttpReply, type HttpRequest } from '@/platform/http'
import { setMpinScreen } from '../mpin/mpin.routes'
import type { LoginRecord } from '../session'
import { registered } from '../testing/fake-login'
import { SigninPage } from './signin.page'

const { login, go, root, showWithButton } = vi.hoisted(() => ({
  login: vi.fn<(record: LoginRecord) => Promise<unknown>>(),
  go: vi.fn(),
  root: vi.fn(),
  showWithButton: vi.fn(),
}))
vi.mock('../session', async (load) => ({
  ...(await load<object>()),
  AuthenticationService: { login, OtpGenerate: async () => ({ status: 'success' }) },
}))
vi.mock('@/ui/stack', async (load) => ({ ...(await load<object>()), go, root, settled: async () => {} }))
vi.mock('@/core/dialogs', () => ({ toastservice: { showAtBottom: vi.fn(), showWithButton } }))

const registers = (data: object) => async () => registered(data)
const replyWith = (status: number, body: unknown) =>
  vi.spyOn(http, 'request').mockImplementation(async ({ url }: HttpRequest) => {
    const reply = { url, status, ok: status > 0 && status < 300, statusText: '', headers: {}, body }
    return reply as HttpReply<never>
  })

async function signIn(userId = 'ZOLT02', password = 'Practice@1') {
  const page = make(SigninPage)
  page.onCreate()
  await page.onWillEnter()
  page.userId = userId
  page.form.password = password
  await page.login()
  return page
}

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  g.User = new clsUser()
  g.dConfigMaster.Clear()
  for (const mock of [login, go, root, showWithButton]) mock.mockReset()
  login.mockImplementation(registers({ user_id: 'ZOLT02', ptnType: 'OTP', mpin_enabled: 1 }))
})

const policy = 'Password does not meet the policy requirement or cannot be blank'

test.each([
  ['ZOLT02', 'Secret@1', ''],
  ['ZOLT02', 'Secret1', expect.stringContaining('minimum 8 and maximum 12 characters')],
  ['ZOLT02', 'secretly', policy],
  ['ZOLT02', '12345678', policy],
  ['ZOLT02', '@#$%^&*!', policy],
  ['ZOLT02', 'Sécret@1', policy],
  ['ZOLT02', 'Secret@123456', policy],
  ['ZOLT_2', 'Secret@1', 'Special characters not allowed in User Id field'],
])('the id %s with the password %s: %s', async (userId, password, error) => {
  const page = await signIn(userId, password)
  expect(page.userIdErr || page.form.passErr).toEqual(error)
  expect(login).toHaveBeenCalledTimes(error ? 0 : 1)
  page.step.close()
})

test('who signs in takes over nothing of the client who was shown before', async () => {
  Object.assign(g.User, { userId: 'ZOLT01', aliasID: 'ASHA', registerresponse: { status: 'success' } })
  login.mockResolvedValue({ status: 'error' })
  const page = await signIn('zolt02')
  expect(login.mock.lastCall?.[0]).toMatchObject({ user_id: 'ZOLT02', second_auth_type: 'REGISTER' })
  expect(g.User).toMatchObject({ userId: 'ZOLT02', aliasID: '', registerresponse: undefined })
  expect([page.isVerified, page.step.ShowOTPConfirm]).toEqual([false, false])

  Object.assign(g.User, { aliasID: 'ASHA' })
  page.userId = 'ZOLT02'
  page.forgotPassClick()
  expect(g.User).toMatchObject({ userId: 'ZOLT02', aliasID: '' })
})

test('a login that waits for a session elsewhere to end asks for no one-time password', async () => {
  login.mockResolvedValue({ status: 'success', data: { logonstatus: 1 } })
  const page = await signIn()
  expect([page.isVerified, page.canLogin, page.step.ShowOTPConfirm]).toEqual([false, false, false])
})

test.each([
  ['without an M-PIN sets one first', { mpin_enabled: 0 }, [root, c.C_S_PAGE_ROUTE_SETMPIN]],
  [
    'who must have an authenticator sets it up',
    { mpin_enabled: 1, ptnType: 'TOTP', totp_enabled: false },
    [root, c.C_S_PAGE_ROUTE_TOTP],
  ],
  ['of any other kind goes on to the second factor', { mpin_enabled: 1 }, [go, c.C_S_PAGE_VERIFY_2FA]],
] as const)('after the one-time password a client %s', async (_, data, [move, route]) => {
  const openers = [vi.spyOn(setMpinScreen, 'root').mockClear(), vi.spyOn(totpScreen, 'root').mockClear()]
  login.mockImplementation(registers(data))
  const reply = { status: 'success', code: 's-101', data: 'proof' }
  replyWith(200, reply)
  const page = await signIn()
  page.step.otp = '123456'
  await page.verifyOTP()
  expect(move.mock.lastCall?.[0]).toBe(route)
  const handedOver = { setmpin: reply, totp: { page: 'FIRSTTIME', reply }, verify2fa: undefined }
  expect(openers.map(({ mock }) => mock.lastCall?.[0]).find(Boolean)).toEqual(handedOver[route])
  expect([page.isVerified, page.step.ShowOTPConfirm]).toEqual([false, false])
})

test.each([
  ['a wrong one', 401, { code: c.ECODE_OTP_VALIDATION_CHECK, message: 'Incorrect OTP.' }, 'Incorrect OTP.'],
  ['an old one', 401, { message: 'The entered OTP is expired.' }, expect.stringContaining('Resend New OTP')],
  ['an unexplained refusal', 400, {}, 'Incorrect OTP. Please try again.'],
  ['a lost line', 0, null, 'Oops something went wrong. Please try again.'],
  ['an unknown answer', 200, { status: 'success' }, 'Oops something went wrong. Please try again.'],
])('after %s the client may try again and knows why', async (_, status, body, text) => {
  const page = await signIn()
  replyWith(status, body)
  page.step.otp = '654321'
  await page.verifyOTP()
  expect(showWithButton).toHaveBeenCalledExactlyOnceWith(text)
  expect([page.isVerified, page.step.ShowOTPConfirm]).toEqual([false, true])
  page.step.close()
})

test('an account that was locked says so, and the password is gone', async () => {
  login.mockRejectedValue({ errorCode: ` ${c.ECODE_ACC_LOCKED} `, message: 'Locked.' })
  const page = await signIn()
  expect(page.form.passErr).toContain('Your account has been locked')
  expect(page.form.password).toBe('')
})

test('in single sign-on the one-time password logs in by itself, whatever its length', async () => {
  g.dConfigMaster.Add('APP_SSO_MODE', JSON.stringify({ mode: 1, ignorevalidations: 1 }))
  const sso_response = { TradingClientID: 'T9', UserID: 'ZOLT_2' }
  login.mockImplementation(registers({ user_id: 'T9', alias_id: 'ZOLT_2', sso_response }))
  const page = await signIn('ZOLT_2')
  page.step.checkOTPEnter('1234')
  expect(page.step.enableVerifyOtp).toBe(true)
  login.mockRejectedValue({ message: 'No.' })
  await page.verifyOTP()
  expect(login.mock.lastCall?.[0]).toMatchObject({
    user_id: 'T9',
    login_type: 'TOKEN',
    password: 'R',
    second_auth: '1234',
    second_auth_type: 'TP_OTP',
    sso_response,
  })
  expect(showWithButton).toHaveBeenLastCalledWith('Incorrect OTP. Please try again.')
  expect(page.isVerified).toBe(false)
  page.step.close()
})

test.each([
  ['an alias', { userId: 'A1', aliasID: 'ANNA' }, '', 'ANNA'],
  ['an id that has just been found', { userId: 'B2', aliasID: 'ANNA' }, 'forgotUserID', 'B2'],
  ['the name for free prices', { userId: g.FreeStreamWFHId }, '', ''],
] as const)('of %s in the session the form takes over what names the client', async (_, ids, from, shown) => {
  Object.assign(g.User, ids)
  ParamService.page = from
  const page = make(SigninPage)
  await page.onWillEnter()
  expect([page.userId, ParamService.page]).toEqual([shown, ''])
})
