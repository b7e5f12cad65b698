import { PlatformError } from '../error'
import { plugin } from '../plugin'
import type { SqliteDriver } from './sqlite'

const load = () => import('@capacitor-community/sqlite')
const loadFiles = () => import('@capacitor/filesystem')
/** The plugin adds an ending of its own to the file name. */
const shortName = (name: string) => name.replace(/\.db$/, '')

/** A connection that is not open yet. */
const connect = (name: string) =>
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
  })

/** The address of the database's file, which may be damaged or missing. */
async function fileOf(name: string) {
  await connect(name)
  const { url = '' } = await plugin(load, ({ CapacitorSQLite }) =>
    CapacitorSQLite.getUrl({ database: shortName(name), readonly: false }),
  )
  await phoneDriver.close(name)
  // Up to Android 12 it would need a permission if it didn't lead through the app's folder for files.
  return url.replace('/databases/', '/files/../databases/')
}

const removeFile = (path: string) => plugin(loadFiles, ({ Filesystem }) => Filesystem.deleteFile({ path }))

/** Replaces `to`. Without a file `from` nothing happens: iOS would remove `to` before it notices. */
const moveFile = (from: string, to: string) =>
  plugin(loadFiles, async ({ Filesystem }) => {
    await Filesystem.stat({ path: from })
    await Filesystem.rename({ from, to })
  }).catch(() => undefined)

export const phoneDriver: SqliteDriver = {
  sharesThread: true,

  async open(name) {
    await connect(name)
    await plugin(load, ({ CapacitorSQLite }) =>
      CapacitorSQLite.open({ database: shortName(name), readonly: false }),
    )
    // Not every damaged file is noticed before it is read.
    await phoneDriver.query(name, 'SELECT 1 FROM sqlite_master LIMIT 1', [])
  },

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

  remove: async (name) => removeFile(await fileOf(name)),

  async install(name, url) {
    const file = await fileOf(name)
    const kept = `${file}.kept`
    // On iOS the plugin doesn't unzip over what an attempt that was cut off has left.
    await plugin(loadFiles, ({ Filesystem, Directory }) =>
      Filesystem.deleteFile({ path: name, directory: Directory.Temporary }),
    ).catch(() => undefined)
    // The plugin replaces the old file unchecked, so that one stands aside until the new one has proved sound. A copy
    // could take the room that the download needs. If the app was ended meanwhile, the old one still lies there: it
    // comes back first, in place of whatever has not been checked.
    await moveFile(kept, file)
    await moveFile(file, kept)
    try {
      await plugin(load, ({ CapacitorSQLite }) =>
        CapacitorSQLite.getFromHTTPRequest({ url, overwrite: true }),
      )
      await check(name).catch(async (cause) => {
        await removeFile(file)
        throw new PlatformError('unreadable', `The downloaded ${name} is damaged or empty`, { cause })
      })
    } catch (error) {
      await moveFile(kept, file)
      throw error
    }
    await removeFile(kept).catch(() => undefined)
  },
}

async function check(name: string) {
  try {
    await phoneDriver.open(name)
    const [found] = await phoneDriver.query(name, 'PRAGMA quick_check(1)', [])
    const tables = await phoneDriver.query(name, 'SELECT 1 FROM sqlite_master LIMIT 1', [])
    if (Object.values(Object(found)).join() !== 'ok' || tables.length === 0)
      throw new Error('damaged or empty')
  } finally {
    await phoneDriver.close(name).catch(() => undefined)
  }
}
