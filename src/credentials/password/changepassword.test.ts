// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ParamService } from '@/core/browser'
import { toastservice } from '@/core/dialogs'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { Unanswered } from '@/services/authentication/refusal'
import { changePasswordScreen, type PasswordChange } from '../credentials.routes'
import { ChangepasswordPage } from './changepassword.page'

const { change, reset, logout, moved } = vi.hoisted(() => ({
  change: vi.fn(),
  reset: vi.fn(),
  logout: vi.fn(async () => {}),
  moved: vi.fn(),
}))
vi.mock('@/services/authentication', () => ({ RestApiService: { getChangePasswordResponse: change } }))
vi.mock('@/services/authentication/recovery', () => ({ resetPassword: reset }))
vi.mock('@/shell/public/login/login', async (load) => ({
  ...(await load<object>()),
  readyToLogIn: async () => {},
  returnToLogin: moved,
  logout,
}))
vi.mock('@/ui/stack', async (load) => ({ ...(await load<object>()), backTo: moved }))
vi.mock('@/core/dialogs', () => ({ toastservice: { showAtBottom: vi.fn(), showWithButton: vi.fn() } }))

const accepted = { status: 'success', code: 's-101' }
const forgotten = { pageSource: 'forgotPass', userId: 'ASHA', mobile: '9820012310', otp: 'token' } as const

async function submit(pageSource: PasswordChange, meanwhile = (_page: ChangepasswordPage) => {}) {
  changePasswordScreen.put(pageSource)
  const page = make(ChangepasswordPage)
  page.form.onKeyUp('Practice@1')
  page.form.verifyNewPasswordKeyUp('Practice@2')
  page.form.onKeyUpConfirmPass('Practice@2')
  const sending = page.changePassword()
  meanwhile(page)
  await sending
  return page
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  g.User = Object.assign(new clsUser(), { userId: 'A1' })
})
afterEach(() => vi.useRealTimers())

test('a change in a session also ends the session at the gateway', async () => {
  change.mockResolvedValue(accepted)
  g.User.sessionId = 'token'
  const page = await submit({ pageSource: 'settingChangePass' })
  expect([page.changeMpinLoader, page.onBack(), logout.mock.calls.length]).toEqual([true, true, 1])
  await vi.advanceTimersByTimeAsync(3000)
  expect(moved).toHaveBeenCalledExactlyOnceWith('A1')
})

test('a change that succeeds under another screen leads from there to the login', async () => {
  change.mockResolvedValue(accepted)
  g.User.sessionId = 'token'
  await submit({ pageSource: 'settingChangePass' }, (page) => {
    expect(page.onBack()).toBe(true)
    page.lifespan.leave()
  })
  expect([logout.mock.calls.length, moved.mock.calls]).toEqual([1, [['A1']]])
  expect(toastservice.showAtBottom).toHaveBeenCalledExactlyOnceWith('Password updated successfully!')
})

test.each(['', 'token'])(
  'without a record the password has expired, unless there is a session ("%s")',
  (id) => {
    g.User.sessionId = id
    expect(make(ChangepasswordPage).isExpired).toBe(!id)
  },
)

test('a reset carries the token, and a refused one starts again with a new OTP', async () => {
  reset.mockRejectedValue({ message: '1|Password already used' })
  const page = await submit(forgotten)
  expect(reset.mock.lastCall).toEqual([
    { user_id: 'ASHA', new_password: 'Practice@2', otp: 'token', mobileNo: '9820012310' },
  ])
  expect(page.form.confirmPassError).toBe('Password reset failed. Password already used')
  await vi.advanceTimersByTimeAsync(2000)
  expect([moved.mock.calls, ParamService.page]).toEqual([[['forgotpassword']], 'forgotPass'])
})

test.each([
  [{ pageSource: 'Signin' } as const, change],
  [forgotten, reset],
])('a change without an answer is not told as a refusal (%o)', async (source, request) => {
  request.mockRejectedValue(new Unanswered('password'))
  const { form } = await submit(source)
  expect(toastservice.showWithButton).toHaveBeenCalledExactlyOnceWith(
    'Your password may have been changed. Try to log in with the new one.',
  )
  expect([form.confirmPassError, form.newPassword]).toEqual(['', ''])
})

test.each([
  ['Oops something went wrong. Unable to proceed.', 'Practice@1', 'Practice@2'],
  [{ message: 'Incorrect Old/Previous password' }, '', 'Practice@2'],
  [{ message: '1|Password already used' }, 'Practice@1', ''],
])('after the refusal %j the fields hold "%s" and "%s"', async (reason, oldPassword, newPassword) => {
  change.mockRejectedValue(reason)
  const { form, changeMpinLoader } = await submit({ pageSource: 'Signin' })
  expect([changeMpinLoader, form.oldPassword, form.newPassword]).toEqual([false, oldPassword, newPassword])
  expect(form.confirmPassError).not.toBe('')
})
