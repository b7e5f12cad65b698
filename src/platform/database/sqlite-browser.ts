import { PlatformError } from '../error'
import { http } from '../http'
import type { SqliteDriver } from './sqlite'
import type { WorkerAnswer, WorkerCall } from './sqlite-worker'

type Call = (operation: WorkerCall['operation'], ...args: unknown[]) => Promise<unknown>

/**
 * SQLite lives in workers, which keep heavy statements away from the screen. Each database has its own: who reads one
 * does not wait while the other is being replaced.
 */
function workerCall(): Call {
  const workers = new Map<string, Call>()
  return (operation, ...args) => {
    const name = String(args[0])
    const call = workers.get(name) ?? startWorker()
    workers.set(name, call)
    return call(operation, ...args)
  }
}

function startWorker(): Call {
  const worker = new Worker(new URL('./sqlite-worker.ts', import.meta.url), {
    type: 'module',
    name: 'sqlite',
  })
  const waiting = new Map<
    number,
    { resolve: (result: unknown) => void; reject: (error: PlatformError) => void }
  >()
  let last = 0
  worker.onmessage = ({ data }: MessageEvent<WorkerAnswer>) => {
    const call = waiting.get(data.id)
    waiting.delete(data.id)
    if ('result' in data) call?.resolve(data.result)
    else call?.reject(new PlatformError(data.kind, data.message))
  }
  // The engine reports its own errors: this one says that the worker could not be started.
  let broken: PlatformError | undefined
  worker.onerror = (event) => {
    const error = new PlatformError('failed', `SQLite could not be started: ${event.message}`)
    broken = error
    waiting.forEach(({ reject }) => reject(error))
    waiting.clear()
  }
  return (operation, ...args) =>
    new Promise((resolve, reject) => {
      if (broken) return reject(broken)
      const id = ++last
      waiting.set(id, { resolve, reject })
      worker.postMessage({ id, operation, args } satisfies WorkerCall)
    })
}

/** Unit tests have no worker: there the engine runs in place and keeps its files in memory. */
async function directCall(): Promise<Call> {
  const [{ default: initSqlJs }, { SqliteEngine }, { fileStore }] = await Promise.all([
    import('sql.js'),
    import('./sqlite-engine'),
    import('../files/file-store'),
  ])
  const engine = new SqliteEngine(await initSqlJs(), fileStore('databases'))
  return (operation, ...args) =>
    (engine[operation] as (...args: unknown[]) => Promise<unknown>).apply(engine, args)
}

export async function browserDriver(): Promise<SqliteDriver> {
  const call = typeof Worker === 'undefined' ? await directCall() : workerCall()
  return {
    // A query opens the file, and fails here if it can't be read.
    open: async (name) => void (await call('query', name, 'SELECT 1 FROM sqlite_master LIMIT 1', [])),
    query: async (name, sql, values) => (await call('query', name, sql, values)) as unknown[],
    transaction: async (name, statements) => (await call('transaction', name, statements)) as number,
    close: async (name) => void (await call('close', name)),
    exists: async (name) => (await call('exists', name)) as boolean,
    remove: async (name) => void (await call('remove', name)),
    async install(name, url) {
      const zip = await http.request({ url, as: 'binary' })
      if (!zip.ok) throw new PlatformError('failed', `${name} could not be downloaded: status ${zip.status}`)
      await call('install', name, zip.body)
    },
  }
}
