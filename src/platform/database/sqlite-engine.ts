import { unzipSync } from 'fflate'
import type { Database, SqlJsStatic } from 'sql.js'
import { PlatformError } from '../error'
import type { FileStore } from '../files/file-store'
import type { PlainStatement, SqlValue } from './sqlite'

interface OpenFile {
  database: Database
  /** The copy being written now, and the one that waits for it and will hold everything done until it starts. */
  writing: Promise<void>
  next?: Promise<void>
}

/** SQLite as WebAssembly. It works on databases in memory and copies each to `files` after a change. */
export class SqliteEngine {
  private readonly open = new Map<string, Promise<OpenFile>>()
  private readonly closing = new Map<string, Promise<void>>()

  constructor(
    private readonly sql: SqlJsStatic,
    private readonly files: FileStore,
  ) {}

  async exists(name: string) {
    return this.open.has(name) || (await this.files.has(name))
  }

  async query(name: string, sql: string, values: SqlValue[]) {
    const { database } = await this.file(name)
    return rowsOf(database, sql, values)
  }

  async transaction(name: string, statements: PlainStatement[]): Promise<number> {
    const file = await this.file(name)
    const { database } = file
    const before = totalChanges(database)
    database.run('BEGIN')
    try {
      for (const { sql, rows } of statements) runRows(database, sql, rows)
      database.run('COMMIT')
    } catch (error) {
      try {
        database.run('ROLLBACK')
      } catch {
        // Some failures have ended the transaction already.
      }
      throw error
    }
    const changes = totalChanges(database) - before
    await this.save(name, file)
    return changes
  }

  async close(name: string) {
    const open = this.open.get(name)
    if (!open) return this.closing.get(name)
    this.open.delete(name)
    const closed = open
      .then(async (file) => {
        await (file.next ?? file.writing).catch(() => undefined)
        file.database.close()
      })
      .finally(() => this.closing.delete(name))
    this.closing.set(name, closed)
    return closed
  }

  async remove(name: string) {
    await this.close(name)
    await this.files.remove(name)
  }

  /** Takes the database out of the zip and puts it in the place of the old one, if it is sound. */
  async install(name: string, zip: Uint8Array) {
    const bytes = unpacked(name, zip)
    if (!this.isSound(bytes))
      throw new PlatformError('unreadable', `The downloaded ${name} is damaged or empty`)
    await this.close(name)
    await this.files.write(name, bytes)
  }

  private isSound(bytes: Uint8Array) {
    const database = new this.sql.Database(bytes)
    try {
      const tables = rowsOf(database, 'SELECT 1 FROM sqlite_master LIMIT 1', [])
      return tables.length > 0 && rowsOf(database, 'PRAGMA quick_check(1)', [])[0]?.quick_check === 'ok'
    } catch {
      return false
    } finally {
      database.close()
    }
  }

  private file(name: string): Promise<OpenFile> {
    let file = this.open.get(name)
    if (!file) {
      file = Promise.resolve(this.closing.get(name))
        .then(() => this.files.read(name))
        .then((bytes) => ({ database: new this.sql.Database(bytes), writing: Promise.resolve() }))
      this.open.set(name, file)
      file.catch(() => this.open.delete(name))
    }
    return file
  }

  /** Done when a copy made after this call is safe. Changes that come while one is written share the next. */
  private save(name: string, file: OpenFile): Promise<void> {
    file.next ??= file.writing
      .catch(() => undefined)
      .then(() => {
        file.next = undefined
        file.writing = this.files.write(name, file.database.export())
        return file.writing
      })
    return file.next
  }
}

function runRows(database: Database, sql: string, rows: SqlValue[][]) {
  const statement = database.prepare(sql)
  try {
    for (const values of rows) statement.run(values)
  } finally {
    statement.free()
  }
}

function rowsOf(database: Database, sql: string, values: SqlValue[]): Record<string, unknown>[] {
  const statement = database.prepare(sql, values)
  try {
    const columns = statement.getColumnNames()
    const rows = []
    while (statement.step()) {
      const cells = statement.get()
      rows.push(Object.fromEntries(columns.map((column, i) => [column, cells[i]])))
    }
    return rows
  } finally {
    statement.free()
  }
}

const totalChanges = (database: Database) => Number(rowsOf(database, 'SELECT total_changes() AS n', [])[0]?.n)

const signature = 'SQLite format 3\0'

function unpacked(name: string, zip: Uint8Array): Uint8Array {
  let bytes: Uint8Array | undefined
  try {
    const entries = Object.entries(unzipSync(zip, { filter: (entry) => entry.name.endsWith('.db') }))
    bytes = (entries.find(([entry]) => entry === name) ?? entries[0])?.[1]
  } catch (cause) {
    throw new PlatformError('unreadable', `The download of ${name} is no zip file`, { cause })
  }
  const begin = bytes && new TextDecoder('latin1').decode(bytes.subarray(0, signature.length))
  if (!bytes || begin !== signature)
    throw new PlatformError('unreadable', `The zip holds no database ${name}`)
  return bytes
}
