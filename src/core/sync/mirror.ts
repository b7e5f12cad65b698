import { SqliteService, type StatementKey, type SyncedRow, type SyncTime } from '@/core/database'
import { report } from './gateway'
import { turns } from './turns'

/** Work on the phone's mirror is done one piece after the other, mostly with nobody waiting for it. */
export const inTurn = turns()

/** Removes a client's watchlist, after whatever is still being written of it. */
export const removeFromMirror = (id: string) =>
  void inTurn(() => SqliteService.deleteItem('watchlist', id, 'deleteUserWatchlist'))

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
    // A full sync that has been called for meanwhile, by a failure or by a screen, stays called for.
    const isWhole = askedFrom === 0 || (await SqliteService.readSyncTime(kind)) !== 0
    if (written !== false && isWhole) await SqliteService.storeSyncTime(kind, newest)
  }).catch((error: unknown) => report('writeToMirror', error))
}
