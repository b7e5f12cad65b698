import { beforeEach, expect, test, vi } from 'vitest'
import { g } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import { SqliteService } from '.'
import { describedTables } from './testing/described-tables'

const row = (id: string, more = {}) => ({ id, sParamName: `KEY${id}`, sParamValue: 'ON', ...more })
const idsIn = async (table: string) => (await SqliteService.getItems(table)).map(({ id }) => id)

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.spyOn(console, 'error').mockImplementation(() => {})
  g.sqliteMaster = describedTables()
  await SqliteService.initializePlugin()
  await SqliteService.createTables()
  for (const { table } of g.sqliteMaster)
    await (await SqliteService.openDatabase()).run(`DELETE FROM ${table}`)
})

test('the first start makes all tables, the next none, and a new version remakes its own alone', async () => {
  const database = await SqliteService.openDatabase()
  for (const { table, drop } of g.sqliteMaster) {
    await database.execute(drop)
    await LocalStorageService.remove(table)
  }
  await SqliteService.createTables()
  for (const { table } of g.sqliteMaster) expect(await database.hasTable(table)).toBe(true)

  await SqliteService.insertItems('appinfos', [row('1')], 'delete', 0)
  await SqliteService.insertItems('msginfos', [{ id: '1' }], 'delete', 0)
  g.sqliteMaster = describedTables().map((info) => ({
    ...info,
    tableVer: info.table === 'appinfos' ? 2 : '1',
  }))
  expect(await SqliteService.createTables()).toContain('Table Already Exists: msginfos')
  expect(await idsIn('appinfos')).toEqual([])
  expect(await idsIn('msginfos')).toEqual(['1'])
  await LocalStorageService.setItem('appinfos', 1)
})

test('start-up finds the tables described by the last start', async () => {
  await LocalStorageService.setItem('SQLITEMASTER', describedTables())
  g.sqliteMaster = []
  await SqliteService.seedDatabase()
  expect(await SqliteService.insertItems('appinfos', [row('1')], 'delete', 0)).not.toBe(false)
})

test('a full sync replaces the rows, a later one adds and renews, deleted rows stay out', async () => {
  await SqliteService.insertItems('appinfos', [row('old')], 'delete', 0)
  const rows = [
    row('1'),
    row('2', { _deleted: true }),
    row('3', { _deleted: '1' }),
    row('4', { _deleted: 0 }),
  ]
  await SqliteService.insertItems('appinfos', rows, 'delete', '0')
  expect(await idsIn('appinfos')).toEqual(['1', '4'])
  await SqliteService.insertItems('appinfos', [row('1', { sParamValue: 'OFF' }), row('5')], 'delete', 17)
  expect(await SqliteService.getItems('appinfos')).toMatchObject([
    { id: '4' },
    { id: '1', sParamValue: 'OFF' },
    { id: '5' },
  ])
})

test('a full sync that leaves no rows empties the table and is no failure', async () => {
  await SqliteService.storeSyncTime('appInfoAt', 17)
  await SqliteService.insertItems('appinfos', [row('1')], 'delete', 0)
  const written = await SqliteService.insertItems('appinfos', [row('1', { _deleted: 1 })], 'delete', 0)
  expect(written).not.toBe(false)
  expect(await idsIn('appinfos')).toEqual([])
  expect(await SqliteService.readSyncTime('appInfoAt')).toBe(17)
})

test('rows that can not be written make the next sync of everything a full one', async () => {
  await SqliteService.storeSyncTime('appInfoAt', 17)
  expect(await SqliteService.insertItems('unheard', [row('1')], 'delete', 0)).toBe(false)
  expect(await SqliteService.readSyncTime('appInfoAt')).toBe(0)
})

test("one list is deleted only where it is the user's own, whatever its id", async () => {
  const lists = [
    { id: 'own', sUserId: 'A_1' },
    { id: 'other', sUserId: 'A_1' },
    { id: 'broker', sUserId: 'CHIEF' },
  ]
  await SqliteService.insertItems('watchlist', lists, 'deleteUserWatchlist', 0)
  await SqliteService.deleteItem('watchlist', 'own', 'deleteUserWatchlist')
  await SqliteService.deleteItem('watchlist', 'broker', 'deleteUserWatchlist')
  await SqliteService.deleteItem('watchlist', "x' OR '1' = '1", 'deleteUserWatchlist')
  expect(await idsIn('watchlist')).toEqual(['other', 'broker'])
})

test('a kept reply is stored as text under its address, and removed alone or with all', async () => {
  const entry = (url: string) => ({
    url,
    ttl: 5,
    unit: 'm' as const,
    flushId: '1',
    type: 'db',
    cachedTime: new Date(0),
    response: { status: 200, statusText: 'OK', url, body: { rows: [1] } },
  })
  for (const url of ['a', 'a', 'b', 'c']) await SqliteService.insertCacheItems('interceptor', [entry(url)])
  const rows = await SqliteService.getItems('interceptor')
  expect(rows.map(({ url }) => url)).toEqual(['a', 'b', 'c'])
  expect(JSON.parse(String(rows[0]?.response))).toEqual(entry('a').response)
  expect(rows[0]).toMatchObject({ cachedTime: '1970-01-01T00:00:00.000Z', ttl: 5 })

  await SqliteService.removeCacheItems('interceptor', { url: 'b' })
  expect(await SqliteService.getItems('interceptor')).toHaveLength(2)
  await SqliteService.removeCacheItems('interceptor')
  expect(await SqliteService.getItems('interceptor')).toEqual([])
})

test('a write that finds its table missing makes it, also when two come at once', async () => {
  await (await SqliteService.openDatabase()).execute('DROP TABLE appinfos')
  await Promise.all(['1', '2'].map((id) => SqliteService.insertItems('appinfos', [row(id)], 'delete', 17)))
  expect(await idsIn('appinfos')).toEqual(['1', '2'])
})

test('the diagnostics screen gets the number of rows', async () => {
  await SqliteService.insertItems('appinfos', [row('1'), row('2')], 'delete', 0)
  expect(await SqliteService.getSqliteMetrics('APPSYNC')).toMatchObject({
    appinfo: [{ doc_count: 2 }],
    watchlist: [{ doc_count: 0 }],
  })
})
