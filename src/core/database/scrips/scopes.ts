import { clsConstants as c } from '@/core/constants'
import type { ScripMasterRow } from '@/core/records'
import { segments } from '@/market/segments/segments'

/** The parts of the market that a search can be held to. A contract on gold belongs to two of them. */
export type Scope = 'EQUITIES' | 'FUT' | 'OPT' | 'COMMDTY' | 'CURNCY'

const maskOf = (ids: readonly number[]) => ids.reduce((mask, id) => mask + id, 0)

const commodities = maskOf([
  ...[c.C_V_MAPPED_MCX_DERIVATIVES, c.C_V_MAPPED_MCX_SPOT],
  ...[c.C_V_MAPPED_NCDEX_DERIVATIVES, c.C_V_MAPPED_NCDEX_SPOT],
  ...[c.C_V_MAPPED_NSECOMM_DERIVATIVES, c.C_V_MAPPED_BSECOMM_DERIVATIVES],
  ...[c.C_V_MAPPED_ICEX_DERIVATIVES, c.C_V_MAPPED_NMCE_DERIVATIVES],
  ...[c.C_V_MAPPED_NSEL_DERIVATIVES, c.C_V_MAPPED_NSEL_SPOT],
])
const currencies = maskOf([
  ...[c.C_V_MAPPED_NSX_DERIVATIVES, c.C_V_MAPPED_NSX_SPOT],
  ...[c.C_V_MAPPED_BSECDX_DERIVATIVES, c.C_V_MAPPED_BSECDX_SPOT],
  ...[c.C_V_MAPPED_MSX_DERIVATIVES, c.C_V_MAPPED_MSX_SPOT],
])

/** Each scope's bit in the column `scopes`, and what its rows have in common. */
const scopes: Record<Scope, { bit: number; instrument?: string; segments?: number }> = {
  EQUITIES: { bit: 1, instrument: 'EQUITIES' },
  FUT: { bit: 2, instrument: 'FUT' },
  OPT: { bit: 4, instrument: 'OPT' },
  COMMDTY: { bit: 8, segments: commodities },
  CURNCY: { bit: 16, segments: currencies },
}
export const indexBit = 32

/** The column's value for a row of the scrip master. */
export const scopesInSql = Object.values(scopes)
  .map(({ bit, instrument, segments = 0 }) =>
    instrument
      ? `(sInstrumentName LIKE '${instrument}%') * ${bit}`
      : `((nMarketSegmentId & ${segments}) <> 0) * ${bit}`,
  )
  .concat(`(ifnull(CAST(nIsIndex AS INTEGER), 0) <> 0) * ${indexBit}`)
  .join(' + ')

/** No option belongs to a search that is held to shares or futures. */
export const mayFindOptions = (search: Search) => !(search.scopes & (scopes.EQUITIES.bit | scopes.FUT.bit))

export const allScopes = Object.keys(scopes) as Scope[]
export const scopesOfBits = (bits: number) => allScopes.filter((scope) => bits & scopes[scope].bit)

export const scopesOfRow = ({ sInstrumentName, nMarketSegmentId }: ScripMasterRow) =>
  allScopes.filter((scope) => {
    const { instrument, segments = 0 } = scopes[scope]
    return instrument ? sInstrumentName.startsWith(instrument) : Number(nMarketSegmentId) & segments
  })

const scopeOf = (word: string) => {
  const name = word.replace('*', '')
  return Object.hasOwn(scopes, name) ? (name as Scope) : undefined
}

/** "NSECOMM" and "NSE COMM" are the same exchange. */
const plain = (exchange: string) => exchange.toUpperCase().replace(/[^A-Z]/g, '')
const exchangeMask = (name: string) =>
  maskOf(
    segments
      .filter(({ exchange, mappedId }) => mappedId > 0 && plain(exchange) === plain(name))
      .map(({ mappedId }) => mappedId),
  )

export interface Search {
  /** What the person looks for. */
  text: string
  /** Bits that a hit must have. */
  scopes: number
  /** Segments that a hit may come from. */
  mask: number
}

/**
 * Takes the filters out of a search: the scope that a screen has put behind the text ("RELI EQUITIES"), and the
 * further terms, each a scope or an exchange ("MCX FUT"). Only the person's own words are looked for.
 */
export function readSearch(sSearchText = '', otherParam = '', viewAllowed?: number | string): Search {
  const words = sSearchText.trim().split(/\s+/)
  const search: Search = { text: '', scopes: 0, mask: Number(viewAllowed) || -1 }
  for (let scope; words.length > 1 && (scope = scopeOf(words.at(-1)!)); words.pop())
    search.scopes |= scopes[scope].bit
  search.text = words.join(' ')
  for (const term of otherParam.split(/\s+/).filter(Boolean)) {
    const scope = scopeOf(term)
    if (scope) search.scopes |= scopes[scope].bit
    else search.mask &= exchangeMask(term)
  }
  return search
}
