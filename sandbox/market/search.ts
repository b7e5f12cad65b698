import type { Instrument } from './instrument'
import { instruments } from './instruments'
import { searchText } from './search-text'

export interface Search {
  /** What somebody typed; words after the first may also name a kind of instrument or an exchange. */
  text: string
  /** Sum of the masks of the segments to look in; -1 for all. */
  segments?: number
  skip?: number
  count?: number
}

/** Kinds in the order in which people look for them. */
const kinds = [
  ...['EQUITIES', 'FUTIDX', 'FUTSTK', 'FUTCOM', 'FUTCUR', 'FUTIRC', 'FUTIRD', 'FUTIRF', 'FUTIRT', 'FUTIVX'],
  ...['COMDTY', 'OPTIDX', 'OPTSTK', 'OPTFUT', 'OPTCUR', 'OPTIRC', 'OPTIRD', 'OPTIRF', 'OPTIRT', 'OPTIVX'],
]
const seriesOrder = ['EQ', 'BE', 'A', 'B', 'E', 'T', 'ST', 'SS', 'SM', 'Z', 'N2', 'N5', 'N6', 'ZP']
const segmentOrder = [1, 8, 512, 2, 4, 16, 64, 2048, 268_435_456, 32_768, 16_384]

const place = <T>(order: readonly T[], value: T) => {
  const found = order.indexOf(value)
  return found < 0 ? order.length : found
}

/** Words that narrow a search when they do not stand first. */
const scopes: Readonly<Record<string, (row: Instrument) => boolean>> = {
  EQUITIES: (row) => row.sInstrumentName === 'EQUITIES',
  FUT: (row) => row.sInstrumentName.startsWith('FUT'),
  OPT: (row) => row.sInstrumentName.startsWith('OPT'),
  COMMDTY: (row) => /^(FUTCOM|OPTFUT|COMDTY)$/.test(row.sInstrumentName),
  CURNCY: (row) => /^(FUT|OPT)(CUR|IR.)$/.test(row.sInstrumentName),
  ...Object.fromEntries(
    ['NSE', 'BSE', 'MCX', 'NCDEX', 'NSECDS', 'BSECDX', 'NSECOMM', 'BSECOMM', 'MSX'].map((exchange) => [
      exchange,
      (row: Instrument) => row.sExchange === exchange,
    ]),
  ),
}

interface Entry {
  row: Instrument
  kind: number
  /** " RELIANCE INDUSTRIES RELIANCE EQ ": a word is found with the blank before it. */
  words: string
}

const wordsOf = (text: string) =>
  text
    .toUpperCase()
    .split(/[^A-Z0-9]+/)
    .filter(Boolean)

const byRank = (a: Instrument, b: Instrument) =>
  place(seriesOrder, a.sSeries) - place(seriesOrder, b.sSeries) ||
  place(segmentOrder, a.nMarketSegmentId) - place(segmentOrder, b.nMarketSegmentId) ||
  a.nSpread - b.nSpread ||
  a.nExpiryDate - b.nExpiryDate ||
  a.nStrikePrice - b.nStrikePrice ||
  (a.sOptionType < b.sOptionType ? -1 : a.sOptionType > b.sOptionType ? 1 : 0) ||
  (a.sSymbol < b.sSymbol ? -1 : a.sSymbol > b.sSymbol ? 1 : 0)

let index: Entry[] = []
let indexed: readonly Instrument[] | undefined

/** Everything that can be found, in the part of its order that no search text changes. */
function entries(): Entry[] {
  if (indexed === instruments.all) return index
  indexed = instruments.all
  index = indexed
    .filter(({ nIsIndex }) => !nIsIndex)
    .sort(byRank)
    .map((row) => ({
      row,
      kind: place(kinds, row.sInstrumentName),
      words: ` ${wordsOf(searchText(row)).join(' ')} `,
    }))
  return index
}

/** The instruments that fit a text, those first that people most likely mean. Indices are never among them. */
export function search({ text, segments = -1, skip = 0, count = 25 }: Search): Instrument[] {
  const typed = wordsOf(text)
  const filters = typed.slice(1).flatMap((word) => scopes[word] ?? [])
  const words = typed.filter((word, at) => at === 0 || !scopes[word])
  const last = words.pop()
  if (!last) return []
  const sought = [...words.map((word) => ` ${word} `), ` ${last}`]
  const key = text.trim().toUpperCase().split(' ')[0] ?? ''
  const ranks: Instrument[][] = []
  for (const { row, kind, words: there } of entries()) {
    if (!(segments & row.nMarketSegmentId)) continue
    if (!sought.every((word) => there.includes(word)) || !filters.every((fits) => fits(row))) continue
    const rank = kind * 4 + (row.sSymbol.startsWith(key) ? 0 : 2) + (key.startsWith(row.sSymbol) ? 0 : 1)
    ;(ranks[rank] ??= []).push(row)
  }
  return ranks.flat().slice(skip, skip + count)
}
