import initSqlJs from 'sql.js'
import wasm from 'sql.js/dist/sql-wasm-browser.wasm?url'
import { PlatformError } from '../error'
import { fileStore } from '../files/file-store'
import { SqliteEngine } from './sqlite-engine'

/** A call of one of the engine's operations, and its answer. */
export interface WorkerCall {
  id: number
  operation: 'exists' | 'query' | 'transaction' | 'close' | 'remove' | 'install'
  args: unknown[]
}
export type WorkerAnswer =
  { id: number; result: unknown } | { id: number; kind: PlatformError['kind']; message: string }

const engine = initSqlJs({ locateFile: () => wasm }).then(
  (sql) => new SqliteEngine(sql, fileStore('databases')),
)

self.onmessage = async ({ data }: MessageEvent<WorkerCall>) => {
  const { id, operation, args } = data
  try {
    const call = (await engine)[operation] as (...args: unknown[]) => Promise<unknown>
    const result = await call.apply(await engine, args)
    self.postMessage({ id, result } satisfies WorkerAnswer)
  } catch (cause) {
    const { kind, message } = PlatformError.from(cause)
    self.postMessage({ id, kind, message } satisfies WorkerAnswer)
  }
}
