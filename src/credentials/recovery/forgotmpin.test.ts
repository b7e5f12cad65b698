// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { d, g } from '@/core/state'
import { saveUser, type SavedUserRecord } from '@/shell/public/login/saved-user'
import { ForgetMpinPage } from './forgotmpin.page'

const { api, opened } = vi.hoisted(() => ({
  api: {
    verifyDetailsforOTPResponse: vi.fn(async () => ({ status: 'success', data: { request_id: 'r' } })),
    getForgotMpinOtpResponse: vi.fn(async () => ({ status: 'success' })),
    getForgotMpinResponse: vi.fn(),
  },
  opened: { tap: (_: boolean | undefined) => {} },
}))
vi.mock('@/services/authentication', () => ({ RestApiService: api }))
vi.mock('@/services/authentication/recovery', () => ({
  verifyRecoveryOtp: async () => ({ status: 'success', code: 's-101', data: 'token' }),
}))
vi.mock('@/shell/public/login/login', async (load) => ({
  ...(await load<object>()),
  readyToLogIn: async () => {},
  showError: () => ({ result: new Promise((resolve) => (opened.tap = resolve)) }),
  dismissError: () => opened.tap(undefined),
}))

beforeEach(async () => {
  vi.clearAllMocks()
  g.User = Object.assign(new clsUser(), { userId: 'A1' })
  d.DeviceUDID = 'phone'
  await saveUser({ userId: 'A1', aliasID: 'ASHA', Fingerprint: 'Y' } as SavedUserRecord)
})
afterEach(() => vi.useRealTimers())

async function setMpin(userID?: string) {
  const page = make(ForgetMpinPage)
  await page.onCreate()
  if (userID) page.details.userID = userID
  page.details.mobile = '9820012310'
  await page.verifyDetails()
  page.step.checkOTPEnter('123456')
  await page.verifyOTPRestAPI()
  page.onNewPinCodeComplete('2468')
  page.onConfirmPinCodeComplete('2468')
  await page.changeSetMPIN()
  return page
}

test.each([
  [undefined, 'ASHA', 'phone'],
  ['a1', 'A1', 'phone'],
  ['B2', 'B2', null],
])(
  'a reset for "%s" is sent for %s and keeps the fingerprint login of %s',
  async (typed, user_id, mobile_udid) => {
    api.getForgotMpinResponse.mockResolvedValue({ status: 'success', code: 's-101' })
    const page = await setMpin(typed)
    expect(api.getForgotMpinResponse.mock.lastCall).toEqual([
      { user_id, otp: 'token', mpin: '2468', mobile_udid },
    ])
    expect(page.view).toBe('done')
  },
)

test('details that were changed while they were checked need a check of their own', async () => {
  const { details } = make(ForgetMpinPage)
  Object.assign(details, { userID: 'A1', mobile: '9820012310' })
  const checked = details.verifyDetails()
  details.enterUser('B2')
  expect([await checked, g.User.userId, details.loadData]).toEqual([false, 'A1', false])
})

test.each([
  ['tapped', true, 1],
  ['closed with its screen', undefined, 0],
])('when the message of a refused M-PIN is %s, %j, %i OTPs are sent', async (_, isTapped, sent) => {
  api.getForgotMpinResponse.mockRejectedValue({ message: 'MPIN cannot be same as last 5 mpin' })
  const page = await setMpin()
  expect([page.view, page.newMPIN]).toEqual(['mpin', ''])
  opened.tap(isTapped)
  await Promise.resolve()
  await Promise.resolve()
  expect(api.getForgotMpinOtpResponse).toHaveBeenCalledTimes(sent)
})

test('a refused M-PIN is no longer reported once the next one is accepted', async () => {
  api.getForgotMpinResponse
    .mockRejectedValueOnce({ message: 'MPIN cannot be same as last 5 mpin' })
    .mockResolvedValue({ status: 'success', code: 's-101' })
  const page = await setMpin()
  page.onNewPinCodeComplete('1357')
  page.onConfirmPinCodeComplete('1357')
  await page.changeSetMPIN()
  opened.tap(true)
  await Promise.resolve()
  await Promise.resolve()
  expect([page.view, api.getForgotMpinOtpResponse.mock.calls.length]).toEqual(['done', 0])
})
