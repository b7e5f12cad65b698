import { SqliteService, type StatementKey, type SyncedRow, type SyncTime } from '@/core/database'
import { report } from './gateway'
import { turns } from './turns'

/** The queue for all work on the phone's mirror. Most callers don't wait for it. */
export const inTurn = turns()

/** Removes a user's watchlist, after any queued writes. */
export const removeFromMirror = (id: string) =>
  void inTurn(() => SqliteService.deleteItem('watchlist', id, 'deleteUserWatchlist'))

/**
 * Writes the rows of a sync. The sync time is stored only after they are written, so that rows that could not be written
 * are requested again.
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
    // A sync time that was reset to 0 meanwhile requests a full sync, and must not be overwritten.
    const isWhole = askedFrom === 0 || (await SqliteService.readSyncTime(kind)) !== 0
    if (written !== false && isWhole) await SqliteService.storeSyncTime(kind, newest)
  }).catch((error: unknown) => report('writeToMirror', error))
}
