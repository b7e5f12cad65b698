// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { clsConstants as c } from '@/core/constants'
import { d, g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { http, type HttpReply, type HttpRequest } from '@/platform/http'
import { nonTransactionService } from '@/services/reference-data'
import { AuthenticationService, savedUser, savedUsers, saveUser, type LoginRecord } from '.'
import { listenToSessionExpiry } from '../events/session-expiry'
import { granted } from '../testing/fake-login'

const { go, root, choose, toast } = vi.hoisted(() => ({
  go: vi.fn(),
  root: vi.fn(),
  choose: vi.fn(),
  toast: vi.fn(),
}))
vi.mock('@/ui/stack', async (load) => ({ ...(await load<object>()), go, root }))
vi.mock('@/ui/overlays', async (load) => ({ ...(await load<object>()), choose, closeOverlays: () => {} }))
vi.mock('@/core/dialogs', () => ({
  toastservice: {
    showAtBottom: toast,
    showWithButton: toast,
    showWithButtonDismissOnPageChange: toast,
  },
}))
const feed = vi.hoisted(() => ({ open: [] as string[] }))
vi.mock('@/feed', () => ({
  clsCommunicatorProvider: {
    loadCommunicator: () => feed.open.push(g.User.userId),
    disConnectBroadcast: () => (feed.open = []),
  },
  SocketIoServiceService: {
    initSocket: () => {},
    disconnect: () => {},
    getAlerts: () => ({ subscribe: () => () => {} }),
    getOrders: () => ({ subscribe: () => () => {} }),
  },
}))

/** The gateway's replies by the end of the address; everything else is simply a success. */
let replies: Record<string, (request: HttpRequest) => unknown>
const asked: HttpRequest[] = []
const session = c.C_S_API_AUTHENTICATION
const refuse = (status: number, body: object) => Object.assign(new Error(), { status, body })

const login = (user_id = 'ZOLT01', login_type: LoginRecord['login_type'] = 'TOKEN') =>
  AuthenticationService.login({ user_id, login_type, password: 'R' })

beforeEach(async () => {
  vi.useRealTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  for (const mock of [go, root, choose, toast]) mock.mockReset()
  await LocalStorageService.clearStorage()
  g.ClearGlobalObjects()
  g.IsSessionExpiredGateway = g.isAddendumAndNoticeEnable = false
  g.dConfigMaster.Clear()
  g.dConfigMaster.Add('APP_MAVO_API_KEY', 'K1')
  d.NetWorkConnected = true
  asked.length = 0
  replies = { [session]: () => granted('ZOLT01') }
  vi.spyOn(http, 'request').mockImplementation(async (request: HttpRequest) => {
    asked.push(request)
    const path = Object.keys(replies).find((end) => request.url.split('?')[0]!.endsWith(end))
    const reply = { url: request.url, status: 200, ok: true, statusText: '', headers: {} }
    try {
      return {
        ...reply,
        body: path ? await replies[path]!(request) : { status: 'success' },
      } as HttpReply<never>
    } catch (refusal) {
      return { ...reply, ok: false, ...(refusal as object) } as HttpReply<never>
    }
  })
})

test('a login makes the session that the reply grants, and opens the first screen', async () => {
  await login()
  expect(g.User).toMatchObject({
    userId: 'ZOLT01',
    userName: 'Name of ZOLT01',
    sessionId: 'A.ZOLT01',
    OCToken: 'B.ZOLT01',
    APPSyncID: 'ZOLT01_1',
    logonSuccessFlag: true,
    isGuestUser: false,
    POAStatus: false,
    loginAllowed: 15,
    nseEqParticipantID: 'P1',
    GTDConfigDetails: [{ days: 45 }],
    OEProductString: ['INTRADAY', 'DELIVERY', 'COVER', 'BRACKET'],
  })
  expect(g.User.ClientFacilityTemplate.getItem('ORDERSLICING')).toBe('1')
  expect(g.ExchManager.populateProductTypes('NSE', c.C_V_NSE_CASH, false)).toContain('DELIVERY')
  expect([g.mfAllowed, g.watchlistSyncDone, feed.open]).toEqual([true, true, ['ZOLT01']])
  expect(root).toHaveBeenCalledExactlyOnceWith(c.C_S_PAGE_ROUTE_WATCHLIST)
})

test('a depository account that the reply to the login does not name is asked for', async () => {
  replies['v1/getDPDetailsEDIS/'] = () => ({ status: 'Success', data: [{ sDepository: 'CDSL' }] })
  await login()
  await vi.waitFor(() => expect(g.User.DPDetails).toMatchObject([{ sDepository: 'CDSL' }]))
})

test('nothing of the client before is left for the next one', async () => {
  await login()
  g.User.Holding = [{ ISIN: 'INE002A01018' } as never]
  g.User.userPreference = { sTheme: 'dark' } as never
  g.MFPortfolio = [{} as never]
  g.lstAllIndicesList = [{} as never]
  replies[session] = () => granted('ZOLT02')
  await login('ZOLT02')
  expect(g.User).toMatchObject({ userId: 'ZOLT02', Holding: [], userPreference: undefined })
  expect([g.MFPortfolio, g.lstAllIndicesList]).toEqual([[], []])
})

test('what was asked for one client never becomes that of the next', async () => {
  const answers: (() => void)[] = []
  replies[c.C_S_API_AUTHENTICATION_PROFILE] = () =>
    new Promise((resolve) => answers.push(() => resolve({ status: 'success', data: { pan: 'OF ZOLT01' } })))
  await login()
  replies[session] = () => granted('ZOLT02')
  await login('ZOLT02')
  answers[0]!()
  await new Promise((resolve) => setTimeout(resolve))
  expect(g.User).toMatchObject({ userId: 'ZOLT02', PAN: '' })
})

test('while the gateway is silent about its key, no password is sent in the clear', async () => {
  vi.useFakeTimers()
  replies['/info'] = () => new Promise(() => {})
  const refused = expect(login()).rejects.toContain('Unable to proceed')
  await vi.advanceTimersByTimeAsync(30_000)
  await refused
  expect(asked.some(({ url }) => url.endsWith(session))).toBe(false)
})

test('a late reply does not open a session over that of somebody else', async () => {
  let arrive = () => {}
  replies[session] = ({ body }) =>
    (body as LoginRecord).user_id === 'ZOLT02'
      ? granted('ZOLT02')
      : new Promise((resolve) => (arrive = () => resolve(granted('ZOLT01'))))
  const slow = login('ZOLT01')
  await vi.waitFor(() => expect(asked.some(({ method }) => method === 'POST')).toBe(true))
  await login('ZOLT02')
  arrive()
  await slow
  expect(g.User.userId).toBe('ZOLT02')
  expect(root).toHaveBeenCalledTimes(1)
})

test('a user reaches the first screen however slow or broken everything else is', async () => {
  replies['/appsync/user'] = () => {
    throw refuse(500, {})
  }
  vi.spyOn(LocalStorageService, 'setObject').mockRejectedValueOnce(new Error('The phone is full'))
  await login()
  expect(root).toHaveBeenCalledWith(c.C_S_PAGE_ROUTE_WATCHLIST)

  vi.useFakeTimers()
  root.mockReset()
  replies['/appsync/user'] = () => new Promise(() => {})
  void login()
  await vi.advanceTimersByTimeAsync(25_000)
  expect(root).toHaveBeenCalledWith(c.C_S_PAGE_ROUTE_WATCHLIST)
})

test.each([
  ['some wait', () => ({ status: 'success', data: [{ id: 1 }] }), 'addendum-and-notice'],
  ['there are none', () => ({ status: 'success', data: [] }), c.C_S_PAGE_ROUTE_WATCHLIST],
  ['no answer comes', () => new Promise(() => {}), c.C_S_PAGE_ROUTE_WATCHLIST],
])('notices come before the landing page: %s', async (_, answer, route) => {
  vi.useFakeTimers()
  g.isAddendumAndNoticeEnable = true
  vi.spyOn(nonTransactionService, 'getAddendumAndNotices').mockImplementationOnce(
    async () => answer() as never,
  )
  void login()
  await vi.waitFor(() => expect(g.watchlistSyncDone).toBe(true), { timeout: 20_000 })
  await vi.advanceTimersByTimeAsync(20_000)
  expect(root.mock.calls).toEqual([[route]])
})

test.each([
  [{ _ZOLT01: 3, '': 2 }, '4', c.C_S_PAGE_ROUTE_TRANSACTION],
  [{ _ZOLT02: 3, '': 2 }, '4', c.C_S_PAGE_ROUTE_MARKETMAIN],
  [{}, '4', c.C_S_PAGE_ROUTE_PORTFOLIO],
  [{ _ZOLT01: 9 }, '4', c.C_S_PAGE_ROUTE_WATCHLIST],
])('with the choices %o and the default %s a client lands on %s', async (choices, usual, route) => {
  g.dConfigMaster.Add('APP_REGISTER_USER_LANDING_PAGE', usual)
  for (const [suffix, pageId] of Object.entries(choices))
    await LocalStorageService.setObject(c.LOCAL_STORAGE_USER_PREFERRED_LANDING_PAGE + suffix, { pageId })
  await login()
  expect(root.mock.calls).toEqual([[route]])
})

test('a link that comes while the landing page is being looked up opens in its place', async () => {
  vi.spyOn(LocalStorageService, 'getItem').mockImplementation(async (key) => {
    if (key === c.LOCAL_STORAGE_USER_PREFERRED_LANDING_PAGE)
      g.deepLinkWatchListObj = { url: 'create-watch-list-global', profile: {} as never }
    return null
  })
  await login()
  vi.mocked(LocalStorageService.getItem).mockRestore()
  g.deepLinkWatchListObj = undefined
  expect(root.mock.calls).toEqual([['create-watch-list-global', { profile: {} }]])
})

test('a reply that grants next to nothing still makes a session', async () => {
  replies[session] = () => granted('ZOLT01', { others: {} })
  await login()
  expect([g.User.logonSuccessFlag, g.mfAllowed, root.mock.calls.length]).toEqual([true, false, 1])
})

test('numbers that come as texts, and a client who is called NA, change nothing', async () => {
  const { others } = granted('NA').data
  const texts = { logonstatus: '0', mpin_enabled: '1', user_name: 'NA', alias_id: 'NA' }
  replies[session] = () =>
    granted('NA', { ...texts, others: { ...others, loginAllowed: '15', gtdDays: '45' } })
  await login('NA')
  expect(g.User).toMatchObject({
    userId: 'NA',
    userName: 'NA',
    aliasID: 'NA',
    sessionId: 'A.NA',
    loginAllowed: 15,
    GTDDays: 45,
  })
})

test('the first step of two keeps the reply and opens nothing', async () => {
  const reply = { status: 'success', data: { register_token: 'R1', user_id: 'ZOLT01' } }
  replies[session] = () => reply
  g.User.userId = 'ZOLT01'
  await login('ZOLT01', 'PASSWORD')
  expect(g.User).toMatchObject({ registerresponse: reply, userId: 'ZOLT01', sessionId: '' })
  expect([g.loginType, root.mock.calls]).toEqual(['PASSWORD', []])
})

test.each([
  [true, 'A.ZOLT01'],
  [undefined, ''],
])('logged in elsewhere, and the client says %s', async (agreed, sessionId) => {
  replies[session] = () => ({
    status: 'success',
    result: { message: 'Log in here?' },
    data: { logonstatus: 1, messageCode: 'FORCELOGIN' },
  })
  replies.applogin = () => granted('ZOLT01')
  choose.mockResolvedValue(agreed)
  const reply = await login()
  expect([g.User.sessionId, reply.data?.access_token ?? '']).toEqual([sessionId, sessionId])
  expect(choose.mock.calls[0]![0]).toMatchObject({ title: 'FORCE LOGIN', message: 'Log in here?' })
})

test('a login by force repeats the request of the first attempt, with its secret encrypted', async () => {
  g.dConfigMaster.Add('APP_TDES_MODE', 'ON')
  g.dConfigMaster.Add('APP_TRIPLEDES_KEY', 'a key')
  replies[session] = () => ({ status: 'success', data: { logonstatus: 1, messageCode: 'FORCELOGIN' } })
  replies.applogin = () => granted('ZOLT01')
  choose.mockResolvedValue(true)
  await login('ZOLT01', 'MPIN')
  const [first, forced] = [session, 'applogin'].map((end) => asked.find(({ url }) => url.endsWith(end))?.body)
  expect(first).toMatchObject({ login_type: 'MPIN_TDES', api_key: 'K1' })
  expect(forced).toEqual({ ...(first as object), forceLogin: true })
})

test.each([
  ['a session elsewhere that cannot be ended', { status: 'success', data: { logonstatus: 1 } }],
  ['a refusal without a reason', { status: 'error' }],
  ['a success without a session', { status: 'success' }],
])('a login that goes no further says why: %s', async (_, reply) => {
  replies[session] = () => reply
  await login()
  expect(toast).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(/already logged in|went wrong/))
  expect([g.User.sessionId, root.mock.calls]).toEqual(['', []])
})

test('a login refused for its key goes out once more when the configuration brings a new one', async () => {
  vi.useFakeTimers()
  const refusal = refuse(401, { message: ' api key expired. ' })
  const logins = () => asked.filter(({ url }) => url.endsWith(session)).length
  replies[session] = () => {
    throw refusal
  }
  const hopeless = expect(login()).rejects.toEqual({ message: ' api key expired. ' })
  await vi.advanceTimersByTimeAsync(5000)
  await hopeless
  expect(logins()).toBe(1)

  replies[session] = ({ body }) => {
    if ((body as LoginRecord).api_key !== 'K2') throw refusal
    return granted('ZOLT01')
  }
  const hopeful = login()
  await vi.advanceTimersByTimeAsync(1500)
  g.dConfigMaster.Add('APP_MAVO_API_KEY', 'K2')
  await vi.advanceTimersByTimeAsync(3000)
  await hopeful
  expect(g.User.sessionId).toBe('A.ZOLT01')
})

test('an app that was open while the key changed fetches the new one', async () => {
  vi.useFakeTimers()
  const key = { id: 'K', sTenantId: g.ComId, sParamName: 'APP_MAVO_API_KEY', sParamValue: 'K2' }
  replies[c.APPSYNC_BY_TENANT_URL] = () => ({ status: 'success', data: { app_info: [key] } })
  replies[session] = ({ body }) => {
    if ((body as LoginRecord).api_key !== 'K2') throw refuse(401, { message: 'API KEY EXPIRED.' })
    return granted('ZOLT01')
  }
  const loggingIn = login()
  await vi.advanceTimersByTimeAsync(3000)
  await loggingIn
  expect(g.User.sessionId).toBe('A.ZOLT01')
})

test('what the phone remembers of a client', async () => {
  await login()
  expect(g.User.freshLoggedInUser).toBe(true)
  const first = (await savedUser('ZOLT01'))!
  expect(first).toMatchObject({ MPINEnable: 'Y', mpinInvalidAttempt: 2, Fingerprint: 'N', TOTPEnable: 'N' })
  expect(first.session_token).not.toContain('S.ZOLT01')

  await saveUser({ ...first, Favourite: 'Y' })
  const later = { login_time: '2025-Jun-28 09:00:00', session_token: undefined, mpin_enabled: 0 }
  replies[session] = () => granted('ZOLT01', later)
  await login()
  expect(await savedUser('ZOLT01')).toMatchObject({
    MPINEnable: 'N',
    mpinInvalidAttempt: 0,
    LastLoginTime: later.login_time,
    Favourite: 'Y',
    session_token: first.session_token,
  })
  expect([g.User.lastLoginTime, g.User.freshLoggedInUser]).toEqual(['2025-Jun-27 09:14:05', false])
})

test('of six clients the phone forgets the one who was not here for the longest time', async () => {
  vi.useFakeTimers()
  // By their names April would come before January.
  const times = ['2025-Apr-02', '2025-Jan-30', '2024-Dec-31', '2025-Feb-01', '2025-Mar-03', '2025-Jun-27']
  for (const [i, day] of times.entries())
    await saveUser({ userId: `U${i}`, LastLoginTime: `${day} 09:00:00` } as never)
  AuthenticationService.checkUserList()
  await vi.advanceTimersByTimeAsync(3000)
  const left = await savedUsers()
  expect(left.map(({ userId }) => userId).sort()).toEqual(['U0', 'U1', 'U3', 'U4', 'U5'])
})

test('a logout ends the local session at once, and its late reply does not affect the next one', async () => {
  g.dConfigMaster.Add('APP_PELLOW_SSO_LOGOUT_URL', 'http://office/logoff?uid={UID}')
  await login()
  let arrive = () => {}
  replies[session] = ({ method }) =>
    method === 'DELETE'
      ? new Promise((_, reject) => (arrive = () => reject(refuse(503, {}))))
      : granted('ZOLT02')
  const over = AuthenticationService.logout().catch((error: unknown) => error)
  expect(g.User).toMatchObject({ userId: 'ZOLT01', sessionId: '', logonSuccessFlag: false, userName: '' })
  expect(asked.find(({ method }) => method === 'DELETE')?.headers).toMatchObject({
    Authorization: 'Bearer A.ZOLT01',
  })
  const query = new URL(asked.find(({ url }) => url.startsWith('http://office'))!.url).searchParams
  expect(atob(query.get('enct')!)).toBe('uid=ZOLT01')

  await login('ZOLT02')
  arrive()
  expect(await over).toContain('503')
  expect(g.User).toMatchObject({ userId: 'ZOLT02', sessionId: 'A.ZOLT02' })
})

listenToSessionExpiry()

test('a session that ends while it is being set up opens no screen of its own', async () => {
  g.isAddendumAndNoticeEnable = true
  let arrive = () => {}
  replies['/appsync/user'] = () => new Promise((resolve) => (arrive = () => resolve({ status: 'success' })))
  const loggingIn = login()
  await vi.waitFor(() => expect(asked.some(({ url }) => url.includes('/appsync/user'))).toBe(true))
  g.pubsub.publish('SESSIONEXPIRE_GATEWAY', 'Your session has expired.')
  await vi.waitFor(() => expect(root).toHaveBeenCalled())
  asked.length = 0
  arrive()
  await loggingIn
  expect([root.mock.calls, asked, g.watchlistSyncDone]).toEqual([[[c.C_S_PAGE_ROUTE_MPIN]], [], false])
})

test('price alerts are read again when the message socket is back', async () => {
  g.dConfigMaster.Add('APP_SHOW_ALERT', 'TRUE')
  g.isSocketIOConnected = false
  await login()
  const loads = () => asked.filter(({ url }) => url.includes('getUserAlerts')).length
  const before = loads()
  for (const isUp of [true, false, true, false]) g.isSocketIOConnected = isUp
  await vi.waitFor(() => expect([before, loads()]).toEqual([1, 2]))
})

test('a call that is refused after the logout does not disturb the next login', async () => {
  const first = { status: 'success', data: { register_token: 'R1' } }
  replies[session] = () => first
  await login('ZOLT02', 'PASSWORD')
  g.pubsub.publish('SESSIONEXPIRE_GATEWAY', 'Session Expired!')
  expect(g.User.registerresponse).toMatchObject(first)
  expect(toast).not.toHaveBeenCalled()
})

test('with single sign-on an expiry keeps who it was, but no token', async () => {
  g.dConfigMaster.Add('APP_SSO_MODE', '{"mode":"1"}')
  await login()
  g.pubsub.publish('SESSIONEXPIRE')
  expect(g.User).toMatchObject({ userId: 'ZOLT01', sessionId: '', OCToken: '', logonSuccessFlag: false })
  expect(root).toHaveBeenLastCalledWith(c.C_S_PAGE_ROUTE_SIGNIN)

  g.User.eqsipScripMaster = {} as never
  replies[session] = () => granted('ZOLT02')
  await login('ZOLT02')
  expect([g.User.lastLoginTime, g.User.eqsipScripMaster]).toEqual([undefined, undefined])
})

test('an expiry leaves nothing of the day before to the next login', async () => {
  await login()
  g.UPIGatewayList = [{} as never]
  g.profileScrip.Add('L1', [])
  g.pubsub.publish('SESSIONEXPIRE_GATEWAY', 'Your session has expired.')
  await vi.waitFor(() => expect(root).toHaveBeenLastCalledWith(c.C_S_PAGE_ROUTE_MPIN))
  expect([g.UPIGatewayList, g.profileScrip.Count()]).toEqual([[], 0])
})

test.each([
  // The M-PIN screen opens on the user who was logged in, whoever else has an account on this phone.
  [{ mpin_enabled: 0, fingerprint_enabled: 1 }, c.C_S_PAGE_ROUTE_MPIN, 'ZOLT01'],
  [{ mpin_enabled: 0, fingerprint_enabled: 0 }, c.C_S_PAGE_ROUTE_SIGNIN, g.FreeStreamWFHId],
])('ten refusals of an ended session cause one toast and one move (%o)', async (facts, route, userId) => {
  replies[session] = () => granted('ZOLT01', facts)
  await login()
  root.mockReset()
  for (let i = 0; i < 10; i++) g.pubsub.publish('SESSIONEXPIRE_GATEWAY', 'Your session has expired.')
  await vi.waitFor(() => expect(root).toHaveBeenCalled())
  expect(root.mock.calls).toEqual([[route]])
  expect(toast).toHaveBeenCalledExactlyOnceWith('Your session has expired.', undefined, 'Ok', 3000)
  expect(g.User).toMatchObject({ userId, sessionId: '', Holding: [] })
})
