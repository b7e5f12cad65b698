import { expect, test } from 'vitest'
import { sqlite } from './sqlite'

test('smoke', async () => {
  const db = await sqlite.open('a.db')
  await db.execute(
    "CREATE TABLE t(a, b); CREATE VIRTUAL TABLE f USING fts4(x); INSERT INTO f VALUES('hello; world')",
  )
  expect(
    await db.transaction([
      {
        sql: 'INSERT INTO t VALUES(?,?)',
        rows: [
          [1, 'x'],
          [true, undefined],
        ],
      },
    ]),
  ).toBe(2)
  expect(await db.query('SELECT a, b FROM t')).toEqual([
    { a: 1, b: 'x' },
    { a: 1, b: null },
  ])
  expect(await db.query("SELECT * FROM f WHERE f MATCH 'wor*'")).toHaveLength(1)
  await expect(db.transaction([{ sql: 'DELETE FROM t' }, { sql: 'nonsense' }])).rejects.toMatchObject({
    name: 'PlatformError',
  })
  expect(await db.query('SELECT count(*) n FROM t')).toEqual([{ n: 2 }])
  await db.close()
  const again = await sqlite.open('a.db')
  expect(await again.hasTable('t')).toBe(true)
})
