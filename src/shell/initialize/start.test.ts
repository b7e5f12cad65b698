// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { cacheEntry } from '@/core/http'
import { clsUser } from '@/core/records'
import { make } from '@/core/screen'
import { d, g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { http, type HttpReply, type HttpRequest } from '@/platform/http'
import { openLink } from '../events/deep-links'
import { isOutdated } from './app-update'
import { applySettings } from './configuration'
import { getCacheRoutes } from './content-files'
import { routeInitialize } from './first-screen'
import { InitializePage } from './initialize.page'

const { root } = vi.hoisted(() => ({ root: vi.fn() }))
vi.mock('@/ui/stack', async (load) => ({ ...(await load<object>()), root, settled: async () => {} }))
// Loaded ahead for the next login.
vi.mock('../session/session-set-up', () => ({}))
vi.mock('@/feed', () => ({
  clsCommunicatorProvider: { loadCommunicator() {}, disConnectBroadcast() {} },
  SocketIoServiceService: {},
}))

let files: Record<string, unknown>

beforeEach(async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  root.mockReset()
  await LocalStorageService.clearStorage()
  g.User = new clsUser()
  g.deepLinkWatchListObj = undefined
  g.dConfigMaster.Clear()
  d.NetWorkConnected = true
  files = {}
  vi.spyOn(http, 'request').mockImplementation(async ({ url, as }: HttpRequest) => {
    const file = Object.keys(files).find((name) => url.includes(name))
    const reply = { url, status: file ? 200 : 404, ok: Boolean(file), statusText: '', headers: {} }
    return { ...reply, body: as === 'text' ? JSON.stringify(files[file!]) : files[file!] } as HttpReply<never>
  })
})

const { C_S_PAGE_ROUTE_LOGIN: signIn, C_S_PAGE_ROUTE_MPIN: mpin } = c
const day = (date: Date, time: string) => {
  const [, month, number, year] = date.toString().split(' ')
  return `${year}-${month}-${number} ${time}`
}
const today = day(new Date(), '00:00:01')
/** Less than a day ago. */
const yesterday = day(new Date(Date.now() - 86_400_000), '23:59:59')
const user = (userId: string, LastLoginTime: string, more = {}) => ({ userId, LastLoginTime, ...more })
const guest = { guestMode: true, userId: '9000000001', access_token: 'G', isGuestUser: true }
const quick = { MPINEnable: 'Y' }

test.each([
  ['nobody', {}, {}, signIn],
  ['a client with an M-PIN', { _A: user('A', today, quick) }, {}, mpin],
  ['one with a finger only', { _A: user('A', today, { Fingerprint: 'Y' }) }, {}, mpin],
  ['one with neither', { _A: user('A', today) }, {}, signIn],
  ['the first login of the day', { _A: user('A', yesterday, quick) }, {}, signIn],
  [
    'a broker who does not mind',
    { _A: user('A', yesterday, quick) },
    { APP_FIRST_LOGIN_OF_DAY: 'OFF' },
    mpin,
  ],
  ['a time that nobody can read', { _A: user('A', 'some day', quick) }, {}, mpin],
  ['two clients: the later one counts', { _A: user('A', yesterday), _B: user('B', today, quick) }, {}, mpin],
  ['single sign-on', { _A: user('A', today, quick) }, { APP_SSO_MODE: '{"mode":1}' }, signIn],
  ['a guest without lists', { '': guest }, {}, c.C_S_PAGE_ROUTE_CREATE_WATCHLIST_EXISTING],
  [
    'a guest at the markets',
    { '': guest },
    { APP_GUEST_USER_LANDING_PAGE: '2' },
    c.C_S_PAGE_ROUTE_MARKETMAIN,
  ],
  ['a guest who has become a client', { '': guest, _A: user('A', today, quick) }, {}, mpin],
  ['rubbish on the phone', { '': '{', _A: '{"userId"' }, {}, signIn],
  ['rubbish from the broker', { _A: user('A', today, quick) }, { APP_SSO_MODE: '{mode' }, mpin],
  [
    'a guest, and invalid guest rights',
    { '': guest },
    { APP_GUEST_EXCHANGE_ALLOWED: '[1,', APP_GUEST_USER_LANDING_PAGE: '2' },
    c.C_S_PAGE_ROUTE_MARKETMAIN,
  ],
])('the first screen for %s', async (_, stored, settings, route) => {
  for (const [suffix, record] of Object.entries(stored)) {
    const text = typeof record === 'string' ? record : JSON.stringify(record)
    await LocalStorageService.setItem(c.LOCAL_STORAGE_USER_DETAILS + suffix, text)
  }
  for (const [key, value] of Object.entries(settings)) g.dConfigMaster.Add(key, value)
  applySettings()
  await routeInitialize()
  expect(root.mock.calls).toEqual([[route]])
})

test('a phone whose storage fails still leads to the sign-in', async () => {
  vi.spyOn(LocalStorageService, 'getMatchKey').mockRejectedValueOnce(new Error('locked'))
  await routeInitialize()
  expect(root).toHaveBeenCalledWith(signIn)
})

test('a guest starts on the screen of a pending link', async () => {
  await LocalStorageService.setObject(c.LOCAL_STORAGE_USER_DETAILS, guest)
  g.deepLinkWatchListObj = { url: 'create-watch-list-global', profile: { nWatchListId: 'w1' } as never }
  await routeInitialize()
  expect(root).toHaveBeenCalledWith('create-watch-list-global', { profile: { nWatchListId: 'w1' } })
  expect(g.User).toMatchObject({ isGuestUser: true, userId: guest.userId, sessionId: 'G' })
})

const row = (sParamName: string, sParamValue: string) => ({
  id: sParamName,
  sParamName,
  sParamValue,
  sTenantId: '1',
  _deleted: false,
  _lastChangedAt: 1,
})
const tenantSync = { status: 'success', data: { app_info: [row('APP_MPIN_LEN', '6')] } }

test('with a configuration of its own the app starts before the gateway has answered, and only once', async () => {
  vi.useFakeTimers()
  const copy = { server: g.VirtualDirectory, configuration: [row('APP_MPIN_LEN', '5')], messages: [] }
  await LocalStorageService.setItem('configurationCopy', copy)
  const answer = vi.mocked(http.request).getMockImplementation()!
  vi.mocked(http.request).mockImplementation(async (request: HttpRequest) => {
    await new Promise((resolve) => setTimeout(resolve, 10_000))
    return answer(request)
  })
  files['/appsync/tenant'] = tenantSync
  void make(InitializePage).onWillEnter()
  await vi.advanceTimersByTimeAsync(100)
  expect([root.mock.calls, c.MPIN_LENGTH]).toEqual([[[signIn]], 5])
  await vi.advanceTimersByTimeAsync(40_000)
  expect([root.mock.calls, c.MPIN_LENGTH]).toEqual([[[signIn]], 6])
  vi.useRealTimers()
})

test('a link that is rubbish under the right key does not hold up the start', async () => {
  const toast = vi.spyOn(toastservice, 'showAtBottom').mockImplementation(vi.fn())
  g.dConfigMaster.Add('APP_TRIPLEDES_KEY', 'key')
  for (const data of [{ sRedirectUrl: 7 }, { sRedirectUrl: 'iframe-container' }, null])
    await openLink(
      `app://?data=${encodeURIComponent(CommonMethods.TripleDESEncrypt(JSON.stringify({ data })))}`,
    )
  expect(g.deepLinkWatchListObj).toBeUndefined()
  expect(toast).toHaveBeenCalledTimes(3)
})

test('a first start on a dead line ends at the sign-in all the same', async () => {
  vi.useFakeTimers()
  vi.mocked(http.request).mockImplementation(() => new Promise(() => {}))
  void make(InitializePage).onWillEnter()
  await vi.advanceTimersByTimeAsync(30_000)
  vi.useRealTimers()
  expect(root.mock.calls).toEqual([[signIn]])
})

test.each([
  ['1.3.0', '1', '1.2.10', false],
  ['1.2.10', '1', '1.3.0', true],
  ['1.2.3', '1', '1.2.10', true],
  ['1.2', '1', '1.2.0', false],
  ['1.2.3', '57', '58', true],
  ['1.2.3', '57', '57', false],
  ['1.2.3', '57', '', false],
])('version %s (%s) where %s is the lowest: too old %s', (version, build, lowest, old) => {
  expect(isOutdated({ version, build }, lowest)).toBe(old)
})

test('rules of the reply cache: the own ones, those for everybody, the last good ones', async () => {
  g.dConfigMaster.Add('APP_CDN_BASE_PATH', 'http://content/')
  const rule = (id: string, flushId: string) => ({
    id,
    url: '/indices',
    ttl: 1,
    unit: 'h',
    flushId,
    type: '',
  })
  const kept = {
    url: 'http://x/indices',
    cachedTime: new Date(),
    ttl: 1,
    unit: 'h',
    flushId: '1',
    type: '',
  } as const
  g.User.cacheurl.set(kept.url, cacheEntry(kept, '{}'))

  files['/0/v1/cachedRoutes.json'] = [rule('COMMON', '1')]
  await getCacheRoutes()
  expect([g.cacheRoutes[0]?.id, g.User.cacheurl.size]).toEqual(['COMMON', 1])

  files['/1/v1/cachedRoutes.json'] = [rule('OWN', '2'), rule('DEFAUTLCACHE', '')]
  await getCacheRoutes()
  expect([g.cacheRoutes[0]?.id, g.defaultCache?.id, g.User.cacheurl.size]).toEqual(['OWN', 'DEFAUTLCACHE', 0])

  files = {}
  g.cacheRoutes = []
  await getCacheRoutes()
  expect(g.cacheRoutes[0]?.id).toBe('OWN')
})
