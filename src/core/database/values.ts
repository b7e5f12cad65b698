import type { TableDescriptor } from '@/core/state'
import type { Bindable, Database } from '@/platform/database/sqlite'
import { quoted } from './tables'

/** The records as lists of values, in the order in which the table's insert statement takes them. */
export async function getValues(database: Database, info: TableDescriptor, rows: readonly object[]) {
  const columns = namedColumns(info.insert) ?? (await tableColumns(database, info.table))
  return rows.map((row) => columns.map((column) => bindable((row as Record<string, unknown>)[column])))
}

/** "INSERT INTO t (id, "name") VALUES …" names its columns; without a list the table's own order holds. */
function namedColumns(insert: string) {
  const list = /\(([^()]*)\)\s*VALUES\b/i.exec(insert)?.[1]
  return list?.split(',').map((name) => name.replace(/["'`[\]]/g, '').trim())
}

async function tableColumns(database: Database, table: string) {
  const columns = await database.query<{ name: string }>(`PRAGMA table_info(${quoted(table)})`)
  return columns.map(({ name }) => name)
}

function bindable(value: unknown): Bindable {
  if (value instanceof Date) return value.toISOString()
  return typeof value === 'object' && value !== null ? JSON.stringify(value) : (value as Bindable)
}
