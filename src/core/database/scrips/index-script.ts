import type { TableDescriptor } from '@/core/state'
import { firstOptionPlace, placeInSql } from './ranking'
import { scopesInSql } from './scopes'

/** The phone's SQLite has an older full-text engine than the one that the server writes for. */
const forPhone = (script: string) =>
  script.replace('FTS5', 'FTS4').replace(',content_rowid=id', '').replace('rowid', 'docid')

/** The server's script, and what it says of the table that it makes for searches. */
export function indexOf({ executeAll }: TableDescriptor) {
  const script = forPhone(String(executeAll ?? ''))
  const [, name, definition] =
    /VIRTUAL\s+TABLE\s+(?:IF\s+NOT\s+EXISTS\s+)?["`[]?(\w+)\W+USING\s+FTS4\s*\(([^;]*)\)/i.exec(script) ?? []
  if (!name || !definition) throw new Error('The server has described no index of the scrip master')
  return { script, name, definition }
}

/**
 * What a search has to know of each instrument before it reads the row itself. It also says that the index is
 * complete. A change of what is made here, or of the ranking, wants another name: then the master is loaded anew.
 */
export const placesTable = 'scripranks'

/**
 * An index like the server's, of the few instruments that rank before all options. Most searches fill their page
 * from it and never look at the options, which are 19 rows out of 20.
 */
export const leadingIndex = 'leadingsearch'

/**
 * Makes everything that searches and look-ups need of a newly installed master. The statements may run one by one, so
 * the table that marks the end gets its name last.
 */
export function indexScript(info: TableDescriptor) {
  const { script, name, definition } = indexOf(info)
  // What is no column is a setting: `content=scripmaster`, `prefix="2,3"`.
  const columns = definition
    .replace(/\w+\s*=\s*("[^"]*"|'[^']*'|[^,]*)/g, '')
    .split(',')
    .flatMap((column) => /\S+/.exec(column) ?? [])
    .join()
  const places = `new_${placesTable}`
  return `${script};
    CREATE INDEX scripsbytoken ON scripmaster (nToken);
    CREATE INDEX scripsbysymbol ON scripmaster (trim(sSymbol));
    CREATE INDEX scripsbyasset ON scripmaster (nAssetToken);
    CREATE INDEX scripsbyisin ON scripmaster (sISINCode);
    CREATE TABLE ${places} (id INTEGER PRIMARY KEY, place INTEGER, segment INTEGER, scopes INTEGER,
      expiry INTEGER, symbol TEXT);
    INSERT INTO ${places} SELECT id, ${placeInSql}, nMarketSegmentId, ${scopesInSql},
      CAST(nExpiryDate AS INTEGER), upper(trim(sSymbol)) FROM scripmaster;
    CREATE VIRTUAL TABLE ${leadingIndex} USING FTS4(${definition});
    INSERT INTO ${leadingIndex} (docid, ${columns}) SELECT docid, ${columns} FROM ${name}
      WHERE docid IN (SELECT id FROM ${places} WHERE place < ${firstOptionPlace});
    ALTER TABLE ${places} RENAME TO ${placesTable}`
}
