/*
 * Builds a small scrip master in memory and zips it as an SQLite file. Helpers for shares, futures
 * and options make partial rows, and one row of defaults supplies the columns, their types and
 * whatever a row leaves out. The same description provides the statements that fill the file and
 * those a test hands to the app.
 */
import { zipSync } from 'fflate'
import initSqlJs from 'sql.js'
import type { TableDescriptor } from '@/core/state'

// For tests: a scrip master of a few instruments, zipped as the content server has it.

type Value = string | number
type Fields = Record<string, Value>

/**
 * Key order here is the column order of the table and of the insert. A number makes its column
 * INTEGER, a string TEXT, so a new default must have the right type.
 */
const none: Fields = {
  nMarketSegmentId: 1,
  nToken: 0,
  sSymbol: '',
  sSeries: '',
  sInstrumentName: 'EQUITIES',
  sExchange: 'NSE',
  nExpiryDate: 0,
  nExpiryDate1: '',
  nStrikePrice: -1,
  nStrikePrice1: '',
  sOptionType: '',
  nRegularLot: 1,
  nPriceTick: 5,
  nPriceBdAttribute: '0',
  sSecurityDesc: '',
  sDerivitiveDesc: '',
  sISINCode: '',
  nSpread: 0,
  nAssetToken: 0,
  nIsIndex: 0,
  search: '',
}
const columns = Object.keys(none)

const segments: Record<string, [id: number, exchange: string]> = {
  NSE_EQ: [1, 'NSE'],
  NSE_FO: [2, 'NSE'],
  BSE_FO: [4, 'BSE'],
  BSE_EQ: [8, 'BSE'],
  MCX_FO: [512, 'MCX'],
  NSE_CUR: [2048, 'NSECDS'],
  NSE_COMM: [32768, 'NSE COMM'],
}

/**
 * The numbers lie 2,419,200 seconds apart, the 28 days between the two dates, so sorting by number
 * follows the calendar.
 */
const expiries: Record<string, number> = { '28MAR2024': 1_395_963_000, '25APR2024': 1_398_382_200 }

/**
 * Shared by shares and contracts, so tokens depend on the order of the calls. A row with its own
 * nToken still uses one up: the BSE share of SBIN takes 1019 but shows 3045, and SBICARD gets
 * 1020.
 */
let token = 1000

/** `share('NSE_EQ', 'SBIN', 'State Bank of India')` */
const share = (segment: string, sSymbol: string, name: string, more: Fields = {}): Fields => {
  const [nMarketSegmentId, sExchange] = segments[segment]!
  // Settled before the row is built because the description and the search text contain it too. An
  // empty series, as NIFTY 50 has, is kept.
  const sSeries = more.sSeries ?? (segment === 'BSE_EQ' ? 'A' : 'EQ')
  return {
    nMarketSegmentId,
    sExchange,
    sSymbol,
    sSeries,
    nToken: token++,
    sSecurityDesc: name,
    sDerivitiveDesc: `${name}--${sSymbol} ${sSeries}`,
    search: `${name} ${sSymbol} ${sSeries} EQUITIES ${sExchange}`,
    ...more,
  }
}

/**
 * The texts are put together before `more` is laid over the row, so an overridden field doesn't
 * change them, except for strike and option type, which are read from `more`.
 */
const contract = (
  segment: string,
  sInstrumentName: string,
  sSymbol: string,
  expiry: string,
  more: Fields = {},
): Fields => {
  const [nMarketSegmentId, sExchange] = segments[segment]!
  const option = more.sOptionType ? `${more.nStrikePrice1} ${more.sOptionType}` : 'FUT'
  return {
    nMarketSegmentId,
    sExchange,
    sSymbol,
    sInstrumentName,
    nToken: token++,
    nExpiryDate: expiries[expiry]!,
    nExpiryDate1: expiry,
    nAssetToken: 7,
    sSeries: 'XX',
    sSecurityDesc: `${sSymbol}-${expiry}`,
    sDerivitiveDesc: `${sSymbol}--${expiry} ${option}`,
    search: `${sSymbol} ${expiry} ${option} ${sInstrumentName} ${sExchange}`,
    ...more,
  }
}

/**
 * Gives two expiries times the strikes times PE and CE, so three strikes make 12 rows. The later
 * expiry comes first, to leave the sorting to the code under test. A strike of 600 is stored as
 * 60000 and shown as 600.00.
 */
const options = (segment: string, instrument: string, symbol: string, strikes: number[], asset: number) =>
  ['25APR2024', '28MAR2024'].flatMap((expiry) =>
    strikes.flatMap((strike) =>
      ['PE', 'CE'].map((sOptionType) =>
        contract(segment, instrument, symbol, expiry, {
          sOptionType,
          nAssetToken: asset,
          nStrikePrice: strike * 100,
          nStrikePrice1: strike.toFixed(2),
        }),
      ),
    ),
  )

const future = (segment: string, instrument: string, symbol: string, expiry: string, more?: Fields) =>
  contract(segment, instrument, symbol, expiry, more)

/** In no order that a screen would show. */
export const instruments: Fields[] = [
  ...options('NSE_FO', 'OPTSTK', 'SBIN', [600, 590, 610], 3045),
  ...options('BSE_FO', 'OPTSTK', 'SBIN', [600], 3045),
  future('NSE_FO', 'FUTSTK', 'SBIN', '25APR2024', { nAssetToken: 3045 }),
  future('NSE_FO', 'FUTSTK', 'SBIN', '28MAR2024', { nAssetToken: 3045 }),
  future('NSE_FO', 'FUTSTK', 'SBIN', '28MAR2024', { nAssetToken: 3045, nSpread: 1 }),
  share('BSE_EQ', 'SBIN', 'State Bank of India', { nToken: 3045, sISINCode: 'INE062A01020' }),
  share('NSE_EQ', 'SBICARD', 'SBI Cards'),
  share('NSE_EQ', 'SBIN', 'State Bank of India', { nToken: 3045, sISINCode: 'INE062A01020' }),
  share('NSE_EQ', 'SBIN', 'State Bank of India', { sSeries: 'N5', sISINCode: 'INE062A08009' }),
  share('NSE_EQ', 'BAJFINANCE', 'Bajaj Finance'),
  share('NSE_EQ', 'BAJAJ-AUTO', 'Bajaj Auto'),
  share('NSE_EQ', 'M&MFIN', 'Mahindra & Mahindra Financial Services'),
  share('NSE_EQ', 'M&M', 'Mahindra & Mahindra'),
  share('NSE_EQ', 'GOLDBEES', 'Nippon Gold ETF'),
  share('NSE_EQ', 'NIFTYBEES', 'Nippon Nifty ETF'),
  share('NSE_EQ', 'NIFTY 50', 'NIFTY 50', { sInstrumentName: 'INDEX', nIsIndex: 1, sSeries: '' }),
  future('NSE_FO', 'FUTIDX', 'NIFTY', '28MAR2024', { nAssetToken: 26000 }),
  ...options('NSE_FO', 'OPTIDX', 'NIFTY', [24900, 25000], 26000),
  future('MCX_FO', 'FUTCOM', 'GOLD', '25APR2024'),
  future('NSE_COMM', 'FUTCOM', 'GOLD', '28MAR2024'),
  ...options('MCX_FO', 'OPTFUT', 'GOLD', [65000], 7),
  future('NSE_CUR', 'FUTCUR', 'USDINR', '28MAR2024'),
]

/**
 * The insert leaves out id, so SQLite numbers the rows itself and rows with equal tokens don't
 * replace each other. The search index refers to those ids and holds no rows until executeAll
 * fills it from the table, which is why its last statement is needed.
 */
export const describedMaster = (dbBuildVersion: string): TableDescriptor => ({
  table: 'scripmaster',
  tableVer: 1,
  dbBuildVersion,
  batchsize: 10,
  drop: 'DROP TABLE IF EXISTS scripmaster',
  create: `CREATE TABLE IF NOT EXISTS scripmaster (id INTEGER PRIMARY KEY, ${columns.map((name) => `${name} ${typeof none[name] === 'number' ? 'INTEGER' : 'TEXT'}`).join()})`,
  insert: `INSERT OR REPLACE INTO scripmaster (${columns.join()}) VALUES (${columns.map(() => '?').join()})`,
  delete: 'DELETE FROM scripmaster',
  select: 'SELECT scripmaster.* FROM scripsearch JOIN scripmaster ON scripmaster.id = scripsearch.rowid',
  executeAll:
    'DROP TABLE IF EXISTS scripsearch; CREATE VIRTUAL TABLE scripsearch USING FTS5(search, content=scripmaster,content_rowid=id); INSERT INTO scripsearch(rowid, search) SELECT id, search FROM scripmaster;',
})

/**
 * Puts the values in column order to match the placeholders. Missing fields take their default,
 * while 0 and "" stay as given; fields that are no column are dropped.
 */
export const valuesOf = (row: Fields) => columns.map((column) => row[column] ?? none[column]!)

/** `then` is a statement that is run on the filled table. */
export async function zippedMaster(rows = instruments, then = '') {
  const { Database } = await initSqlJs()
  const database = new Database()
  const { create, insert } = describedMaster('1')
  database.run(create)
  // Rows get their ids in this order. The search index isn't built here, so the file lacks it
  // unless `then` creates it.
  for (const row of rows) database.run(insert, valuesOf(row))
  if (then) database.run(then)
  return zipSync({ 'SM.db': database.export() })
}
