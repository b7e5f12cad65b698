import type { ScripMasterRow } from '@/core/records'
import type { Bindable } from '@/platform/sqlite'
import { openDatabase, scripDB } from '../connections'
import { getTableInfo } from '../tables'
import { indexName, placesTable } from './index-script'
import type { ScripQueries, ScripRequest } from './queries'
import { keyWord, nearnessInSql } from './ranking'
import type { OptionExpiryRow } from './rows'
import { indexBit, readSearch, scopesOfBits, type Scope, type Search } from './scopes'
import { indexQuery } from './search-text'

async function select<Row = ScripMasterRow>(sql: string, values: readonly Bindable[]) {
  return (await openDatabase(scripDB)).query<Row>(sql, values)
}

// Searches go through the index and the table of places; only the rows of the page asked for are read.

/** The places of all hits, and what `hits` and `values` leave open goes behind it. */
function hitsOf({ text, scopes, mask }: Search, removeIndex = true) {
  const index = indexName(getTableInfo('scripmaster'))
  const unwanted = removeIndex ? indexBit : 0
  return {
    from: `${index} JOIN ${placesTable} p ON p.id = ${index}.docid
      WHERE ${index} MATCH ?1 AND p.segment & ?2 AND p.scopes & ?3 = ?4`,
    values: [indexQuery(text), mask, scopes | unwanted, scopes],
  }
}

async function lookUp(request: ScripRequest) {
  const search = readSearch(request.sSearchText, request.otherParam, request.viewAllowed)
  if (!indexQuery(search.text)) return []
  const { from, values } = hitsOf(search, request.removeIndex)
  return select(
    `SELECT scripmaster.* FROM
      (SELECT p.id, p.place + ${nearnessInSql('p.symbol', '?5')} AS place FROM ${from} ORDER BY 2 LIMIT ?6 OFFSET ?7) hit
      JOIN scripmaster ON scripmaster.id = hit.id ORDER BY hit.place`,
    [...values, keyWord(search.text), request.recordTo ?? 25, request.pageNo ?? 0],
  )
}

/** See `getScripScopes`. */
export async function scopesOnPhone({ sSearchText, viewAllowed }: ScripRequest): Promise<Scope[]> {
  const search = readSearch(sSearchText, '', viewAllowed)
  if (!indexQuery(search.text)) return []
  const { from, values } = hitsOf(search)
  const found = await select<{ scopes: number }>(`SELECT DISTINCT p.scopes FROM ${from}`, values)
  return scopesOfBits(found.reduce((bits, { scopes }) => bits | scopes, 0))
}

async function optionChains({ sSearchText, otherParam, viewAllowed }: ScripRequest) {
  const search = readSearch(sSearchText, otherParam, viewAllowed)
  if (!indexQuery(search.text)) return []
  const { from, values } = hitsOf(search)
  const expiries = await select<Record<'sSymbol' | 'sExchange' | 'sDerivitiveDesc' | 'nExpiryDate1', string>>(
    `SELECT sSymbol, sExchange, sDerivitiveDesc, nExpiryDate1 FROM
      (SELECT min(p.id) AS id, min(p.place) AS place FROM ${from} GROUP BY p.symbol, p.segment, p.expiry) hit
      JOIN scripmaster ON scripmaster.id = hit.id ORDER BY sSymbol, hit.place`,
    values,
  )
  const chains = new Map<string, OptionExpiryRow>()
  for (const { sSymbol, sExchange, sDerivitiveDesc, nExpiryDate1 } of expiries) {
    const name = `${sExchange} ${sSymbol}`
    const chain = chains.get(name) ?? {
      ...{ sSymbol, sExchange, expryDates: [] },
      sDesc: sDerivitiveDesc.split('--')[0]!,
    }
    chain.expryDates.push({ key: nExpiryDate1 })
    chains.set(name, chain)
  }
  return [...chains.values()]
}

// Look-ups know exactly what they want.

/** The rows with this value; of an instrument's name the beginning is enough. */
async function withValue(
  column: 'sSymbol' | 'sISINCode' | 'nAssetToken',
  value: Bindable,
  { sInstrumentName = '', nExpiryDate1 = '', viewAllowed }: ScripRequest = {},
) {
  // Every contract is without an ISIN, every share without an underlying.
  if (!value || value === '0') return []
  return select(
    `SELECT * FROM scripmaster WHERE ${column} = ?1 AND substr(sInstrumentName, 1, length(?2)) = ?2
      AND ?3 IN ('', nExpiryDate1) AND nMarketSegmentId & ?4 ORDER BY nExpiryDate, id`,
    [value, sInstrumentName, nExpiryDate1, Number(viewAllowed) || -1],
  )
}

async function expiriesOf({ nAssetToken, sInstrumentName, viewAllowed }: ScripRequest) {
  const rows = await withValue('nAssetToken', nAssetToken, { sInstrumentName, viewAllowed })
  const sSymbol = rows[0]?.sSymbol
  const ofSymbol = rows.filter((row) => row.sSymbol === sSymbol) as (ScripMasterRow & {
    nExpiryDate1: string
  })[]
  return [...new Set(ofSymbol.map((row) => row.nExpiryDate1))].map((key, i) =>
    i ? { key } : { key, sSymbol },
  )
}

/** SQLite may take no more values at once. */
const most = 900

async function named({ scrips = [] }: ScripRequest) {
  const tokens = [...new Set(scrips.map(({ token }) => String(token)))]
  const pages = []
  for (let at = 0; at < tokens.length; at += most) {
    const page = tokens.slice(at, at + most)
    pages.push(select(`SELECT * FROM scripmaster WHERE nToken IN (${page.map(() => '?').join()})`, page))
  }
  return (await Promise.all(pages)).flat()
}

export const onPhone: ScripQueries = {
  getScripLookUp: lookUp,
  getScripLookUpSeg: async () => [],
  getDistinctExpiry: optionChains,
  getDistinctExpirybyToken: expiriesOf,
  getScripFromInstrumentAndExchange: (request) => withValue('sSymbol', request.sSymbol, request),
  getScripFromInstandExchange: (request) => withValue('sSymbol', request.sSymbol, request),
  getScripbyISIN: (request) => withValue('sISINCode', request.sISINCode, request),
  getScripbyAssetToken: (request) => withValue('nAssetToken', request.nAssetToken, request),
  getScripbytokenandMktSegId: named,
}
