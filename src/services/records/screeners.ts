import { amount, count, flag, id, record, rows, text, token, type Kind, type Read } from '@/core/kinds'
import { fieldsOf } from './shapes'

/** A screener group: two scans of one measure, such as the day's gainers and losers, or a list of market statistics. */
export const screenerGroup = record({
  GroupId: token,
  GroupName: text,
  /** "Price Based", "Volume Based", "OI Based" or "Market Diary" */
  Category: text,
  Description: text,
  /** The kind of picture on its card. */
  ImagePath: text,
  /** "T" for a technical scan. */
  FundamentalTechnical: text,
  /** At least 1 while it is enabled. */
  IsEnabled: count,
  ...fieldsOf(text, 'ScannerName_1', 'ScannerName_2', 'RedisKeyPrefix_1', 'RedisKeyPrefix_2'),
  ...fieldsOf(token, 'ScannerId_1', 'ScannerId_2'),
  /** Whether it serves the segment. */
  ...fieldsOf(flag, 'EqAllowed', 'DervAllowed', 'CommAllowed', 'CurrAllowed'),
})
export type ScreenerGroupRow = Read<typeof screenerGroup> & {
  /** Set in the lists of favourites that the phone stores. */
  Favourite?: boolean
}

/** An index or a sector by which a scan can be narrowed. */
export const indexSector = record({
  Name: text,
  /** 1 index, 2 sector */
  Flag: id,
  /** The mapped id. */
  nMktSegId: id,
  Exchange: text,
  Code: text,
})
export type IndexSectorRow = Read<typeof indexSector>

export type ScanQuery = {
  /** The mapped id. */
  segment: number
  /** An index or a sector, or "All". */
  index: string
  /** The scan's `RedisKeyPrefix`. */
  scan: string
  /** "FUT", "OPT", "CE", "PE", "All", or "-" for shares. */
  instrument: string
  /** "Near", "Next", "Far", or "-" for shares. */
  expiry: string
}

/** A scrip that a scan has found. */
export const scanResult = record({
  sSymbol: text,
  sSeries: text,
  sInstrumentName: text,
  /** "XX" when it is no option. */
  sOptionType: text,
  sSectorName: text,
  /** The mapped id. */
  nMarketSegmentId: id,
  nToken: token,
  nLTP: amount,
  /** In per cent. */
  nPercChange: amount,
  /** Seconds since 1980, "0" for none. */
  nExpiryDate: text,
  nStrikePrice: text,
  /** The scan's own measure. */
  sData: text,
  ...fieldsOf(amount, 'nVolume', 'nOpenInterest', 'nData', 'nClose', 'nOpen', 'nHigh', 'nLow'),
})
export type ScanResult = Read<typeof scanResult>

const bothTabs = record({ advance: rows(scanResult), decline: rows(scanResult) })

/** The reply of "Advance / Decline": both tabs at once, by index or sector. */
export type AdvancesAndDeclines = Record<string, Read<typeof bothTabs>>

export const scanResults: Kind<ScanResult[] | AdvancesAndDeclines> = (value) => {
  if (!value || typeof value !== 'object' || Array.isArray(value)) return rows(scanResult)(value)
  const groups = Object.entries(value)
  if (groups.some(([, group]) => typeof group !== 'object')) return []
  return Object.fromEntries(groups.map(([name, group]) => [name, bothTabs(group)]))
}
