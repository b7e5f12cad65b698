import { zipSync } from 'fflate'
import initSqlJs from 'sql.js'
import { afterEach, expect, test, vi } from 'vitest'
import { fileStore, type FileStore } from '../files/file-store'
import { http } from '../http'
import { sqlite } from './sqlite'
import { statementsOf } from './sqlite-script'

// Every caller gets the same files, so that a test can damage them.
vi.mock('../files/file-store', async (original) => {
  const files = (await original<{ fileStore: (box: string) => FileStore }>()).fileStore('databases')
  return { fileStore: () => files }
})
afterEach(() => vi.restoreAllMocks())

test.each([
  ['a; b ;; c', ['a', 'b', 'c']],
  [
    "INSERT INTO t VALUES('x;y''; z'); SELECT [a;b], \"c;d\"",
    ["INSERT INTO t VALUES('x;y''; z')", 'SELECT [a;b], "c;d"'],
  ],
  ['a -- b; c\n; /* d; */ e', ['a', 'e']],
  [
    'CREATE TRIGGER g AFTER INSERT ON t BEGIN UPDATE t SET a = CASE WHEN a THEN 1 END; DELETE FROM u; END; b',
    [
      'CREATE TRIGGER g AFTER INSERT ON t BEGIN UPDATE t SET a = CASE WHEN a THEN 1 END; DELETE FROM u; END',
      'b',
    ],
  ],
])('the script %j has the statements %j', (script, statements) => {
  expect(statementsOf(script)).toEqual(statements)
})

test('a set of statements is done whole or not at all', async () => {
  const db = await sqlite.open('set.db')
  await db.execute('CREATE TABLE t(a UNIQUE, b)')
  expect(
    await db.transaction([
      {
        sql: 'INSERT INTO t VALUES(?, ?)',
        rows: [
          [1, true],
          ["x'; --", undefined],
        ],
      },
    ]),
  ).toBe(2)

  const clash = db.transaction([
    { sql: 'DELETE FROM t' },
    { sql: 'INSERT INTO t(a) VALUES(?)', rows: [[5], [5]] },
  ])
  await expect(clash).rejects.toMatchObject({
    name: 'PlatformError',
    message: expect.stringContaining('UNIQUE'),
  })
  expect(await db.query('SELECT * FROM t')).toEqual([
    { a: 1, b: 1 },
    { a: "x'; --", b: null },
  ])
})

test('what was written just before closing is there when the database is opened at once', async () => {
  const db = await sqlite.open('again.db')
  await db.execute('CREATE TABLE t(a)')
  const writing = Promise.all([1, 2, 3].map((a) => db.run('INSERT INTO t VALUES(?)', [a])))
  const closing = db.close()
  const again = await sqlite.open('again.db')
  expect(await again.query('SELECT count(*) AS n FROM t')).toEqual([{ n: 3 }])
  await Promise.all([writing, closing])
  await expect(db.query('SELECT 1')).rejects.toMatchObject({ kind: 'missing' })
})

test('a damaged database is made anew, whether it is noticed at once or later', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { Database } = await initSqlJs()
  const made = new Database()
  made.run('CREATE TABLE t(a); INSERT INTO t VALUES(zeroblob(50000))')
  const [whole, files] = [made.export(), fileStore('databases')]
  await files.write(
    'damaged.db',
    whole.map((byte, at) => (at < 5000 ? 0 : byte)),
  )
  const db = await sqlite.open('damaged.db')
  expect(await db.hasTable('t')).toBe(false)
  await db.close()

  await files.write(
    'damaged.db',
    whole.map((byte, at) => (at < 5000 ? byte : 255)),
  )
  await expect((await sqlite.open('damaged.db')).query('SELECT a FROM t')).rejects.toThrow('malformed')
  expect(await (await sqlite.open('damaged.db')).hasTable('t')).toBe(false)
})

test('a search that SQLite does not understand is no damage', async () => {
  const db = await sqlite.open('search.db')
  await db.execute('CREATE VIRTUAL TABLE t USING fts4(a)')
  await expect(db.query('SELECT a FROM t WHERE t MATCH ?', ['"('])).rejects.toThrow('malformed')
  expect(await db.hasTable('t')).toBe(true)
})

test('a sound download takes the place of the old database, a damaged one does not', async () => {
  const { Database } = await initSqlJs()
  const made = new Database()
  made.run('CREATE TABLE scripmaster(name); INSERT INTO scripmaster VALUES(zeroblob(50000))')
  const bytes = made.export()
  const serve = (body: Uint8Array, status = 200) =>
    vi.spyOn(http, 'request').mockResolvedValue({
      url: '',
      statusText: '',
      headers: {},
      status,
      ok: status === 200,
      body,
    })

  serve(zipSync({ 'SM.db': bytes }))
  await sqlite.install('SM.db', '/SM.zip')
  for (const [body, status] of [
    [new TextEncoder().encode('<html>'), 200],
    [new TextEncoder().encode('<html>'), 404],
    [zipSync({ 'SM.db': bytes.subarray(0, 20_000) }), 200],
    [zipSync({ 'SM.db': new Database().export() }), 200],
    [zipSync({ 'readme.txt': new Uint8Array(9) }), 200],
  ] as const) {
    serve(body, status)
    await expect(sqlite.install('SM.db', '/SM.zip')).rejects.toMatchObject({ name: 'PlatformError' })
  }
  expect(await (await sqlite.open('SM.db')).query('SELECT length(name) AS n FROM scripmaster')).toEqual([
    { n: 50000 },
  ])
})
