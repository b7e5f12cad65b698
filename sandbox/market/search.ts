import { MONTHS } from '../clock'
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

/** " RELIANCE INDUSTRIES RELIANCE EQ ": a word is found with the blank before it. */
const spaced = (text: string) => ` ${wordsOf(text).join(' ')} `

const known = new WeakMap<Instrument, string>()

function wordsOfRow(row: Instrument): string {
  let words = known.get(row)
  if (!words) known.set(row, (words = spaced(searchText(row))))
  return words
}

/** Beside numbers, these are the words of a contract that do not come from its underlying. */
const ofContracts = [...kinds, ...Object.keys(scopes), ...MONTHS, 'FUTSPT', 'CE', 'PE'].join(' ')

/** The instruments that fit a text, those first that people most likely mean. Indices are never among them. */
export function search({ text, segments = -1, skip = 0, count = 25 }: Search): Instrument[] {
  const typed = wordsOf(text)
  const filters = typed.slice(1).flatMap((word) => scopes[word] ?? [])
  const words = typed.filter((word, at) => at === 0 || !scopes[word])
  const last = words.pop()
  if (!last) return []
  const sought = [...words.map((word) => ` ${word} `), ` ${last}`]
  const fits = (row: Instrument) =>
    !row.nIsIndex &&
    segments & row.nMarketSegmentId &&
    filters.every((narrows) => narrows(row)) &&
    sought.every((word) => wordsOfRow(row).includes(word))

  const found = instruments.lasting.filter(fits)
  // Shares come first: a page that they fill needs no contracts.
  if (found.filter((row) => row.sInstrumentName === 'EQUITIES').length < skip + count) {
    const candidates = instruments.contracts(({ segment, symbol, name }) => {
      const there = spaced(`${symbol} ${name} ${segment.exchange} ${ofContracts}`)
      return (
        (segments & segment.mask) !== 0 && sought.every((word) => /^ \d/.test(word) || there.includes(word))
      )
    })
    for (const row of candidates) if (fits(row)) found.push(row)
  }

  const key = text.trim().toUpperCase().split(' ')[0] ?? ''
  const rankOf = ({ sInstrumentName, sSymbol }: Instrument) =>
    place(kinds, sInstrumentName) * 4 + (sSymbol.startsWith(key) ? 0 : 2) + (key.startsWith(sSymbol) ? 0 : 1)
  return found.sort((a, b) => rankOf(a) - rankOf(b) || byRank(a, b)).slice(skip, skip + count)
}
