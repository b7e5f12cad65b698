import { g, type TableDescriptor } from '@/core/state'
import { LocalStorageService } from '@/core/storage'
import type { Database } from '@/platform/database/sqlite'
import { openDatabase } from './connections'

/** The server's description of a table: its version and its statements. */
export function getTableInfo(table: string): TableDescriptor {
  const found = g.sqliteMaster.find((entry) => entry.table === table)
  if (!found) throw new Error(`The server has described no table ${table}`)
  return found
}

/** Table names go into statements, so they have to be plain names. */
export function quoted(name: string) {
  if (!/^\w+$/.test(name)) throw new Error(`${name} is no name of a table`)
  return `"${name}"`
}

/** Opens the app's database and makes sure that the table is there. */
export async function openTable(table: string) {
  const info = getTableInfo(table)
  const database = await openDatabase()
  if (!(await database.hasTable(table))) await create(database, info)
  return { info, database }
}

/** The phone keeps the version of each table as it was made, under the table's name. */
async function create(database: Database, { table, tableVer, create }: TableDescriptor) {
  await LocalStorageService.setItem(table, tableVer)
  try {
    return await database.execute(create)
  } catch (error) {
    // Two writes may find the table missing at once; then the other one has made it.
    if (!(await database.hasTable(table))) throw error
  }
}

/** Prepares the tables once the store is ready, by the description that the last start has left. */
export async function seedDatabase() {
  if (!g.sqliteMaster.length) {
    const stored = await LocalStorageService.getItem<TableDescriptor[]>('SQLITEMASTER')
    if (Array.isArray(stored)) g.sqliteMaster = stored
  }
  await createTables()
}

/** A table whose version has changed on the server is made anew and loses its rows. */
export async function createTables() {
  try {
    return await Promise.all(g.sqliteMaster.map(createTable))
  } catch (error) {
    console.error('Error: createTables() >', error)
    return error
  }
}

async function createTable(info: TableDescriptor) {
  const { table, tableVer, drop } = info
  const database = await openDatabase()
  const stored = await LocalStorageService.getItem<string | number>(table)
  let exists = await database.hasTable(table)
  if (exists && String(stored) !== String(tableVer)) {
    await database.execute(drop)
    console.warn('TABLE DROP: ', table, tableVer, stored)
    exists = false
  }
  if (exists) return `Table Already Exists: ${table}`
  return create(database, info)
}
