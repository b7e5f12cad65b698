import type { CacheEntry } from '@/core/records'
import { g, type TableDescriptor } from '@/core/state'
import type { SqlValue } from '@/platform/database/sqlite'
import { native, openDatabase } from './connections'
import { flushTimestamp } from './sync-times'
import { openTable, quoted } from './tables'
import { getValues } from './values'

export type StatementKey = 'delete' | 'deleteTenantWatchlist' | 'deleteUserWatchlist'

/** At the very first start the configuration comes before the server has described any table to keep it in. */
const canWrite = () => native && g.sqliteMaster.length > 0

/** Every row of a table of the app's database; none when the table is missing. */
export async function getItems<Row = Record<string, SqlValue>>(table: string): Promise<Row[]> {
  try {
    const database = await openDatabase()
    if (!(await database.hasTable(table))) return []
    return await database.query<Row>(`SELECT * FROM ${quoted(table)}`)
  } catch (error) {
    console.error('Error: getItems() >', error)
    return []
  }
}

/** What all rows have that the gateway keeps in step with the phone. */
export interface SyncedRow {
  id: string
  /** The gateway writes it as 1, "1" or true. */
  _deleted?: boolean | number | string
  _lastChangedAt?: number
}

export const isDeleted = ({ _deleted }: Pick<SyncedRow, '_deleted'>) => Number(_deleted) === 1

/**
 * Writes synced rows. `previousTime` is the time up to which the table held the gateway's rows before: with 0 the
 * rows are all there are, and the statement named by the key first removes what they replace. False on failure.
 */
export async function insertItems(
  table: string,
  rows: readonly SyncedRow[],
  key: StatementKey,
  previousTime: number | string,
) {
  if (!canWrite()) return false
  try {
    const { info, database } = await openTable(table)
    const values = await getValues(
      database,
      info,
      rows.filter((row) => !isDeleted(row)),
    )
    const clear = Number(previousTime) === 0 ? [{ sql: statementOf(info, key) }] : []
    return await database.transaction([...clear, { sql: info.insert, rows: values }])
  } catch (error) {
    console.error('Error: insertItems() >', error)
    await flushTimestamp()
    return false
  }
}

/** Always true: a row that could not be removed makes the next sync a full one. */
export async function deleteItem(table: string, id: string, key: StatementKey) {
  if (!canWrite()) return true
  try {
    const { info, database } = await openTable(table)
    await database.run(forOneRow(statementOf(info, key), 'id'), [id])
  } catch (error) {
    console.error('Error: deleteItem() >', error)
    await flushTimestamp()
  }
  return true
}

/** Keeps the first of the entries. */
export async function insertCacheItems(table: string, entries: readonly CacheEntry[]) {
  if (!canWrite()) return false
  try {
    const { info, database } = await openTable(table)
    return await database.run(info.insert, (await getValues(database, info, entries.slice(0, 1)))[0])
  } catch (error) {
    console.error('insertCacheItems >', error)
    return false
  }
}

/** Removes the row of the entry's address, or every row without one. */
export async function removeCacheItems(table: string, entry?: Pick<CacheEntry, 'url'>) {
  if (!canWrite()) return false
  try {
    const { info, database } = await openTable(table)
    const sql = statementOf(info, 'delete')
    const removed = entry?.url
      ? await database.run(forOneRow(sql, 'url'), [entry.url])
      : await database.run(sql)
    console.warn('removeCacheItems:', removed)
    return removed
  } catch (error) {
    console.error('insertCacheItems >', error)
    return false
  }
}

function statementOf(info: TableDescriptor, key: StatementKey) {
  const statement = info[key]
  if (typeof statement !== 'string') throw new Error(`The table ${info.table} has no statement ${key}`)
  return statement
}

/** The server's delete statement, restricted to one row. It may have a condition already. */
function forOneRow(statement: string, column: 'id' | 'url') {
  const sql = statement.trim().replace(/;$/, '')
  const [, head, condition] = /^(.*?)\sWHERE\s(.*)$/is.exec(sql) ?? [undefined, sql, undefined]
  return condition ? `${head} WHERE (${condition}) AND ${column} = ?` : `${head} WHERE ${column} = ?`
}
