import type { TableDescriptor } from '@/core/state'
import { placeInSql } from './ranking'
import { scopesInSql } from './scopes'

/** The phone's SQLite has an older full-text engine than the one that the server writes for. */
export const forPhone = (script: string) =>
  script.replace('FTS5', 'FTS4').replace(',content_rowid=id', '').replace('rowid', 'docid')

const scriptOf = ({ executeAll }: TableDescriptor) => {
  if (typeof executeAll !== 'string') throw new Error('The server has described no index of the scrip master')
  return forPhone(executeAll)
}

/** The table that the server's script makes for searches. */
export function indexName(info: TableDescriptor) {
  const name = /CREATE\s+VIRTUAL\s+TABLE\s+(?:IF\s+NOT\s+EXISTS\s+)?["`[]?(\w+)/i.exec(scriptOf(info))?.[1]
  if (!name) throw new Error('The index of the scrip master has no name')
  return name
}

/**
 * What a search has to know of each instrument before it reads the row itself. Made last, so it also says that the
 * index is complete. A change of its columns or of the ranking wants another name: then the master is loaded anew.
 */
export const placesTable = 'scripplaces'

/** Makes everything that searches and look-ups need of a newly installed master. */
export const indexScript = (info: TableDescriptor) => `${scriptOf(info)};
  CREATE INDEX scripsbytoken ON scripmaster (nToken);
  CREATE INDEX scripsbysymbol ON scripmaster (sSymbol);
  CREATE INDEX scripsbyasset ON scripmaster (nAssetToken);
  CREATE INDEX scripsbyisin ON scripmaster (sISINCode);
  CREATE TABLE ${placesTable} (id INTEGER PRIMARY KEY, place INTEGER, segment INTEGER, scopes INTEGER,
    expiry INTEGER, symbol TEXT);
  INSERT INTO ${placesTable} SELECT id, ${placeInSql}, nMarketSegmentId, ${scopesInSql},
    CAST(nExpiryDate AS INTEGER), upper(trim(sSymbol)) FROM scripmaster`
