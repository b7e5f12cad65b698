import { clsConstants as c } from '@/core/constants'
import type { ScripMasterRow } from '@/core/records'

// The order in which hits are shown. Both ways of sorting, in SQL and over rows, read these lists: what is in none
// of them comes last.

const instruments = [
  ...['EQUITIES', 'FUTIDX', 'FUTSTK', 'FUTCOM', 'FUTCUR', 'FUTIRC', 'FUTIRD', 'FUTIRF', 'FUTIRT', 'FUTIVX'],
  ...['COMDTY', 'OPTIDX', 'OPTSTK', 'OPTFUT', 'OPTCUR', 'OPTIRC', 'OPTIRD', 'OPTIRF', 'OPTIRT', 'OPTIVX'],
]
const series = ['EQ', 'BE', 'A', 'B', 'E', 'T', 'ST', 'SS', 'SM', 'Z', 'N2', 'N5', 'N6', 'ZP']
/** By mapped id; 32769 is another id of NSE's commodities. */
const segments = [
  c.C_V_MAPPED_NSE_CASH,
  c.C_V_MAPPED_BSE_CASH,
  c.C_V_MAPPED_MCX_DERIVATIVES,
  c.C_V_MAPPED_NSE_DERIVATIVES,
  c.C_V_MAPPED_BSE_DERIVATIVES,
  c.C_V_MAPPED_MSX_FAO,
  c.C_V_MAPPED_NCDEX_DERIVATIVES,
  c.C_V_MAPPED_NSX_DERIVATIVES,
  c.C_V_MAPPED_BSECDX_DERIVATIVES,
  [c.C_V_MAPPED_NSECOMM_DERIVATIVES, 32769],
  c.C_V_MAPPED_BSECOMM_DERIVATIVES,
]

type Place = [value: string | number, place: number]
const places = (list: readonly (string | number | (string | number)[])[]): Place[] =>
  list.flatMap((values, i) => [values].flat().map((value): Place => [value, i + 1]))

const last = 99
const sorted = { instrument: places(instruments), series: places(series), segment: places(segments) }
const placeIn = {
  instrument: new Map(sorted.instrument),
  series: new Map(sorted.series),
  segment: new Map(sorted.segment),
}
const placeOf = (list: keyof typeof placeIn, value: string | number) => placeIn[list].get(value) ?? last

const inSql = (list: keyof typeof sorted, column: string) => {
  const cases = sorted[list].map(
    ([value, place]) => `WHEN ${typeof value === 'string' ? `'${value}'` : value} THEN ${place}`,
  )
  return `CASE ${column} ${cases.join(' ')} ELSE ${last} END`
}

/** The word that a symbol is compared with: the text up to its first blank. */
export const keyWord = (text: string) => text.trim().split(/\s/, 1)[0]!.toUpperCase()

/** 0 for the symbol itself, then those that begin with the word, those that it begins with, and all others. */
export const nearness = (symbol: string, word: string) =>
  (symbol.startsWith(word) ? 0 : 2) + (word.startsWith(symbol) ? 0 : 1)

/** Rows that are alike in everything keep their order. */
export function getSortedScrips<Row extends ScripMasterRow>(rows: readonly Row[], text: string): Row[] {
  try {
    const word = keyWord(text)
    const keyed = rows.map((row) => ({ row, key: keyOf(row, word) }))
    return keyed.sort((a, b) => compare(a.key, b.key)).map(({ row }) => row)
  } catch (error) {
    console.error('ERROROROR', error)
    return [...rows]
  }
}

const keyOf = (row: ScripMasterRow, word: string) => [
  placeOf('instrument', (row.sInstrumentName ?? '').trim()),
  nearness((row.sSymbol ?? '').trim().toUpperCase(), word),
  placeOf('series', (row.sSeries ?? '').trim()),
  placeOf('segment', Number(row.nMarketSegmentId)),
  Number(row.nSpread ?? 0),
  Number(row.nExpiryDate ?? 0),
  parseFloat(String(row.nStrikePrice1)) || 0,
  row.sOptionType ?? '',
  (row.sSymbol ?? '').trim(),
]

function compare(a: (string | number)[], b: (string | number)[]) {
  for (const [i, one] of a.entries()) {
    const other = b[i]!
    const difference = typeof one === 'string' ? one.localeCompare(String(other)) : one - Number(other) || 0
    if (difference) return difference
  }
  return 0
}

/** Room for as many rows of one instrument and nearness. */
const room = 2 ** 22

/** No option has a lower place, whatever the text. */
export const firstOptionPlace = placeOf('instrument', 'OPTIDX') * 4 * room

/** What can be said of a row's place before a text is known: whole numbers that leave room for the nearness. */
export const placeInSql = `${inSql('instrument', 'trim(sInstrumentName)')} * ${4 * room} + row_number() OVER (ORDER BY
  ${inSql('series', 'trim(sSeries)')}, ${inSql('segment', 'CAST(nMarketSegmentId AS INTEGER)')}, ifnull(CAST(nSpread AS INTEGER), 0),
  ifnull(CAST(nExpiryDate AS INTEGER), 0), ifnull(CAST(nStrikePrice1 AS REAL), 0), sOptionType, trim(sSymbol), id)`

/** The same nearness for the symbol in a column; `word` is the placeholder of the key word. */
export const nearnessInSql = (symbol: string, word: string) => `${room} * CASE
  WHEN ${symbol} NOT BETWEEN substr(${word}, 1, 1) AND ${word} || '~' THEN 3
  WHEN ${symbol} = ${word} THEN 0
  WHEN ${symbol} > ${word} THEN 1
  WHEN substr(${word}, 1, length(${symbol})) = ${symbol} THEN 2
  ELSE 3 END`
