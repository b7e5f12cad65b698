import { SqliteService, type StatementKey, type SyncedRow, type SyncTime } from '@/core/database'
import { report } from './gateway'

let last: Promise<unknown> = Promise.resolve()

/** Work on the phone's mirror is done one piece after the other, mostly with nobody waiting for it. */
export function inTurn<T>(work: () => Promise<T>): Promise<T> {
  const done = last.then(work)
  last = done.catch(() => undefined)
  return done
}

/**
 * Writes what a sync has brought. Only when the rows are safe does the phone note up to which change it has them:
 * rows that could not be written are asked for again.
 */
export function writeToMirror(
  table: string,
  rows: readonly SyncedRow[],
  key: StatementKey,
  kind: SyncTime,
  askedFrom: number,
) {
  const newest = rows.reduce((time, row) => Math.max(time, Number(row._lastChangedAt) || 0), askedFrom)
  inTurn(async () => {
    for (const row of rows.filter(SqliteService.isDeleted)) await SqliteService.deleteItem(table, row.id, key)
    const written = await SqliteService.insertItems(table, rows, key, askedFrom)
    if (written !== false) await SqliteService.storeSyncTime(kind, newest)
  }).catch((error: unknown) => report('writeToMirror', error))
}
