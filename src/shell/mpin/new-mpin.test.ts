// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { d, g } from '@/core/state'
import { totpScreen } from '@/credentials/credentials.routes'
import { phone } from '@/platform/simulated/simulated-device'
import { Unanswered } from '@/services/authentication/refusal'
import { registered } from '../testing/fake-login'
import { ChangempinPage } from './changempin.page'
import { setMpinScreen } from './mpin.routes'
import { SetmpinPage } from './setmpin.page'

const { postJson, moved, changeMPIN } = vi.hoisted(() => ({
  postJson: vi.fn(),
  moved: vi.fn(),
  changeMPIN: vi.fn(),
}))
vi.mock('@/core/http', async (load) => ({
  ...(await load<object>()),
  HttpService: { postJson, getStaticFile: async () => '' },
}))
vi.mock('@/core/log', async (load) => ({ ...(await load<object>()), logError: vi.fn() }))
vi.mock('../session', () => ({ AuthenticationService: { changeMPIN } }))
vi.mock('@/ui/stack', async (load) => ({
  ...(await load<object>()),
  go: moved,
  root: moved,
  back: () => moved('back'),
}))
vi.mock('@/core/dialogs', () => ({ toastservice: { showAtBottom: vi.fn(), showWithButton: vi.fn() } }))

beforeEach(() => {
  vi.useFakeTimers()
  g.User = Object.assign(new clsUser(), { userId: 'A1' })
  d.NetWorkConnected = true
  moved.mockClear()
  changeMPIN.mockReset().mockResolvedValue({ status: 'success' })
  postJson.mockReset().mockResolvedValue({ status: 'success', code: 's-101' })
})
afterEach(() => vi.useRealTimers())

async function choose(mpin: string, again = mpin) {
  setMpinScreen.put({ status: 'success', data: 'proof' })
  const page = make(SetmpinPage)
  await page.onWillEnter()
  page.onNewPinCodeComplete(mpin)
  page.onConfirmPinCodeComplete(again)
  return page
}

test('a first M-PIN goes out only when it was typed twice alike, and enrols no finger that was refused', async () => {
  const page = await choose('2468', '2469')
  phone.finger('refuse')
  await page.checkFingerprint(true)
  await page.setMPIN()
  expect(page.confirmMpinErr).toBe('Confirm MPIN should be same as New MPIN.')
  page.onConfirmPinCodeComplete('2468')
  await page.setMPIN()
  expect(postJson.mock.calls).toMatchObject([
    [expect.anything(), expect.anything(), { user_id: 'A1', mpin: '2468', otp: 'proof', mobile_udid: null }],
  ])
})

test('a refusal with status 200 is shown, and the M-PIN is not taken as set', async () => {
  postJson.mockResolvedValue({ status: 'error', code: 'e-1', message: 'Choose another M-PIN.' })
  const page = await choose('2468')
  await page.setMPIN()
  expect([page.isVerified, page.isSending]).toEqual([false, false])
  expect(toastservice.showAtBottom).toHaveBeenLastCalledWith('Choose another M-PIN.')
})

test('the OTP token goes on to the authenticator set-up that follows a first M-PIN', async () => {
  registered({ ptnType: 'TOTP', totp_enabled: false })
  const openTotp = vi.spyOn(totpScreen, 'root')
  await (await choose('2468')).setMPIN()
  vi.advanceTimersByTime(2000)
  expect(moved.mock.calls).toEqual([[c.C_S_PAGE_ROUTE_TOTP]])
  expect(openTotp.mock.lastCall?.[0]).toMatchObject({ page: 'FIRSTTIME', reply: { data: 'proof' } })
})

test.each([
  [400, 'Too simple.', []],
  [401, 'INCORRECT OTP TOKEN.', [[c.C_S_PAGE_ROUTE_SIGNIN]]],
])('a first M-PIN refused with %i "%s" leads to %j', async (status, message, moves) => {
  postJson.mockRejectedValue({ status, msg: '', error: { message } })
  const page = await choose('1111')
  await page.setMPIN()
  expect(toastservice.showAtBottom).toHaveBeenLastCalledWith(message)
  expect([page.isVerified, page.isSending, moved.mock.calls]).toEqual([false, false, moves])
})

test('a first M-PIN that may have been set leads back to the login', async () => {
  postJson.mockRejectedValue({ status: 504, msg: '' })
  await (await choose('2468')).setMPIN()
  expect(toastservice.showWithButton).toHaveBeenCalledWith(expect.stringContaining('may have been changed'))
  expect(moved.mock.calls).toEqual([[c.C_S_PAGE_ROUTE_SIGNIN]])
})

test.each([
  ['token', 'back'],
  ['', c.C_S_PAGE_ROUTE_MPIN],
])('with the session "%s" a changed M-PIN leads to: %s', async (sessionId, next) => {
  g.User.sessionId = sessionId
  await make(ChangempinPage).changeSetMPIN()
  vi.advanceTimersByTime(2000)
  expect(moved.mock.calls).toEqual([[next]])
})

test('after a change without an answer the old M-PIN is not sent again by one more tap', async () => {
  changeMPIN.mockRejectedValue(new Unanswered('M-PIN'))
  const page = make(ChangempinPage)
  page.onOldPinCodeComplete('1357')
  page.onNewPinCodeComplete('2468')
  page.onConfirmPinCodeComplete('2468')
  expect(page.loginClicked).toBe(true)
  await page.changeSetMPIN()
  expect([page.loginClicked, page.isSending, page.isChanged]).toEqual([false, false, false])
  expect(toastservice.showWithButton).toHaveBeenCalledWith(expect.stringContaining('may have been changed'))
})
