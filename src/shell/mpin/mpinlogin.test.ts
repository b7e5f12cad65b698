// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { phone } from '@/platform/simulated/simulated-device'
import { savedUsers, saveUser, type LoginRecord, type SavedUserRecord } from '../session'
import { registered } from '../testing/fake-login'
import { MpinloginPage } from './mpinlogin.page'

const { login, getUserInfo, OtpGenerate, go, root } = vi.hoisted(() => ({
  login: vi.fn<(record: LoginRecord) => Promise<unknown>>(),
  getUserInfo: vi.fn<(id: string) => Promise<unknown>>(),
  OtpGenerate: vi.fn(async () => ({ status: 'success' })),
  go: vi.fn(),
  root: vi.fn(),
}))
vi.mock('../session', async (load) => ({
  ...(await load<object>()),
  AuthenticationService: { login, getUserInfo, OtpGenerate },
}))
vi.mock('@/ui/stack', async (load) => ({ ...(await load<object>()), go, root, settled: async () => {} }))
vi.mock('@/core/dialogs', () => ({
  AlertService: { showAlert: vi.fn() },
  toastservice: { showAtBottom: vi.fn(), showWithButton: vi.fn() },
}))

const user = (userId: string, fields: Partial<SavedUserRecord> = {}): SavedUserRecord => ({
  userId,
  aliasID: '',
  groupId: '',
  userName: userId,
  mpinInvalidAttempt: 0,
  MPINEnable: 'Y',
  Fingerprint: 'N',
  TOTPEnable: 'N',
  LastLoginTime: '2024-Mar-04 09:00:00',
  ...fields,
})
/** A token in the form that `generatetoken` stores when it has no key. */
const token = (text: string) => ({ session_token: JSON.stringify(text) })

/** Mocks a login whose reply requires a second factor. */
const registers = (data: object) => async () => registered(data)

async function open(...users: SavedUserRecord[]) {
  await Promise.all(users.map(saveUser))
  const page = make(MpinloginPage)
  await page.onCreate()
  return page
}
const sent = () => login.mock.lastCall?.[0]

beforeEach(async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await LocalStorageService.clearStorage()
  g.User = new clsUser()
  g.dConfigMaster.Clear()
  phone.finger('missing')
  for (const mock of [login, getUserInfo, go, root]) mock.mockReset()
  OtpGenerate.mockClear()
  login.mockResolvedValue({ status: 'success', data: {} })
  getUserInfo.mockResolvedValue({ status: 1, result: {} })
})

test.each([
  ['', 'S1', { second_auth: 'S1', second_auth_type: 'SESSION_TOKEN' }],
  ['OFF', undefined, { second_auth: '', second_auth_type: undefined }],
  [' on ', 'S1', { second_auth: '', second_auth_type: 'REGISTER' }],
  ['YES', 'S1', { second_auth: '', second_auth_type: undefined }],
])(
  'with the session token mode "%s" and the token %s an M-PIN goes out with %o',
  async (mode, kept, wanted) => {
    g.dConfigMaster.Add('APP_SESSION_TOKEN', mode)
    const page = await open(user('A1', { aliasID: 'ANNA', ...(kept && token(kept)) }))
    await page.onPinCodeComplete('0123')
    expect(sent()).toMatchObject({ user_id: 'ANNA', login_type: 'MPIN', password: '0123', ...wanted })
    expect(g.User).toMatchObject({ userId: 'A1', aliasID: 'ANNA' })
  },
)

test('after a change of client nothing of the former one goes out with the next login', async () => {
  const [anna, ben] = [user('A1', { aliasID: 'ANNA', ...token('S1') }), user('B2')]
  const page = await open(anna, ben)
  await page.selectNewUser(anna)
  page.mpinValue = '12'
  page.form.password = 'Secret@1'
  await page.selectNewUser(ben)
  expect([page.mpinValue, page.form.password]).toEqual(['', ''])
  await page.onPinCodeComplete('4321')
  expect(sent()).toMatchObject({ user_id: 'B2', second_auth: '', second_auth_type: undefined })
  expect(g.User).toMatchObject({ userId: 'B2', aliasID: '' })
})

test('after a new M-PIN the screen shows the account that it was set for', async () => {
  const page = await open(user('A1'), user('B2', { aliasID: 'Ben' }))
  await page.selectNewUser(user('A1'))
  Object.assign(g.User, { userId: 'BEN', aliasID: '' })
  await page.onWillEnter()
  expect([page.who.userId, g.User.userId]).toEqual(['B2', 'B2'])
  g.User.userId = ''
  await page.onWillEnter()
  expect([page.who.userId, g.User.userId]).toEqual(['B2', 'B2'])
})

test('a late reply about one account is not applied to another', async () => {
  const replies = new Map<string, (reply: unknown) => void>()
  getUserInfo.mockImplementation((id) => new Promise((resolve) => replies.set(id, resolve)))
  const page = await open(user('A1'), user('B2'), user('C3'))
  await page.selectNewUser(user('A1'))
  const toB = page.selectNewUser(user('B2'))
  const toC = page.selectNewUser(user('C3'))
  await vi.waitFor(() => expect(replies.size).toBeGreaterThan(1))
  for (const id of ['C3', 'B2']) replies.get(id)!({ status: 1, result: { user_id: id, alias_id: `${id}-X` } })
  await Promise.all([toB, toC])
  expect(g.User).toMatchObject({ userId: 'C3', aliasID: 'C3-X' })
})

test('a finger opens only the account for which it was asked', async () => {
  const [anna, ben] = [user('A1', { Fingerprint: 'Y' }), user('B2')]
  const page = await open(ben, anna)
  await page.selectNewUser(ben)
  phone.finger('accept')
  const toAnna = page.selectNewUser(anna)
  const toBen = page.selectNewUser(ben)
  await Promise.all([toAnna, toBen])
  expect(login).not.toHaveBeenCalled()

  await page.selectNewUser(anna)
  expect(sent()).toMatchObject({ user_id: 'A1', login_type: 'FINGERPRINT' })

  // Ben is chosen while the phone still asks for Anna's finger.
  await Promise.all([page.enterFingerPrint(), page.selectNewUser(ben)])
  expect(login).toHaveBeenCalledOnce()
})

test.each([
  ['behind the list of accounts', 'switchUser'],
  ['while the sign-in is opening for another account', 'anotherAcc'],
] as const)('a face that is recognised %s opens none', async (_, leave) => {
  const page = await open(user('A1', { Fingerprint: 'Y' }), user('B2'))
  phone.finger('accept')
  const asked = page.enterFingerPrint()
  page[leave]()
  await asked
  expect(login).not.toHaveBeenCalled()
})

test.each([
  ['nothing but a one-time password', { ptnType: 'OTP' }, undefined],
  ['a fingerprint', { fingerprint_enabled: 1 }, c.C_S_PAGE_VERIFY_2FA],
  ['an authenticator', { ptnType: 'TOTP', totp_enabled: true }, c.C_S_PAGE_ROUTE_TOTP],
])('for a client with %s the login goes on there', async (_, data, next) => {
  login.mockImplementation(registers(data))
  const page = await open(user('A1'))
  await page.onPinCodeComplete('1234')
  expect(go.mock.lastCall?.[0]).toBe(next)
  expect(page.step.ShowOTPConfirm).toBe(next === undefined)
  expect(OtpGenerate).toHaveBeenCalledTimes(next ? 0 : 1)
  page.step.close()
})

test.each([
  ['is refused', { status: 'error', errorString: 'Closed.' }],
  ['waits for a session elsewhere to end', { status: 'success', data: { logonstatus: 1 } }],
])('a login that %s asks for no second factor and gives the form back', async (_, reply) => {
  login.mockResolvedValue(reply)
  const page = await open(user('A1'))
  await page.onPinCodeComplete('1234')
  page.form.password = 'Secret@1'
  await page.login()
  expect([page.isVerified, page.step.ShowOTPConfirm, go.mock.calls]).toEqual([false, false, []])
})

test.each([
  ['a wrong M-PIN', { errorCode: c.ECODE_INVALID_MPIN, message: '2 left.' }, '2 left.'],
  ['no answer', 'Oops.', 'Oops something went wrong, Kindly contact administrator.'],
  [
    'a missing key',
    { message: ' api key must be provided. ' },
    'Could not fetch app details. Please restart application.',
  ],
  ['a suspension without a way back', { errorCode: c.ECODE_USER_SUSPENDED, message: 'Gone.' }, 'Gone.'],
])('after %s the boxes are empty and say why', async (_, refusal, text) => {
  login.mockRejectedValue(refusal)
  const page = await open(user('A1'))
  await page.onPinCodeComplete('1111')
  expect([page.isVerified, page.mpinValue, page.mpinError]).toEqual([false, '', text])
})

test('a locked M-PIN is sent no more, but that of another client is', async () => {
  login.mockRejectedValue({ errorCode: c.ECODE_MPIN_LOCKED_RESET_MPIN, message: 'Locked.' })
  const page = await open(user('A1'), user('B2'))
  await page.selectNewUser(user('A1'))
  await page.onPinCodeComplete('1111')
  await page.onPinCodeComplete('1234')
  expect(login).toHaveBeenCalledTimes(1)
  expect(go).toHaveBeenCalledWith('forgotmpin')
  await page.selectNewUser(user('B2'))
  await page.onPinCodeComplete('1234')
  expect(login).toHaveBeenCalledTimes(2)
})

test('a user who loses the quick login is the only one forgotten, and is sent to the sign-in', async () => {
  vi.useFakeTimers()
  login.mockRejectedValue({ errorCode: c.ECODE_UNSUCESSFUL_MPIN_FINGERPRINT_LOGIN, message: 'No.' })
  const page = await open(user('A1'), user('B2'))
  await page.selectNewUser(user('A1'))
  await page.onPinCodeComplete('1234')
  expect((await savedUsers()).map(({ userId }) => userId)).toEqual(['B2'])
  vi.advanceTimersByTime(1500)
  expect(root).toHaveBeenCalledWith(c.C_S_PAGE_ROUTE_SIGNIN)
  vi.useRealTimers()
})
