/*
 * Runs the app's sign-in, sync, cache and order services against the practice broker, with a local
 * proxy in between that records the traffic and can cut the connection. The tests share one
 * broker, one SQLite database and the global state `g`, so what one test stores is still there for
 * the next. A restart is played by `kill` followed by `initializeAppUsingSqlite`, which has to
 * rebuild the state from the database alone. Where a test claims that something is absent, it
 * first or also shows that the same search can find it.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { SqliteService } from '@/core/database'
import { PreHandShake } from '@/core/handshake'
import { logError } from '@/core/log'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { SessionState } from '@/core/state/session-state'
import { AppInitService, AppsyncDbService } from '@/core/sync'
import { TransactionService as t } from '@/services'
import { loadDescriptor } from '@/shell/initialize/scrip-database'
import { openDatabase } from '@/shell/start/kept-data'
import { cause, configure, logIn, port, useServer } from './app'
import { draft } from './order-drafts'
import { startProxy } from './proxy'

/**
 * The proxy's address exists only once it has started, so the app is pointed at it before any hook
 * or test runs.
 */
const proxy = await startProxy(port)
useServer(proxy.address)

/** Simulates a restart: the app's memory is cleared and its database is kept. */
function kill() {
  // This also blanks what `settings` returns: the offline test finds `loginApiKey` empty
  // afterwards.
  g.ClearGlobalObjects()
  g.dConfigMaster.Clear()
  g.dMsgMaster.Clear()
}

beforeAll(async () => {
  await cause('reset')
  // The scrip master has tests of its own.
  await cause('setting', { key: 'APP_SQLITE_DB', value: 'false' })
  // The database is open before `configure`, so that this first start can store what the offline
  // test reads back.
  await openDatabase()
  await configure()
  await loadDescriptor()
})
// Undoes the `cut` of the offline test, which would otherwise leave the tests after it without a
// network.
beforeEach(() => proxy.restore())

test('the network traffic shows neither password nor orders nor holdings', async () => {
  const words = ['Practice@1', 'Asha Rao', 'order_type', 'sAllAvailable']
  // The filter keeps the order of `words`, so a result equal to `words` means that all four were
  // seen, and an empty one that none was.
  const heard = () => words.filter((word) => proxy.traffic.includes(word))
  proxy.traffic = ''
  await logIn()
  expect((await t.placeOrder(draft())).status).toBe('success')
  expect((await t.getHoldingsDataForWatchList()).data).not.toEqual([])
  // Without this an empty recording would pass the next check as well.
  expect(proxy.traffic).toContain('payload')
  expect(heard()).toEqual([])

  // The same without encryption, to prove that the traffic would show them.
  const key = g.encKeyServer
  g.encKeyServer = ''
  // Drops the responses cached in memory, so that the holdings are requested again and show up in
  // the traffic.
  g.User.cacheurl.clear()
  await logIn()
  await t.placeOrder(draft())
  await t.getHoldingsDataForWatchList()
  expect(heard()).toEqual(words)
  g.encKeyServer = key
})

test('without a network the app starts with the data stored by the last start', async () => {
  // Taken out before `kill`, because `settings` itself loses these values with the memory.
  const { loginApiKey, contentServer } = settings
  const text = g.dMsgMaster.getItem('APP03')
  kill()
  // Proves that the memory is empty, so that the values found later can only come from the
  // database.
  expect([settings.loginApiKey, g.dMsgMaster.getItem('APP03')]).toEqual(['', null])
  proxy.cut()
  expect(await AppInitService.initializeAppUsingSqlite()).toBe(true)
  expect(settings).toMatchObject({ loginApiKey, contentServer })
  expect(text && g.dMsgMaster.getItem('APP03')).toBe(text)
  const lists = await AppsyncDbService.getWatchListGlobalProfiles()
  expect(lists.map(({ sWatchListName }) => sWatchListName)).toContain('NIFTY 50')
})

/** All user data on the device, in memory and in the database. */
async function everythingKept() {
  // The names come from a fresh `SessionState` and the values from `g`, so a field added to the
  // class is searched without a change here.
  const memory = Object.keys(new SessionState()).map((name) => g[name as keyof SessionState])
  const tables = ['watchlist', 'userpref', 'interceptor'].map((name) => SqliteService.getItems(name))
  // JSON would write a Map as `{}` and hide its content from the search; as an array of entries it
  // is written out.
  const withMaps = (_: string, value: unknown) => (value instanceof Map ? [...value] : value)
  return JSON.stringify([memory, await Promise.all(tables)], withMaps)
}

test('the second user of a device sees nothing of the first', async () => {
  await logIn('ZOLT01')
  await AppsyncDbService.saveUpdateUserPreferenceData({ sTheme: 'dark' })
  await AppsyncDbService.signingCognitoForTradingUser()
  // The holdings arrive after the sign-in call has returned, so the test waits for them before it
  // looks at what is kept.
  await vi.waitFor(() => expect(g.User.Holding).not.toEqual([]))
  // A broker may have responses cached across restarts, and this address does not name its user.
  for (const route of g.cacheRoutes) route.type = 'db'
  expect((await t.getNetPositionAll(0)).data).not.toEqual([])
  // The response is stored without the caller waiting for it, so the table is polled.
  await vi.waitFor(async () =>
    expect(JSON.stringify(await SqliteService.getItems('interceptor'))).toContain('positions'),
  )
  // Shows that the search finds the first user's data while it is there. The JSON has no raw line
  // breaks, so `.*` can span all of it.
  expect(await everythingKept()).toMatch(/ZOLT01.*Asha Rao/)

  kill()
  await AppInitService.initializeAppUsingSqlite()
  expect(g.User.savedUserPref?.sUserId).toBe('ZOLT01_1')
  // The first user's positions are back in memory before the second signs in, so the empty result
  // below is not owed to an empty cache.
  expect([...g.User.cacheurl.keys()].join()).toContain('positions')
  await logIn('ZOLT02')
  expect((await t.getNetPositionAll(0)).data).toEqual([])
  expect(await everythingKept()).not.toMatch(/ZOLT01|Asha/)

  // What the second user saves goes to their own account.
  expect(await AppsyncDbService.saveUpdateUserPreferenceData({ sTheme: 'light' })).toBe(true)
  kill()
  await AppInitService.initializeAppUsingSqlite()
  await logIn('ZOLT01')
  // Still the first user's value: the "light" saved in between did not overwrite it.
  expect(g.User.savedUserPref?.sTheme).toBe('dark')
})

test('after the gateway has changed its key, the next start encrypts again', async () => {
  await cause('new-key')
  g.encKeyServer = ''
  // The result is the text 'true', not a boolean.
  expect(await PreHandShake()).toBe('true')
  // Emptied after the handshake, so that only the sign-in is judged.
  proxy.traffic = ''
  await logIn()
  expect(proxy.traffic).toContain('payload')
  expect(proxy.traffic).not.toContain('Practice@1')
})

test('a scrip can be added to a list changed on another device; a list deleted there is removed', async () => {
  const { saveWatchListProfileScrips: save, getWatchListProfiles, deleteWatchList } = AppsyncDbService
  // Both entries carry the same token and differ only in their segment, so the segment has to
  // count when scrips are compared.
  const reliance = (nMarketSegmentId: number) => [
    { nMarketSegmentId, nToken: '2885', nSequenceNo: 1, sSettings: null },
  ]
  await logIn('ZOLT02')
  const wanted = {
    sWatchListName: 'MINE',
    bIsPrivate: true,
    bIsDefault: false,
    sCreatedBy: 'ZOLT02_1',
    nTenantId: '1',
  }
  expect(await save(wanted, [])).toBe(true)
  const list = g.userSelectedWatchlist!
  const [old] = await getWatchListProfiles()
  // This device acts as the other one, and then restores its earlier state.
  const forget = () => g.User.watchlistProfile.set(old!.id, old!)
  await save(list, reliance(1))
  forget()
  // Only segment 8 is handed in, on top of a stale copy, yet both scrips must be there afterwards:
  // the save has to build on the broker's list, not on the local one.
  expect(await save(list, reliance(8))).toBe(true)
  expect(await AppsyncDbService.getWatchListScrips(old!.id)).toMatchObject([
    { nMarketSegmentId: 1 },
    { nMarketSegmentId: 8 },
  ])

  expect(await deleteWatchList(list)).toBe(true)
  // The deleted list is back on this device only, and the sync below has to remove it.
  forget()
  await SqliteService.flushTimestamp()
  await AppsyncDbService.signingCognitoForTradingUser()
  expect(await getWatchListProfiles()).toEqual([])
})

test('errors and usage reach the broker, without the token of the session', async () => {
  await logIn()
  Object.assign(g, { writeLogs: 1, writeAnalytics: 1 })
  // The session id is put into the message on purpose, and must arrive as "(token)".
  logError('FundsPage', 'onCreate', new Error(`refused for ${g.User.sessionId}`))
  g.logManager.writeUserAnalytics('FUNDS', '', 'VISIT')
  await g.logManager.CheckAndWritingAnalytics()
  // Asks the broker at its own port, past the proxy.
  const reported = async () => (await fetch(`http://127.0.0.1:${port}/control/log`)).text()
  await expect
    .poll(reported, { timeout: 20_000 })
    .toMatch(/FundsPage.*refused for \(token\).*"PName":"FUNDS"/)
  // Checked after the poll, since an empty log would pass too.
  expect(await reported()).not.toContain(g.User.sessionId)
})
