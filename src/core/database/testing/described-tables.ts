/*
 * Builds descriptions of five tables for tests, with statements derived from one list of columns
 * per table. What a table needs beyond the common pattern is spread last and so overrides or
 * extends the derived statements.
 */
import type { TableDescriptor } from '@/core/state'

// For tests: the mirror's tables as a server may describe them, in the forms that statements come in.

const table = (name: string, columns: string, more: Record<string, string> = {}): TableDescriptor => {
  // The separator has to be exactly a comma and one blank. The first name becomes the primary key,
  // and each name gets one placeholder, six for appinfos.
  const names = columns.split(', ')
  return {
    table: name,
    tableVer: 1,
    drop: `DROP TABLE ${name}`,
    create: `CREATE TABLE ${name} (${names.join(', ')}, PRIMARY KEY (${names[0]}))`,
    insert: `INSERT OR REPLACE INTO ${name} (${columns}) VALUES (${names.map(() => '?').join(', ')});`,
    delete: `DELETE FROM ${name};`,
    ...more,
  }
}

/**
 * Every call builds new objects, so changing one result leaves the next untouched. The user's
 * delete tests IS NULL as well, because NULL <> 'CHIEF' is not true in SQL.
 */
export const describedTables = () => [
  table('appinfos', 'id, sParamName, sParamValue, sTenantId, _deleted, _lastChangedAt'),
  table('msginfos', 'id, sMsgCode, sMessage, sTenantId, _deleted, _lastChangedAt'),
  table(
    'watchlist',
    'id, sWatchListName, bIsPrivate, bIsDefault, _version, sUserId, sTenantId, sSettings, scrips, _deleted, _lastChangedAt',
    {
      deleteTenantWatchlist: `DELETE FROM watchlist WHERE sUserId = 'CHIEF'`,
      deleteUserWatchlist: `DELETE FROM watchlist\nWHERE sUserId IS NULL OR sUserId <> 'CHIEF'`,
    },
  ),
  table(
    'userpref',
    'id, _version, sUserId, sTenantId, sExchange, sInAppNotification, sNotification, sOrder, sProfilePicPath, sTheme, _deleted, _lastChangedAt',
  ),
  // No list of columns here: the table's own order holds.
  table('interceptor', 'url, response, cachedTime, ttl, unit, flushId, type, reqDiff', {
    insert: 'INSERT OR REPLACE INTO interceptor VALUES (?, ?, ?, ?, ?, ?, ?, ?)',
  }),
]
