import { PlatformError } from '../error'
import { guarded } from '../plugin'
import { onPhone } from '../runtime'
import { statementsOf } from './sqlite-script'

export type SqlValue = string | number | null
/** What can be bound: true and false are stored as 1 and 0, a missing value as null. */
export type Bindable = SqlValue | boolean | undefined

/** One statement of a set. With `rows` it runs once per row of values. */
export interface Statement {
  sql: string
  values?: readonly Bindable[]
  rows?: readonly (readonly Bindable[])[]
}

export interface Database {
  readonly name: string
  /** The rows as records keyed by column name. */
  query<Row = Record<string, SqlValue>>(sql: string, values?: readonly Bindable[]): Promise<Row[]>
  /** Runs one statement; returns how many rows it changed. */
  run(sql: string, values?: readonly Bindable[]): Promise<number>
  /** Runs all statements or none; returns how many rows they changed. */
  transaction(statements: readonly Statement[]): Promise<number>
  /** Runs a text of several statements, without values, all or none. */
  execute(script: string): Promise<number>
  /** The same for a long script, so that others get their turn in between. What a failure leaves is of no use. */
  build(script: string): Promise<void>
  hasTable(table: string): Promise<boolean>
  /** Afterwards this object is of no use; `sqlite.open` gives a new one. */
  close(): Promise<void>
}

export interface Sqlite {
  /**
   * Opens the database, or creates an empty one. Until it is closed, everybody gets the same connection. All databases
   * are copies of what servers keep: one that can't be read is removed, and counts as missing.
   */
  open(name: string): Promise<Database>
  exists(name: string): Promise<boolean>
  /**
   * Closes the database, downloads a zip that holds one database and puts this in its place. Until that is done
   * `open` refuses the name. A download that fails or holds no sound database is an error.
   */
  install(name: string, url: string): Promise<void>
}

/** One run of a statement, its values ready to be bound. */
export interface PlainStatement {
  sql: string
  rows: SqlValue[][]
}

/** What the phone's plugin and the browser's worker each have to offer. */
export interface SqliteDriver {
  /** A phone runs the calls of all plugins one after the other: a long one keeps the others waiting. */
  sharesThread?: boolean
  /** Rejects when the file can't be read. */
  open(name: string): Promise<void>
  query(name: string, sql: string, values: SqlValue[]): Promise<unknown[]>
  /** All or none; returns the number of changed rows. */
  transaction(name: string, statements: PlainStatement[]): Promise<number>
  close(name: string): Promise<void>
  exists(name: string): Promise<boolean>
  remove(name: string): Promise<void>
  /** The database is closed when this is called. */
  install(name: string, url: string): Promise<void>
}

const plain = (values: readonly Bindable[] = []): SqlValue[] =>
  values.map((value) => (typeof value === 'boolean' ? Number(value) : (value ?? null)))

// The bundler emits a lazy import's files before it knows `onPhone`, so a release build is named here as well.
const loadDriver: () => Promise<SqliteDriver> =
  import.meta.env.MODE === 'release' || onPhone
    ? () => import('./sqlite-phone').then((module) => module.phoneDriver)
    : () => import('./sqlite-browser').then((module) => module.browserDriver())

let driver: Promise<SqliteDriver> | undefined
const withDriver = <T>(work: (driver: SqliteDriver) => Promise<T>) =>
  guarded(async () => {
    driver ??= loadDriver()
    return work(await driver)
  })

const connections = new Map<string, Promise<Database>>()
const installations = new Map<string, Promise<void>>()

/** SQLite's own words, which all drivers hand on. It also calls the text of a search malformed. */
const isDamage = (error: PlatformError) =>
  /disk image is malformed|malformed database schema|not a database/i.test(error.message)

async function openOrRemake(driver: SqliteDriver, name: string) {
  try {
    await driver.open(name)
  } catch (error) {
    console.warn(`${name} can not be read and is made anew:`, error)
    await driver.remove(name)
    await driver.open(name)
  }
}

/** Everybody who opens the database until it is closed gets this connection. */
function share(name: string, connection: Promise<Database>) {
  connections.set(name, connection)
  connection.catch(() => connections.get(name) === connection && connections.delete(name))
  return connection
}

async function connect(name: string): Promise<Database> {
  await withDriver((driver) => openOrRemake(driver, name))
  let closed = false
  const use = async <T>(work: (driver: SqliteDriver) => Promise<T>) => {
    if (closed) throw new PlatformError('missing', `The connection to ${name} has been closed`)
    try {
      return await withDriver(work)
    } catch (error) {
      // Some damage shows only where it is read. Whoever opens the database next waits for a new one.
      if (!closed && isDamage(error as PlatformError)) {
        closed = true
        const removed = withDriver((driver) => driver.remove(name)).catch(console.warn)
        void share(
          name,
          removed.then(() => connect(name)),
        )
      }
      throw error
    }
  }
  const transaction = (statements: readonly Statement[]) => {
    const ready = statements.map(({ sql, values, rows }) => ({ sql, rows: (rows ?? [values]).map(plain) }))
    return use((driver) => driver.transaction(name, ready))
  }
  const query = <Row>(sql: string, values?: readonly Bindable[]) =>
    use((driver) => driver.query(name, sql, plain(values)) as Promise<Row[]>)
  return {
    name,
    query,
    transaction,
    run: (sql, values) => transaction([{ sql, values }]),
    execute: (script) => transaction(statementsOf(script).map((sql) => ({ sql }))),
    build: (script) =>
      use(async (driver) => {
        const all = statementsOf(script).map((sql) => ({ sql, rows: [[]] }))
        const parts = driver.sharesThread ? all.map((one) => [one]) : [all]
        for (const part of parts) await driver.transaction(name, part)
      }),
    hasTable: async (table) =>
      (await query("SELECT 1 FROM sqlite_master WHERE type = 'table' AND name = ?", [table])).length > 0,
    close() {
      const done = use((driver) => driver.close(name))
      closed = true
      connections.delete(name)
      return done
    },
  }
}

async function replace(name: string, url: string) {
  const open = connections.get(name)
  await open?.then(
    (database) => database.close(),
    () => undefined,
  )
  await withDriver((driver) => driver.install(name, url))
}

export const sqlite: Sqlite = {
  async open(name) {
    if (installations.has(name)) throw new PlatformError('missing', `${name} is being replaced`)
    return connections.get(name) ?? share(name, connect(name))
  },
  exists: (name) => withDriver((driver) => driver.exists(name)),
  install(name, url) {
    let installation = installations.get(name)
    if (!installation) {
      installation = replace(name, url).finally(() => installations.delete(name))
      installations.set(name, installation)
    }
    return installation
  },
}
