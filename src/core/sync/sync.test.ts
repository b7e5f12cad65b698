/*
 * Runs the app's start, sign-in, preference changes and sign-out against a `FakeGateway` and a
 * database that outlives the simulated restarts. Requests reach `server` through a spy on
 * `http.request`, so a test can answer a single one itself. `restart` empties memory and loads
 * from the phone before it syncs with the tenant, and `signIn` syncs the user's own data. Both
 * wait for the mirror's queue, because a sync does not wait for its writes. The tests then compare
 * the requests in `server.asked` with what is left in `g`, the tables and the storage.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { SqliteService } from '@/core/database'
import { describedTables } from '@/core/database/testing/described-tables'
import { cacheEntry } from '@/core/http'
import { clsUser, type WatchlistProfile } from '@/core/records'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { http } from '@/platform/http'
import { storage } from '@/platform/storage'
import { AppInitService, AppsyncDbService, forgetLastUser, whenClientLeaves } from '.'
import { inTurn } from './mirror'
import { FakeGateway } from './testing/fake-gateway'
import { readWatchlist } from './watchlist-document'

/**
 * The user is looked up at the time of a request, because tests replace `g.User` while the same
 * server stays in use.
 */
const gateway = () => new FakeGateway(() => g.User.APPSyncID)
let server: FakeGateway

/**
 * The time 10 becomes the stored sync time after a first sync, so later requests ask from 10 and
 * only rows with a higher time come again.
 */
const value = (id: string, sTenantId: string, sParamValue: string, more = {}) => ({
  id,
  sTenantId,
  sParamName: 'APP_ORDERCART',
  sParamValue,
  _lastChangedAt: 10,
  ...more,
})
const list = (id: string, sUserId: string, more = {}): WatchlistProfile => ({
  id,
  sUserId,
  sWatchListName: id,
  bIsPrivate: true,
  bIsDefault: false,
  _version: 1,
  sTenantId: '1',
  sSettings: null,
  scrips: [],
  _lastChangedAt: 10,
  ...more,
})
/**
 * The id equals the key under which tests put the document into `server.preferences`. The fake
 * gateway looks up an update by its id, so with another key it would answer with a conflict.
 */
const preference = (sUserId: string) => ({
  id: `pref ${sUserId}`,
  sUserId,
  sTenantId: '1',
  _version: 1,
  sTheme: 'dark',
  _lastChangedAt: 10,
  sExchange: '',
  sInAppNotification: '',
  sNotification: '',
  sOrder: '',
  sProfilePicPath: 'me.png',
})

/** The app starts anew: memory is empty, the phone keeps what it had. */
async function restart() {
  // Rows that are still queued must reach the phone first, otherwise the load below would miss
  // them.
  await written()
  g.User = new clsUser()
  g.dConfigMaster.Clear()
  g.dMsgMaster.Clear()
  // Resolves with true when the phone already held a configuration. This is the value that tests
  // expect from `restart`: false on a first start, true on a later one.
  const configured = await AppInitService.initializeAppUsingSqlite()
  await AppInitService.initializeApp()
  await written()
  return configured
}
/**
 * An empty job at the end of the mirror's queue: once it has had its turn, the writes queued
 * before it are done.
 */
const written = () => inTurn(async () => {})

/**
 * The sync id is the user id with the tenant key, here `A_1` for user A of tenant 1. Both ids are
 * set before `forgetLastUser`, which needs them to tell whether somebody else was signed in
 * before.
 */
async function signIn(userId: string) {
  Object.assign(g.User, { userId, APPSyncID: `${userId}_1`, sessionId: `token of ${userId}` })
  await forgetLastUser()
  const synced = await AppsyncDbService.signingCognitoForTradingUser()
  await written()
  return synced
}

beforeEach(async () => {
  // Writes that the previous test left in the queue must end before the tables are dropped.
  await written()
  vi.restoreAllMocks()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.spyOn(console, 'error').mockImplementation(() => {})
  Object.assign(g, { ComId: '1', SubComId: '', cacheRoutes: [], sqliteMaster: describedTables() })
  await LocalStorageService.clearStorage()
  await SqliteService.initializePlugin()
  const database = await SqliteService.openDatabase()
  for (const { table } of describedTables()) {
    await database.execute(`DROP TABLE IF EXISTS ${table}`)
  }
  server = gateway()
  // `server` and its `answer` are looked up per request, so a test may replace `answer` on the
  // server and still be reached.
  vi.spyOn(http, 'request').mockImplementation((request) => server.answer(request))
  // One parameter with three owners: tenant 0 stands for everybody, 1 is the tenant the tests run
  // as, and 2 is a stranger whose value must not show up.
  server.configuration = [value('1', '0', 'everybody'), value('2', '1', 'own'), value('3', '2', 'stranger')]
  server.messages = [{ id: '1', sTenantId: '0', sMsgCode: 'OE1', sMessage: 'Sure?', _lastChangedAt: 10 }]
  server.lists.set('all', list('all', 'CHIEF'))
})

// With sub-tenant 5 the key is no longer plain 1, so the row of tenant 1 does not apply and the
// general one counts.
test.each([
  ['1', '', 'own'],
  ['1', '5', 'everybody'],
  ['2', '', 'stranger'],
])(
  'the value of tenant %s with sub-tenant "%s" is %s, whatever the order',
  async (ComId, SubComId, expected) => {
    Object.assign(g, { ComId, SubComId })
    await restart()
    expect(g.dConfigMaster.getItem('APP_ORDERCART')).toBe(expected)
    server.configuration.reverse()
    // The rows carry the time 10 and would not be sent again to a client that asks from 10. With
    // the times reset, the reversed list arrives in full.
    await SqliteService.flushTimestamp()
    g.dConfigMaster.Clear()
    await AppInitService.initializeApp()
    expect(g.dConfigMaster.getItem('APP_ORDERCART')).toBe(expected)
  },
)

test('a general value that has changed counts at once, but never before an own one', async () => {
  const message = server.messages[0]!
  // The own title is known from this sync alone. The second one brings only the general title,
  // which must not displace the own one that was loaded from the phone.
  server.configuration = [value('1', '0', 'old'), value('2', '1', 'own', { sParamName: 'APP_ALERT_TITLE' })]
  await restart()
  server.configuration = [
    value('1', '0', 'new', { _lastChangedAt: 20 }),
    value('3', '0', 'general', { sParamName: 'APP_ALERT_TITLE', _lastChangedAt: 20 }),
  ]
  server.messages = [{ ...message, sMessage: 'Really?', _lastChangedAt: 20 }]
  await restart()
  expect(g.dConfigMaster.getItem('APP_ORDERCART')).toBe('new')
  expect(g.dConfigMaster.getItem('APP_ALERT_TITLE')).toBe('own')
  expect(g.dMsgMaster.getItem('OE1')).toBe('Really?')
})

test('without a network the app starts on what the last sync has left', async () => {
  expect(await restart()).toBe(false)
  server.connected = false
  // No reply can come now, so true shows that the configuration was read from the tables that the
  // first start filled.
  expect(await restart()).toBe(true)
  expect(g.dConfigMaster.getItem('APP_ORDERCART')).toBe('own')
  expect(g.dMsgMaster.getItem('OE1')).toBe('Sure?')
  expect(await AppsyncDbService.getWatchListGlobalProfiles()).toMatchObject([{ id: 'all', bIsPrivate: true }])
})

test('a first start without a network comes up empty, and the next asks for everything', async () => {
  server.connected = false
  expect(await restart()).toBe(false)
  expect(g.dConfigMaster.Count()).toBe(0)
  server.connected = true
  await restart()
  expect(server.asked.at(-1)).toBe(
    'GET /appsync/tenant?tenantId=1&watchlistGlobalAt=0&appInfoAt=0&msgInfoAt=0',
  )
})

test('a later start asks for changes, and for all rows of a table that the server has renewed', async () => {
  await restart()
  // The time 20 is above the stored 10, so the next start receives this row as a change. It
  // deletes one of the three stored rows, which leaves two.
  server.configuration.push(value('2', '1', '', { _deleted: true, _lastChangedAt: 20 }))
  await restart()
  expect(server.asked.at(-1)).toContain('watchlistGlobalAt=10&appInfoAt=10&msgInfoAt=10')
  expect(await SqliteService.getItems('appinfos')).toHaveLength(2)

  server.configuration = [value('1', '0', 'everybody')]
  // A higher `tableVer` for `appinfos` alone makes `createTables` renew that table. Its sync time
  // has to fall back to 0 while the other two stay at 10, or the emptied table would only ever
  // receive changes.
  g.sqliteMaster = describedTables().map((info) => ({ ...info, tableVer: info.table === 'appinfos' ? 2 : 1 }))
  await SqliteService.createTables()
  expect(await restart()).toBe(false)
  expect(server.asked.at(-1)).toContain('watchlistGlobalAt=10&appInfoAt=0&msgInfoAt=10')
  expect(g.dConfigMaster.getItem('APP_ORDERCART')).toBe('everybody')
  expect(await restart()).toBe(true)
})

test("a client's lists and preferences come with the sign-in, later only their changes", async () => {
  const complete = vi.fn()
  g.pubsub.subscribe('SYNC_COMPLETE', complete)
  server.lists.set('a', list('a', 'A_1'))
  server.preferences.set('pref A_1', preference('A_1'))
  await restart()
  expect(await signIn('A')).toBe(true)
  expect(complete).toHaveBeenCalledWith('A_1')
  expect(await AppsyncDbService.getWatchListProfiles()).toMatchObject([{ id: 'a' }])
  expect(await LocalStorageService.getItem('PROFILE_PICTURE_A')).toBe('me.png')

  await restart()
  await signIn('A')
  expect(server.asked.at(-1)).toBe('GET /appsync/user?watchlistAt=10&userPrefAt=10')
  expect(await AppsyncDbService.getWatchListProfiles()).toMatchObject([{ id: 'a' }])
  expect(g.User.userPreference).toMatchObject({ sTheme: 'dark' })

  // Screens ask for everything by writing 0 into the storage alone.
  await LocalStorageService.setItem('watchlistAt', 0)
  await AppsyncDbService.signingCognitoForTradingUser()
  expect(server.asked.at(-1)).toBe('GET /appsync/user?watchlistAt=0&userPrefAt=10')
})

test('lists keep their order over edits, restarts and a full sync in another order', async () => {
  // Restarts before it reads, so the order comes from the phone and the sync after it. Tests call
  // it twice after a change: the first call takes the change in, the second shows how it was
  // stored.
  const idsAfterRestart = async () => {
    await restart()
    await signIn('A')
    return (await AppsyncDbService.getWatchListProfiles()).map(({ id }) => id)
  }
  for (const id of ['c', 'a', 'b']) server.lists.set(id, list(id, 'A_1'))
  expect(await idsAfterRestart()).toEqual(['c', 'a', 'b'])

  // Only `c` comes with the next sync, since its new time is above the stored one. It must stay
  // first and not move behind `a` and `b`.
  server.change(server.lists, list('c', 'A_1'))
  await idsAfterRestart()
  expect(await idsAfterRestart()).toEqual(['c', 'a', 'b'])

  await AppsyncDbService.signOutCognito()
  // The user's own lists now arrive as new, b, a, c. The known ones keep their places c, a, b, and
  // the unknown one goes to the end.
  server.lists = new Map([['new', list('new', 'A_1')], ...[...server.lists].reverse()])
  await idsAfterRestart()
  expect(await idsAfterRestart()).toEqual(['c', 'a', 'b', 'new'])
})

test('a user who signs in after another neither sees nor changes the data of the first', async () => {
  const forget = vi.fn()
  whenClientLeaves(forget)
  server.lists.set('a', list('a', 'A_1'))
  // The time 5 lies below the 10 that A's sync stores. If B's sync asked from A's time, this list
  // would never arrive.
  server.lists.set('b', list('b', 'B_1', { _lastChangedAt: 5 }))
  server.preferences.set('pref A_1', preference('A_1'))
  await restart()
  await signIn('A')
  const fields = {
    ttl: 1,
    unit: 'd' as const,
    url: 'positions',
    flushId: '',
    type: 'db',
    cachedTime: new Date(),
  }
  await SqliteService.insertCacheItems('interceptor', [cacheEntry(fields, '{"status":200,"body":{}}')])

  // The app is killed while A is signed in.
  await restart()
  expect([...g.User.cacheurl.keys()]).toEqual(['positions'])
  g.User.Holding = [{ nToken: 1 } as never]
  g.User.fundsDetails = { periodicityWisefundsDetails: [{ nAmount: 5 }] }
  g.cardNewsLst = [{ title: "News of A's holdings" } as never]
  // The sign-in of A may have called it already, and the test counts only what B's sign-in causes.
  forget.mockClear()
  await signIn('B')
  expect([g.User.fundsDetails, g.cardNewsLst]).toEqual([{}, []])
  expect(forget).toHaveBeenCalledOnce()
  expect([g.User.cacheurl.size, g.User.Holding.length, g.User.savedUserPref]).toEqual([0, 0, undefined])
  expect([...g.User.watchlistProfile.keys()]).toEqual(['all', 'b'])
  // B has no document yet, so this save must create one. If A's were still in memory, its id would
  // be sent and A's theme overwritten.
  expect(await AppsyncDbService.saveUpdateUserPreferenceData({ sTheme: 'light' })).toBe(true)
  expect(server.preferences.get('pref A_1')).toMatchObject({ sTheme: 'dark' })

  // Another start shows that A's data is gone from the phone as well and not just from memory.
  await restart()
  expect([...g.User.cacheurl.keys()]).toEqual([])
  expect([...g.User.watchlistProfile.keys()]).toEqual(['all', 'b'])
  // The same user signs in again, which is no change of client, so the count stays at one.
  await signIn('B')
  expect(forget).toHaveBeenCalledOnce()
})

test('preferences that another device has saved since are refused once', async () => {
  server.preferences.set('pref A_1', preference('A_1'))
  await restart()
  await signIn('A')
  // Raises the stored version to 2 while the phone still holds 1. The first save is refused and
  // fetches version 2, on which the second one succeeds.
  server.change(server.preferences, { ...preference('A_1'), sOrder: 'theirs' })
  const save = () => AppsyncDbService.saveUpdateUserPreferenceData({ sTheme: 'light' })
  expect(await save()).toBe(false)
  expect(g.User.userPreference?.sOrder).toBe('theirs')
  expect(await save()).toBe(true)
})

test('changes to single preferences undo neither each other nor those of another device', async () => {
  server.preferences.set('pref A_1', preference('A_1'))
  await restart()
  await signIn('A')
  server.change(server.preferences, { ...preference('A_1'), sOrder: 'theirs', sExchange: 'NSE' })
  // The first change is refused for its old version and derived again from the fetched `NSE`,
  // giving `NSE,BSE`. The second waits its turn and builds on that result. Its undefined theme is
  // ignored, whereas the empty picture path is a value and clears the picture.
  const saved = await Promise.all([
    AppsyncDbService.changePreferences(({ sExchange }) => ({ sExchange: `${sExchange},BSE` })),
    AppsyncDbService.changePreferences({ sProfilePicPath: '', sTheme: undefined }),
  ])
  expect(saved).toEqual([true, true])
  const expected = { sOrder: 'theirs', sExchange: 'NSE,BSE', sProfilePicPath: '', sTheme: 'dark' }
  expect(server.preferences.get('pref A_1')).toMatchObject(expected)

  server.connected = false
  expect(await AppsyncDbService.changePreferences({ sTheme: 'light' })).toBe(false)
  expect(g.User.userPreference).toMatchObject(expected)
})

test('preferences that the reply to a change leaves out are not cleared by the next change', async () => {
  server.preferences.set('pref A_1', preference('A_1'))
  await restart()
  await signIn('A')
  // The server stores the change in full, and only its reply is cut down. The version in it must
  // be the stored one, or the next change would end in a conflict. The null picture counts as left
  // out, so `me.png` has to survive.
  vi.mocked(http.request).mockImplementationOnce(async (request) => {
    const reply = await server.answer(request)
    const { _version } = server.preferences.get('pref A_1')!
    const data = { id: 'pref A_1', _version, sProfilePicPath: null }
    return { ...reply, body: { status: 'success', data } as never }
  })
  await AppsyncDbService.changePreferences({ sOrder: 'mine' })
  await AppsyncDbService.changePreferences({ sTheme: 'light' })
  const expected = { sOrder: 'mine', sTheme: 'light', sProfilePicPath: 'me.png' }
  expect(server.preferences.get('pref A_1')).toMatchObject(expected)
})

test('preferences that are changed during a sync are not undone by its late reply', async () => {
  server.preferences.set('pref A_1', preference('A_1'))
  await restart()
  await signIn('A')
  server.change(server.preferences, { ...preference('A_1'), sOrder: 'theirs' })
  // The sync's reply is made first and holds version 2 with the dark theme. Before it is
  // delivered, the change inside saves version 3, so the older document must then be dropped. The
  // requests of that change go to the normal server, because this mock serves one request only.
  vi.mocked(http.request).mockImplementationOnce(async (request) => {
    const reply = await server.answer(request)
    await AppsyncDbService.changePreferences({ sTheme: 'light' })
    return reply
  })
  await AppsyncDbService.signingCognitoForTradingUser()
  expect(g.User.userPreference).toMatchObject({ sOrder: 'theirs', sTheme: 'light' })
})

test('a change of preferences creates no second document, and is not saved for the next user', async () => {
  await restart()
  await signIn('A')
  // The document appears after the sign-in, so the phone does not know it. The change has to fetch
  // it first and update it, where a blind save would post a second one.
  server.preferences.set('pref A_1', preference('A_1'))
  expect(await AppsyncDbService.changePreferences({ sOrder: 'mine' })).toBe(true)
  const late = AppsyncDbService.changePreferences({ sOrder: 'late' })
  // The session is replaced while the change is still under way. `changePreferences` remembers for
  // whom it was called and gives up.
  g.User = Object.assign(new clsUser(), { APPSyncID: 'B_1' })
  expect(await late).toBe(false)
  expect([...server.preferences.values()]).toMatchObject([{ sOrder: 'mine', sTheme: 'dark' }])
})

test('no preferences are saved while the gateway refuses to say whether it has some', async () => {
  await restart()
  await signIn('A')
  server.preferences.set('pref A_1', preference('A_1'))
  // A reply with status 200 can still carry an error. Taking it for an empty answer would make the
  // change post a new document beside the existing one.
  vi.mocked(http.request).mockResolvedValueOnce({ ok: true, status: 200, body: { status: 'error' } } as never)
  expect(await AppsyncDbService.changePreferences({ sOrder: 'mine' })).toBe(false)
  expect([...server.preferences.values()]).toEqual([preference('A_1')])
})

test('a list that is null in the tenant sync counts as empty', async () => {
  const msg_info = [{ id: 'm', sTenantId: '0', sMsgCode: 'Z', sMessage: 'z' }]
  const body = { status: 'success', data: { app_info: null, msg_info, watchlist: null } }
  vi.mocked(http.request).mockResolvedValueOnce({ ok: true, status: 200, body } as never)
  await AppsyncDbService.initializeAppsync()
  expect(g.dMsgMaster.getItem('Z')).toBe('z')
})

test('a damaged entry takes no other list away, and no list deletes those on the phone', async () => {
  const damaged = list('c', 'A_1', {
    scrips: [null, { nMarketSegmetId: 1, nToken: 7 }],
    sWatchListName: 'NA',
  })
  // The middle entry is null, which the normal `answer` cannot filter by owner. It is therefore
  // replaced below by one that sends the lists as they are.
  server.lists = new Map([list('a', 'A_1'), null as never, damaged].map((one, i) => [String(i), one]))
  vi.spyOn(server, 'answer').mockImplementation(async ({ url }) => {
    const data = { user_preference: null, watchlist: [...server.lists.values()] }
    return {
      url,
      status: 200,
      ok: true,
      statusText: '',
      headers: {},
      body: { status: 'success', data } as never,
    }
  })
  expect(await signIn('A')).toBe(true)
  const own = [...g.User.watchlistProfile.values()].filter(({ sUserId }) => sUserId === 'A_1')
  // The null scrip is dropped, the misspelt `nMarketSegmetId` is read as `nMarketSegmentId`, and
  // `NA` stays an ordinary name.
  expect(own).toMatchObject([
    { id: 'a' },
    { id: 'c', sWatchListName: 'NA', scrips: [{ nMarketSegmentId: 1, nToken: 7 }] },
  ])
})

test('preferences that name no owner are taken all the same', async () => {
  const body = { status: 'success', data: { user_preference: [{ id: 'p', sTheme: 'dark', sOrder: null }] } }
  vi.mocked(http.request).mockResolvedValueOnce({ ok: true, status: 200, body } as never)
  expect(await signIn('A')).toBe(true)
  expect(g.User.userPreference).toMatchObject({ id: 'p', sTheme: 'dark', sOrder: '' })
})

test('a list that comes without its scrips keeps those that the phone knows', () => {
  const known = list('a', 'A_1', { scrips: [{ nMarketSegmentId: 1, nToken: 7, sSettings: null }] })
  g.User.watchlistProfile.set('a', known)
  // Undefined means that the reply did not say, so the known scrips stay. Null says that there are
  // none.
  expect(readWatchlist({ ...known, scrips: undefined }).scrips).toEqual(known.scrips)
  expect(readWatchlist({ ...known, scrips: null }).scrips).toEqual([])
})

test("after a logout the next session has the broker's lists again, and its own", async () => {
  server.lists.set('a', list('a', 'A_1'))
  await restart()
  await signIn('A')
  await AppsyncDbService.signOutCognito('A_1')
  await written()
  g.User = new clsUser()
  // No restart lies between the two sessions, so the broker's list has to come back with the
  // sign-in itself.
  await signIn('A')
  expect([...g.User.watchlistProfile.keys()]).toEqual(['all', 'a'])
})

test('a sync that is answered after its user has left changes nothing', async () => {
  server.lists.set('a', list('a', 'A_1'))
  await restart()
  Object.assign(g.User, { userId: 'A', APPSyncID: 'A_1' })
  // `answer` is an arrow function in a field, so it keeps its server when it is taken out.
  const { answer } = server
  vi.mocked(http.request).mockImplementation(async (request) => {
    const reply = await answer(request)
    g.User = new clsUser()
    return reply
  })
  expect(await AppsyncDbService.signingCognitoForTradingUser()).toBe(false)
  expect(g.User.watchlistProfile.size).toBe(0)
})

test('a phone that could not be cleaned shows neither client what the other has left', async () => {
  for (const owner of ['A_1', 'B_1']) server.preferences.set(`pref ${owner}`, preference(owner))
  await restart()
  await signIn('A')
  await restart()
  const database = await SqliteService.openDatabase()
  // Only the first `run` is rejected. Later statements succeed, so B's rows are stored on a phone
  // that may still hold some of A's.
  vi.spyOn(database, 'run').mockRejectedValueOnce(new Error('disk full'))
  await signIn('B')

  await restart()
  expect(g.User.savedUserPref?.sUserId).toBe('B_1')
  await signIn('A')
  expect(g.User.savedUserPref?.sUserId).toBe('A_1')
})

test('a client whom a slow phone has let in already keeps what the session has loaded since', async () => {
  await restart()
  g.User.APPSyncID = 'A_1'
  let answer = (_: unknown) => {}
  // Holds back the next read from the storage until the test calls `answer`. The promise sets
  // `answer` at once, so it is ready before `forgetLastUser` reads.
  vi.spyOn(storage, 'get').mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  const forgetting = forgetLastUser()
  // The session moves on while `forgetLastUser` still waits for the storage. When it resumes, it
  // must not clear what was set in the meantime.
  g.ClearGlobalObjects({ User: Object.assign(new clsUser(), { APPSyncID: 'A_1' }) })
  g.mfAllowed = true
  g.User.Holding = [{ nToken: 1 } as never]
  answer(null)
  await forgetting
  expect([g.mfAllowed, g.User.Holding.length]).toEqual([true, 1])
})

test('a slow load from the phone brings nothing of the former client to one who has signed in meanwhile', async () => {
  server.lists.set('a', list('a', 'A_1'))
  server.preferences.set('pref A_1', preference('A_1'))
  await restart()
  await signIn('A')
  g.User = new clsUser()
  // Deliberately not awaited: the load of A's rows from the phone runs side by side with B's
  // sign-in. B has no lists or preferences, so only the broker's list may remain.
  const loading = AppInitService.initializeAppUsingSqlite()
  await Promise.all([signIn('B'), loading])
  expect([[...g.User.watchlistProfile.keys()], g.User.savedUserPref]).toEqual([['all'], undefined])
})

test.each([[['a']], [['a', 'b']]])(
  'lists deleted elsewhere (%s) are gone after a full sync, which does not name them',
  async (deleted) => {
    for (const id of ['a', 'b']) server.lists.set(id, list(id, 'A_1'))
    await restart()
    await signIn('A')
    await AppsyncDbService.signOutCognito()
    // The broker's list goes too, so the tenant's reply names no list at all. An empty reply to a
    // full sync must still remove what the phone knows, which leaves `b` in the first case and
    // nothing in the second.
    for (const id of [...deleted, 'all']) server.lists.delete(id)
    await restart()
    await signIn('A')
    expect([...g.User.watchlistProfile.keys()]).toEqual([...server.lists.keys()])
    expect(await SqliteService.getItems('watchlist')).toHaveLength(server.lists.size)
  },
)

test('a row that could not be removed from the phone makes the next sync a full one', async () => {
  await restart()
  server.configuration = [value('2', '1', '', { _deleted: true, _lastChangedAt: 20 })]
  // Falls on the removal of the deleted row in the second start. The third must then ask from 0
  // and not from the 10 that the first start stored.
  vi.spyOn(await SqliteService.openDatabase(), 'run').mockRejectedValueOnce(new Error('disk full'))
  await restart()
  await restart()
  expect(server.asked.at(-1)).toContain('appInfoAt=0')
})

test('the very first start, before any table is described, is no error', async () => {
  // Without described tables nothing can be mirrored, so the configuration has to reach memory
  // straight from the reply.
  g.sqliteMaster = []
  await restart()
  expect(g.dConfigMaster.getItem('APP_ORDERCART')).toBe('own')
  expect(console.error).not.toHaveBeenCalled()
})
