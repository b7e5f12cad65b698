import type { Instrument } from '../market/instrument'
import { searchText } from '../market/search-text'

/** One table as the phone creates it; all but the versions are statements. */
export interface TableDescriptor {
  table: string
  tableVer: number
  drop: string
  create: string
  insert: string
  select: string
  delete: string
  deleteTenantWatchlist?: string
  deleteUserWatchlist?: string
  batchsize?: number
  dbBuildVersion?: string
  executeAll?: string
}

/** Columns in the order of the insert statement, with their kinds. The first is the key unless another is named. */
function describe(
  table: string,
  columns: Record<string, string>,
  more: Partial<TableDescriptor> = {},
): TableDescriptor {
  const names = Object.keys(columns)
  const definitions = Object.entries(columns).map(([name, kind]) => `${name} ${kind}`)
  return {
    table,
    tableVer: 1,
    drop: `DROP TABLE IF EXISTS ${table}`,
    create: `CREATE TABLE IF NOT EXISTS ${table} (${definitions.join(', ')})`,
    insert: `INSERT OR REPLACE INTO ${table} (${names.join(', ')}) VALUES (${names.map(() => '?').join(',')})`,
    select: `SELECT * FROM ${table}`,
    delete: `DELETE FROM ${table}`,
    ...more,
  }
}

const synced = { sTenantId: 'TEXT', _deleted: 'INTEGER', _lastChangedAt: 'INTEGER' }

const phoneTables: readonly TableDescriptor[] = [
  describe('appinfos', { id: 'TEXT PRIMARY KEY', sParamName: 'TEXT', sParamValue: 'TEXT', ...synced }),
  describe('msginfos', { id: 'TEXT PRIMARY KEY', sMsgCode: 'TEXT', sMessage: 'TEXT', ...synced }),
  describe(
    'watchlist',
    {
      id: 'TEXT PRIMARY KEY',
      sWatchListName: 'TEXT',
      bIsPrivate: 'INTEGER',
      bIsDefault: 'INTEGER',
      _version: 'INTEGER',
      sUserId: 'TEXT',
      sTenantId: 'TEXT',
      sSettings: 'TEXT',
      scrips: 'TEXT',
      _deleted: 'INTEGER',
      _lastChangedAt: 'INTEGER',
    },
    {
      deleteTenantWatchlist: "DELETE FROM watchlist WHERE sUserId = 'CHIEF'",
      deleteUserWatchlist: "DELETE FROM watchlist WHERE sUserId <> 'CHIEF'",
    },
  ),
  describe('userpref', {
    id: 'TEXT PRIMARY KEY',
    _version: 'INTEGER',
    sUserId: 'TEXT',
    sTenantId: 'TEXT',
    sExchange: 'TEXT',
    sInAppNotification: 'TEXT',
    sNotification: 'TEXT',
    sOrder: 'TEXT',
    sProfilePicPath: 'TEXT',
    sTheme: 'TEXT',
    _deleted: 'INTEGER',
    _lastChangedAt: 'INTEGER',
  }),
  describe('interceptor', {
    url: 'TEXT PRIMARY KEY',
    response: 'TEXT',
    cachedTime: 'TEXT',
    ttl: 'INTEGER',
    unit: 'TEXT',
    flushId: 'TEXT',
    type: 'TEXT',
    reqDiff: 'TEXT',
  }),
]

type Column = Exclude<keyof Instrument, 'nSegmentId'>

/** The master's columns as phones get them; a name's first letter says whether it holds a number or a text. */
const masterColumns: readonly Column[] = [
  'nMarketSegmentId',
  'nToken',
  'sSymbol',
  'sSeries',
  'sInstrumentName',
  'sExchange',
  'ExchangeSegment',
  'nExpiryDate',
  'nExpiryDate1',
  'nStrikePrice',
  'nStrikePrice1',
  'sOptionType',
  'nRegularLot',
  'nPriceTick',
  'nPriceBdAttribute',
  'sSecurityDesc',
  'sDerivitiveDesc',
  'sISINCode',
  'nSpread',
  'nAssetToken',
  'nIsIndex',
  'nIssueMaturityDate',
  'sQtyUnit',
  'sSurvMeasureDescription',
  'nMaxSingleTransactionQty',
  'nFIILimit',
  'nNRILimit',
  'nFOExists',
  'nMarginTypeIndicator',
  'nSequenceNo',
  'nPriceNum',
  'nPriceDen',
  'nAVMBuyMargin',
  'nAVMSellMargin',
  'nIntrinsicValue',
  'nIssuedCapital',
]

/** Three names begin like numbers and hold texts. */
const textsAllTheSame: readonly string[] = ['nExpiryDate1', 'nStrikePrice1', 'nPriceBdAttribute']
const kindOf = (name: string) => (/^n/.test(name) && !textsAllTheSame.includes(name) ? 'INTEGER' : 'TEXT')

/** Builds the full-text index after a download. The phone rewrites it for its own kind of index. */
const buildIndex = [
  'DROP TABLE IF EXISTS scripsearch;',
  'CREATE VIRTUAL TABLE scripsearch USING FTS5(search, content=scripmaster,content_rowid=id);',
  'INSERT INTO scripsearch(rowid, search) SELECT id, search FROM scripmaster;',
].join(' ')

export const masterTable = describe(
  'scripmaster',
  {
    id: 'INTEGER PRIMARY KEY',
    ...Object.fromEntries(masterColumns.map((name) => [name, kindOf(name)])),
    search: 'TEXT',
  },
  {
    select: 'SELECT scripmaster.* FROM scripsearch JOIN scripmaster ON scripmaster.id = scripsearch.rowid',
    batchsize: 1000,
    executeAll: buildIndex,
  },
)

/** One row, in the order of the insert statement. */
export const masterValues = (instrument: Instrument, id: number): (string | number)[] => [
  id + 1,
  ...masterColumns.map((name) => instrument[name]),
  searchText(instrument),
]

export const descriptor = (dbBuildVersion: string): TableDescriptor[] => [
  ...phoneTables,
  { ...masterTable, dbBuildVersion },
]
