import { PlatformError } from './error'
import { plugin } from './plugin'
import type { SqliteDriver } from './sqlite'

const load = () => import('@capacitor-community/sqlite')
/** The plugin adds an ending of its own to the file name. */
const shortName = (name: string) => name.replace(/\.db$/, '')

export const phoneDriver: SqliteDriver = {
  open: (name) =>
    plugin(load, async ({ CapacitorSQLite }) => {
      const database = shortName(name)
      // The web view may have been reloaded while the native side kept its connection.
      await CapacitorSQLite.closeConnection({ database, readonly: false }).catch(() => undefined)
      await CapacitorSQLite.createConnection({
        database,
        encrypted: false,
        mode: 'no-encryption',
        version: 1,
        readonly: false,
      })
      await CapacitorSQLite.open({ database, readonly: false })
    }),

  query: (name, statement, values) =>
    plugin(load, async ({ CapacitorSQLite }) => {
      const found = await CapacitorSQLite.query({
        database: shortName(name),
        statement,
        values,
        readonly: false,
        isSQL92: true,
      })
      const rows = found.values ?? []
      // On iOS the first record only names the columns.
      return rows[0] && 'ios_columns' in rows[0] ? rows.slice(1) : rows
    }),

  transaction: (name, statements) =>
    plugin(load, async ({ CapacitorSQLite }) => {
      // One entry per row: given a list of rows, the plugin would write the values into the statement's text.
      const set = statements.flatMap(({ sql, rows }) => rows.map((values) => ({ statement: sql, values })))
      if (set.length === 0) return 0
      const done = await CapacitorSQLite.executeSet({
        database: shortName(name),
        set,
        transaction: true,
        readonly: false,
        returnMode: 'no',
        isSQL92: true,
      })
      return done.changes?.changes ?? 0
    }),

  close: (name) =>
    plugin(load, ({ CapacitorSQLite }) =>
      CapacitorSQLite.closeConnection({ database: shortName(name), readonly: false }),
    ),

  exists: (name) =>
    plugin(load, async ({ CapacitorSQLite }) => {
      const { result } = await CapacitorSQLite.isDatabase({ database: shortName(name) })
      return result === true
    }),

  async install(name, url) {
    // Downloads and unzips into the cache first, so a broken download leaves the old file alone.
    await plugin(load, ({ CapacitorSQLite }) => CapacitorSQLite.getFromHTTPRequest({ url, overwrite: true }))
    try {
      await phoneDriver.open(name)
      const [check] = await phoneDriver.query(name, 'PRAGMA quick_check(1)', [])
      const tables = await phoneDriver.query(name, 'SELECT 1 FROM sqlite_master LIMIT 1', [])
      if (Object.values(Object(check)).join() !== 'ok' || tables.length === 0)
        throw new Error('damaged or empty')
    } catch (cause) {
      throw new PlatformError('unreadable', `The downloaded ${name} is damaged or empty`, { cause })
    } finally {
      await phoneDriver.close(name).catch(() => undefined)
    }
  },
}
