// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { SdkCommunicationService as host } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import { HttpService } from '@/core/http'
import { d, g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { http, type HttpReply, type HttpRequest } from '@/platform/http'
import { granted } from '../testing/fake-login'
import { registration, validateOTP, VerifyOTP } from './guest-registration'
import { sdkLoginProcess } from './sdk-login'

const { root, choose, toast, showAlert } = vi.hoisted(() => ({
  root: vi.fn(),
  choose: vi.fn(),
  toast: vi.fn(),
  showAlert: vi.fn(),
}))
vi.mock('@/ui/stack', async (load) => ({ ...(await load<object>()), root }))
vi.mock('@/ui/overlays', async (load) => ({ ...(await load<object>()), choose }))
vi.mock('@/core/dialogs', () => ({
  AlertService: { showAlert },
  toastservice: { showAtBottom: toast, showWithButtonDismissOnPageChange: toast },
}))
vi.mock('@/feed', () => ({
  clsCommunicatorProvider: { loadCommunicator() {}, disConnectBroadcast() {} },
  SocketIoServiceService: {
    initSocket() {},
    getAlerts: () => ({ subscribe: () => () => {} }),
    getOrders: () => ({ subscribe: () => () => {} }),
  },
}))

let login: unknown
const loginResult = vi.spyOn(host, 'loginResult')

beforeEach(async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  for (const mock of [root, toast, loginResult]) mock.mockClear()
  await LocalStorageService.clearStorage()
  g.ClearGlobalObjects()
  Object.assign(host, { persistentData: {}, userConfig: {}, isSDKLogin: false })
  d.NetWorkConnected = true
  vi.spyOn(http, 'request')
    .mockClear()
    .mockImplementation(async ({ url }: HttpRequest) => {
      const isLogin = /user\/session$|applogin$|doSSOGuestLogin$/.test(url)
      const reply = { url, status: 200, ok: true, statusText: '', headers: {} }
      return { ...reply, body: isLogin ? login : { status: 'success' } } as HttpReply<never>
    })
})

const handOver = (more: object) =>
  Object.assign(host.userConfig, { encrypted_auth_data: { token: 'T', user_id: 'ZOLT01', ...more } })

test('the token of the host app opens a session, and the host learns of it', async () => {
  const reply = granted('ZOLT01')
  login = { ...reply, data: { ...reply.data, mpin_enabled: 1, user_name: null } }
  handOver({})
  await sdkLoginProcess()
  expect([g.User.sessionId, host.isSDKLogin]).toEqual(['A.ZOLT01', true])
  expect(loginResult).toHaveBeenCalledExactlyOnceWith('success', expect.anything())
  expect(loginResult.mock.calls[0]![1]).toMatchObject({
    token: 'T',
    guestUser: false,
  })
  // Host apps read the gateway's own reply.
  expect(loginResult.mock.calls[0]![1]).toHaveProperty('sessionResponce', login)
  expect(root.mock.calls).toEqual([[c.C_S_PAGE_ROUTE_WATCHLIST]])
})

test('a login by force repeats the request with the token of the host app', async () => {
  g.dConfigMaster.Add('APP_MAVO_API_KEY', 'K1')
  login = { status: 'success', data: { logonstatus: 1, messageCode: 'FORCELOGIN' } }
  choose.mockImplementation(async () => {
    login = granted('ZOLT01')
    return true
  })
  handOver({})
  await sdkLoginProcess()
  const bodies = vi
    .mocked(http.request)
    .mock.calls.flatMap(([{ url, body }]) => (/user\/session$|applogin$/.test(url) ? [body] : []))
  const request = { user_id: 'ZOLT01', login_type: 'TP_TOKEN', password: 'T', api_key: 'K1', source: 'ZOLT' }
  expect(bodies).toEqual([request, { ...request, forceLogin: true }])
  expect(g.User.sessionId).toBe('A.ZOLT01')
})

test('a login that the host has kept needs no other', async () => {
  host.persistentData = { sessionResponce: granted('ZOLT01'), token: 'T' }
  await sdkLoginProcess()
  expect(vi.mocked(http.request).mock.calls.some(([{ url }]) => url.endsWith('/user/session'))).toBe(false)
  expect([g.User.userId, root.mock.calls]).toEqual(['ZOLT01', [[c.C_S_PAGE_ROUTE_WATCHLIST]]])
})

test('a guest of the host app reaches the watchlists', async () => {
  const data = { user_id: ' 9000000000 ', access_token: 'G', isFreshGuestUser: true }
  login = { status: 'success', message: 'Welcome', data }
  handOver({ guest_user: true })
  await sdkLoginProcess()
  expect(g.User).toMatchObject({ userId: '9000000000', isGuestUser: true, sessionId: 'G' })
  expect(root.mock.calls).toEqual([[c.C_S_PAGE_ROUTE_CREATE_WATCHLIST_EXISTING]])
})

test.each([
  ['a refusal', { status: 'error', errorString: 'No.' }, {}],
  ['a refused guest', { status: 'error' }, { guest_user: true }],
  ['a guest without a token', { status: 'success', data: { user_id: '9' } }, { guest_user: true }],
])('%s is told to the host, and nothing opens', async (_, reply, more) => {
  login = reply
  handOver(more)
  await sdkLoginProcess()
  expect(loginResult.mock.calls.map(([status]) => status)).toEqual(['fail'])
  expect([root.mock.calls, g.User.sessionId, host.isSDKLogin]).toEqual([[], '', false])
})

test('a kept guest does not take the place of somebody who has an account', async () => {
  await LocalStorageService.setObject(c.LOCAL_STORAGE_USER_DETAILS, { userId: 'ZOLT01' })
  const data = { user_id: '9000000000', access_token: 'G' }
  host.persistentData = { guestUser: true, sessionResponce: { status: 'success', data } }
  await sdkLoginProcess()
  expect(loginResult).toHaveBeenCalledWith('fail', expect.objectContaining({ errorCode: 'e-406' }))
  expect(g.User.sessionId).toBe('')
})

test('a guest whose one-time password comes with the reply is let in without typing', async () => {
  registration.guestTelNo = '9000000000'
  const postJson = vi.spyOn(HttpService, 'postJson').mockImplementation(async (_, path) => {
    if (path.endsWith('setGuestRegDetail')) return { status: 'success', data: { otp: '654321' } }
    return { status: 'success', code: 's-101', data: { access_token: 'G' } }
  })
  await VerifyOTP()
  expect(postJson.mock.calls.find(([, path]) => path.endsWith('validateGuestOTP'))?.[2]).toMatchObject({
    OTP: '654321',
    reqType: 3,
    mobile: '+919000000000',
  })
  expect(g.User).toMatchObject({ userId: '9000000000', isGuestUser: true, sessionId: 'G' })
  await vi.waitFor(() => expect(root).toHaveBeenCalled(), { timeout: 20_000 })
  expect(root.mock.calls).toEqual([[c.C_S_PAGE_ROUTE_CREATE_WATCHLIST_EXISTING, { showBackButton: false }]])

  toast.mockClear()
  postJson.mockRejectedValue({ status: 400, msg: '400', error: { status: 'error' } })
  for (let wrong = 0; wrong < 4; wrong++) await validateOTP()
  expect([toast.mock.calls.length, showAlert.mock.calls.length, registration.invalidOTPCnt]).toEqual([
    3, 1, 0,
  ])
  postJson.mockRestore()
})
