import type { ScripMasterRow } from '@/core/records'
import type { Bindable } from '@/platform/database/sqlite'
import { openDatabase, scripDB } from '../connections'
import { getTableInfo } from '../tables'
import { indexOf, leadingIndex, placesTable } from './index-script'
import type { ScripQueries, ScripRequest } from './queries'
import { firstOptionPlace, keyWord, nearnessInSql } from './ranking'
import { finished, type OptionExpiryRow } from './rows'
import { indexBit, mayFindOptions, readSearch, scopesOfBits, type Scope, type Search } from './scopes'
import { indexQuery } from './search-text'

async function select<Row = ScripMasterRow>(sql: string, values: readonly Bindable[]) {
  return (await openDatabase(scripDB)).query<Row>(sql, values)
}

// Searches go through the index and the table of places; only the rows of the page asked for are read.

const wholeIndex = () => indexOf(getTableInfo('scripmaster')).name

/** The places of an index's hits; it takes the values of `filterOf`. */
const hitsIn = (index: string) => `${index} JOIN ${placesTable} p ON p.id = ${index}.docid
  WHERE ${index} MATCH ?1 AND p.segment & ?2 AND p.scopes & ?3 = ?4`

const filterOf = ({ text, scopes, mask }: Search, removeIndex = true) => [
  indexQuery(text),
  mask,
  scopes | (removeIndex ? indexBit : 0),
  scopes,
]

async function lookUp({ sSearchText, otherParam, viewAllowed, removeIndex, ...page }: ScripRequest) {
  const search = readSearch(sSearchText, otherParam, viewAllowed)
  if (!indexQuery(search.text)) return []
  const best = (hits: string) => `SELECT * FROM
    (SELECT p.id, p.place + ${nearnessInSql('p.symbol', '?5')} AS place FROM ${hits} ORDER BY 2 LIMIT ?6 + ?7)`
  // SQLite begins the second part only if the first has not filled the page.
  const parts = [best(hitsIn(leadingIndex))]
  if (mayFindOptions(search)) parts.push(best(`${hitsIn(wholeIndex())} AND p.place >= ${firstOptionPlace}`))
  return select(
    `SELECT scripmaster.* FROM (${parts.join(' UNION ALL ')} LIMIT ?6 OFFSET ?7) hit
      JOIN scripmaster ON scripmaster.id = hit.id ORDER BY hit.place`,
    [...filterOf(search, removeIndex ?? false), keyWord(search.text), page.recordTo ?? 25, page.pageNo ?? 0],
  )
}

/** See `getScripScopes`. */
export async function scopesOnPhone({ sSearchText, viewAllowed }: ScripRequest): Promise<Scope[]> {
  const search = readSearch(sSearchText, '', viewAllowed)
  if (!indexQuery(search.text)) return []
  const found = await select<{ scopes: number }>(
    `SELECT DISTINCT p.scopes FROM ${hitsIn(wholeIndex())}`,
    filterOf(search),
  )
  return scopesOfBits(found.reduce((bits, { scopes }) => bits | scopes, 0))
}

async function optionChains({ sSearchText, otherParam, viewAllowed }: ScripRequest) {
  const search = readSearch(sSearchText, otherParam, viewAllowed)
  if (!indexQuery(search.text)) return []
  const expiries = await select(
    `SELECT nMarketSegmentId, sSymbol, sExchange, sDerivitiveDesc, nExpiryDate1 FROM
      (SELECT min(p.id) AS id, min(p.place) AS place FROM ${hitsIn(wholeIndex())}
        GROUP BY p.symbol, p.segment, p.expiry) hit
      JOIN scripmaster ON scripmaster.id = hit.id ORDER BY sSymbol, hit.place`,
    filterOf(search),
  )
  const chains = new Map<string, OptionExpiryRow>()
  for (const { sSymbol, sExchange, sDerivitiveDesc, nExpiryDate1 } of expiries.map(finished)) {
    const name = `${sExchange} ${sSymbol}`
    const chain = chains.get(name) ?? {
      sSymbol,
      sExchange,
      expryDates: [],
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
  column: 'trim(sSymbol)' | 'sISINCode' | 'nAssetToken',
  value: Bindable,
  { sInstrumentName = '', nExpiryDate1 = '', viewAllowed }: ScripRequest = {},
) {
  // Every contract is without an ISIN, every share without an underlying.
  if (!value || value === '0') return []
  return select(
    `SELECT * FROM scripmaster WHERE ${column} = ?1 AND substr(sInstrumentName, 1, length(?2)) = ?2
      AND ?3 IN ('', nExpiryDate1) AND nMarketSegmentId & ?4 ORDER BY nExpiryDate, id`,
    [value, sInstrumentName, nExpiryDate1.toUpperCase(), Number(viewAllowed) || -1],
  )
}

async function expiriesOf({ nAssetToken, sInstrumentName, viewAllowed }: ScripRequest) {
  const rows = await withValue('nAssetToken', nAssetToken, { sInstrumentName, viewAllowed })
  const options = rows.map(finished)
  const sSymbol = options[0]?.sSymbol
  const ofSymbol = options.filter((row) => row.sSymbol === sSymbol)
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
  getScripFromInstrumentAndExchange: (request) =>
    withValue('trim(sSymbol)', request.sSymbol?.trim(), request),
  getScripFromInstandExchange: (request) => withValue('trim(sSymbol)', request.sSymbol?.trim(), request),
  getScripbyISIN: (request) => withValue('sISINCode', request.sISINCode, request),
  getScripbyAssetToken: (request) => withValue('nAssetToken', request.nAssetToken, request),
  getScripbytokenandMktSegId: named,
}
