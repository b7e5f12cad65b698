// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { d, g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { phone } from '@/platform/simulated/simulated-device'
import { saveUser, type LoginRecord } from '../session'
import { registered } from '../testing/fake-login'
import { Verify2FAPage } from './verify2fa.page'

const { login, OtpGenerate, root, showWithButton } = vi.hoisted(() => ({
  login: vi.fn<(record: LoginRecord) => Promise<unknown>>(),
  OtpGenerate: vi.fn(async () => ({ status: 'success' })),
  root: vi.fn(),
  showWithButton: vi.fn(),
}))
vi.mock('../session', async (load) => ({
  ...(await load<object>()),
  AuthenticationService: { login, OtpGenerate },
}))
vi.mock('@/ui/stack', async (load) => ({ ...(await load<object>()), root, settled: async () => {} }))
vi.mock('@/core/dialogs', () => ({
  AlertService: { showAlertWithCallback: vi.fn() },
  toastservice: { showAtBottom: vi.fn(), showWithButton },
}))

async function open(loginType: string, data: object) {
  g.loginType = loginType
  registered(data)
  const page = make(Verify2FAPage)
  await page.onWillEnter()
  return page
}

afterEach(() => vi.useRealTimers())
beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2024-03-07T12:00:00') })
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await LocalStorageService.clearStorage()
  g.User = Object.assign(new clsUser(), { userId: 'A1', aliasID: 'ANNA' })
  g.dConfigMaster.Clear()
  d.DeviceUDID = 'phone'
  phone.finger('refuse')
  for (const mock of [login, root, showWithButton, OtpGenerate]) mock.mockClear()
  login.mockResolvedValue({ status: 'success' })
})

const finger = { fingerprint_enabled: 1 }
const authenticator = { ptnType: 'TOTP', totp_enabled: true }

test.each([
  ['PASSWORD', finger, 1, 'OTP'],
  ['PASSWORD', { ...finger, ...authenticator }, 0, 'TOTP'],
  ['MPIN', finger, 0, 'Biometric or OTP'],
  ['MPIN', authenticator, 0, 'TOTP'],
  ['FINGERPRINT', { ...finger, ...authenticator }, 0, 'MPIN or TOTP'],
])('after %s with %o: %i password sent at once, offered %s', async (type, data, sent, factors) => {
  const page = await open(type, data)
  expect(OtpGenerate).toHaveBeenCalledTimes(sent)
  expect(page.factors).toBe(factors)
  expect(login).not.toHaveBeenCalled()
  page.step.close()
})

test('each factor goes out with the registration of the first one', async () => {
  const wanted = { user_id: 'ANNA', login_type: 'TOKEN', password: 'R', UDID: 'phone' }
  const page = await open('FINGERPRINT', { ptnType: 'OTP' })
  await page.onPinCodeComplete('1234')
  expect(login).toHaveBeenLastCalledWith({ ...wanted, second_auth: '1234', second_auth_type: 'MPIN' })
  page.step.otp = '123456'
  await page.verifyOTP()
  expect(login).toHaveBeenLastCalledWith({ ...wanted, second_auth: '123456', second_auth_type: 'OTP' })
  phone.finger('accept')
  await page.showFingerAunthenticate()
  expect(login).toHaveBeenLastCalledWith({ ...wanted, second_auth: 'phone', second_auth_type: 'FINGERPRINT' })
})

test.each([
  ['The entered OTP is expired.', 'today', undefined],
  ['OTP VERIFY TIME ELAPSED.', 'today', c.C_S_PAGE_ROUTE_MPIN],
  ['Login unsuccessful.', 'yesterday', c.C_S_PAGE_ROUTE_LOGIN],
])('a password refused with "%s", the last login %s: the way leads to %s', async (message, day, route) => {
  const when = new Date(Date.now() - (day === 'today' ? 0 : 86_400_000))
  const LastLoginTime = g.dateFormatter.format(when, 'yyyy-MMM-dd HH:mm:ss')
  await saveUser({
    userId: 'A1',
    aliasID: '',
    groupId: '',
    userName: 'Anna',
    mpinInvalidAttempt: 0,
    MPINEnable: 'Y',
    Fingerprint: 'N',
    TOTPEnable: 'N',
    LastLoginTime,
  })
  const page = await open('PASSWORD', { ptnType: 'OTP' })
  login.mockRejectedValue({ message })
  await page.verifyOTP()
  expect(root.mock.lastCall?.[0]).toBe(route)
  expect(showWithButton.mock.lastCall?.[0]).toContain(message)
  expect([page.isVerified, page.step.ShowOTPConfirm]).toEqual([false, true])
  page.step.close()
})

test('while a factor is under way neither a second one nor the back key gets past it', async () => {
  login.mockReturnValue(new Promise(() => {}))
  const page = await open('FINGERPRINT', { ptnType: 'OTP' })
  void page.onPinCodeComplete('1234')
  await page.verifyOTP()
  expect(login).toHaveBeenCalledTimes(1)
  expect(page.onBack()).toBe(true)
})
