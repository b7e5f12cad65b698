/*
 * Runs the SQL that phones receive against an SQLite database in memory, which shows that the
 * statements are valid and fit each other. One test takes the descriptor's tables from creation to
 * removal; the other fills the master with a few symbols, builds the search index and queries it.
 */
import initSqlJs from 'sql.js'
import { beforeAll, expect, test } from 'vitest'
import { clock } from '../clock'
import { instruments } from '../market/instruments'
import { descriptor, masterTable, masterValues } from './tables'

beforeAll(() => clock.set('2025-06-27 10:00', true))

test('every table of the descriptor can be made, filled, emptied and dropped', async () => {
  const { Database } = await initSqlJs()
  const database = new Database()
  for (const table of descriptor('20250627-1')) {
    database.run(table.create)
    // Reading the names from the insert statement gives the row one value for each placeholder.
    const columns = /\((.*)\) VALUES/.exec(table.insert)?.[1]?.split(', ') ?? []
    const row = columns.map(() => 1)
    database.run(table.insert, row)
    database.run(table.insert, row)
    // A second row with the same key takes the first one's place.
    expect(database.exec(`SELECT count(*) FROM ${table.table}`)[0]?.values, table.table).toEqual([[1]])
    for (const statement of [
      table.deleteTenantWatchlist,
      table.deleteUserWatchlist,
      table.delete,
      table.drop,
    ])
      if (statement) database.run(statement)
  }
  expect(database.exec('SELECT name FROM sqlite_master')).toEqual([])
})

test('the index that a phone builds finds what people type', async () => {
  const { Database } = await initSqlJs()
  const database = new Database()
  database.run(masterTable.create)
  const rows = ['RELIANCE', 'M&M', 'BANKNIFTY', 'BAJAJ-AUTO'].flatMap((symbol) =>
    instruments.bySymbol(symbol),
  )
  rows.forEach((row, at) => database.run(masterTable.insert, masterValues(row, at)))
  // Phones have FTS4 and rewrite the first of each.
  const build = masterTable.executeAll ?? ''
  // Each replacement hits the first match only. The content_rowid option has to go before rowid is
  // renamed, or the renaming would hit that option instead of the insert's column.
  database.run(build.replace('FTS5', 'FTS4').replace(',content_rowid=id', '').replace('rowid', 'docid'))
  // Several rows may match; the lowest id wins, which is the row inserted first.
  const find = (text: string) =>
    database.exec(
      `SELECT sSymbol, sInstrumentName, nStrikePrice1
       FROM (${masterTable.select} WHERE scripsearch MATCH ?) ORDER BY id LIMIT 1`,
      [text],
    )[0]?.values[0]
  expect(find('reli*')).toEqual(['RELIANCE', 'EQUITIES', ''])
  expect(find('m m*')).toEqual(['M&M', 'EQUITIES', ''])
  expect(find('bajaj auto*')).toEqual(['BAJAJ-AUTO', 'EQUITIES', ''])
  expect(find('reliance opt*')?.[1]).toBe('OPTSTK')
  expect(find('banknifty 48000 ce*')).toEqual(['BANKNIFTY', 'OPTIDX', '48000.00'])
})
