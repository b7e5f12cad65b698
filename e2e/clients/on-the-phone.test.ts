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
import { layLine } from './line'
import { draft } from './order-drafts'

const line = await layLine(port)
useServer(line.address)

/** What the app holds in memory is gone; what it has put into the phone's database is still there. */
function kill() {
  g.ClearGlobalObjects()
  g.dConfigMaster.Clear()
  g.dMsgMaster.Clear()
}

beforeAll(async () => {
  await cause('reset')
  // The scrip master has tests of its own.
  await cause('setting', { key: 'APP_SQLITE_DB', value: 'false' })
  await openDatabase()
  await configure()
  await loadDescriptor()
})
beforeEach(() => line.mend())

test('who listens on the line learns neither password nor orders nor holdings', async () => {
  const words = ['Practice@1', 'Asha Rao', 'order_type', 'sAllAvailable']
  const heard = () => words.filter((word) => line.overheard.includes(word))
  line.overheard = ''
  await logIn()
  expect((await t.placeOrder(draft())).status).toBe('success')
  expect((await t.getHoldingsDataForWatchList()).data).not.toEqual([])
  expect(line.overheard).toContain('payload')
  expect(heard()).toEqual([])

  // The same in the clear, to be sure that there was something to hear.
  const key = g.encKeyServer
  g.encKeyServer = ''
  g.User.cacheurl.clear()
  await logIn()
  await t.placeOrder(draft())
  await t.getHoldingsDataForWatchList()
  expect(heard()).toEqual(words)
  g.encKeyServer = key
})

test('without a network the app starts on what the last start has left', async () => {
  const { loginApiKey, contentServer } = settings
  const text = g.dMsgMaster.getItem('APP03')
  kill()
  expect([settings.loginApiKey, g.dMsgMaster.getItem('APP03')]).toEqual(['', null])
  line.cut()
  expect(await AppInitService.initializeAppUsingSqlite()).toBe(true)
  expect(settings).toMatchObject({ loginApiKey, contentServer })
  expect(text && g.dMsgMaster.getItem('APP03')).toBe(text)
  const lists = await AppsyncDbService.getWatchListGlobalProfiles()
  expect(lists.map(({ sWatchListName }) => sWatchListName)).toContain('NIFTY 50')
})

/** All that the phone holds of clients, in memory and in its database. */
async function everythingKept() {
  const memory = Object.keys(new SessionState()).map((name) => g[name as keyof SessionState])
  const tables = ['watchlist', 'userpref', 'interceptor'].map((name) => SqliteService.getItems(name))
  const withMaps = (_: string, value: unknown) => (value instanceof Map ? [...value] : value)
  return JSON.stringify([memory, await Promise.all(tables)], withMaps)
}

test('the second client on a phone gets nothing of the first', async () => {
  await logIn('ZOLT01')
  await AppsyncDbService.saveUpdateUserPreferenceData({ sTheme: 'dark' })
  await AppsyncDbService.signingCognitoForTradingUser()
  await vi.waitFor(() => expect(g.User.Holding).not.toEqual([]))
  // A broker may let replies be kept over a restart, and the address of this one does not say whose it is.
  for (const route of g.cacheRoutes) route.type = 'db'
  expect((await t.getNetPositionAll(0)).data).not.toEqual([])
  await vi.waitFor(async () =>
    expect(JSON.stringify(await SqliteService.getItems('interceptor'))).toContain('positions'),
  )
  expect(await everythingKept()).toMatch(/ZOLT01.*Asha Rao/)

  kill()
  await AppInitService.initializeAppUsingSqlite()
  expect(g.User.savedUserPref?.sUserId).toBe('ZOLT01_1')
  expect([...g.User.cacheurl.keys()].join()).toContain('positions')
  await logIn('ZOLT02')
  expect((await t.getNetPositionAll(0)).data).toEqual([])
  expect(await everythingKept()).not.toMatch(/ZOLT01|Asha/)

  // What he saves is his own.
  expect(await AppsyncDbService.saveUpdateUserPreferenceData({ sTheme: 'light' })).toBe(true)
  kill()
  await AppInitService.initializeAppUsingSqlite()
  await logIn('ZOLT01')
  expect(g.User.savedUserPref?.sTheme).toBe('dark')
})

test('after the gateway has changed its key, the next start encrypts again', async () => {
  await cause('new-key')
  g.encKeyServer = ''
  expect(await PreHandShake()).toBe('true')
  line.overheard = ''
  await logIn()
  expect(line.overheard).toContain('payload')
  expect(line.overheard).not.toContain('Practice@1')
})

test('a list that another phone has changed takes a scrip all the same; one that it has deleted goes', async () => {
  const { saveWatchListProfileScrips: save, getWatchListProfiles, deleteWatchList } = AppsyncDbService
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
  // This phone plays the other one, and then forgets what it has done.
  const forget = () => g.User.watchlistProfile.set(old!.id, old!)
  await save(list, reliance(1))
  forget()
  expect(await save(list, reliance(8))).toBe(true)
  expect(await AppsyncDbService.getWatchListScrips(old!.id)).toMatchObject([
    { nMarketSegmentId: 1 },
    { nMarketSegmentId: 8 },
  ])

  expect(await deleteWatchList(list)).toBe(true)
  forget()
  await SqliteService.flushTimestamp()
  await AppsyncDbService.signingCognitoForTradingUser()
  expect(await getWatchListProfiles()).toEqual([])
})

test('errors and usage reach the broker, without the token of the session', async () => {
  await logIn()
  Object.assign(g, { writeLogs: 1, writeAnalytics: 1 })
  logError('FundsPage', 'onCreate', new Error(`refused for ${g.User.sessionId}`))
  g.logManager.writeUserAnalytics('FUNDS', '', 'VISIT')
  await g.logManager.CheckAndWritingAnalytics()
  const reported = async () => (await fetch(`http://127.0.0.1:${port}/control/log`)).text()
  await expect
    .poll(reported, { timeout: 20_000 })
    .toMatch(/FundsPage.*refused for \(token\).*"PName":"FUNDS"/)
  expect(await reported()).not.toContain(g.User.sessionId)
})
