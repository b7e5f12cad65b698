import type { Numeric } from '@/market/numbers'

/** A screener group: two scans of one measure, such as the day's gainers and losers, or a list of market statistics. */
export type ScreenerGroupRow = {
  GroupId: Numeric
  GroupName: string
  /** "Price Based", "Volume Based", "OI Based" or "Market Diary" */
  Category: string
  Description: string
  /** The kind of picture on its card. */
  ImagePath: string
  /** "T" for a technical scan. */
  FundamentalTechnical: string
  /** At least 1 while it is enabled. */
  IsEnabled: Numeric
  /** Set in the lists of favourites that the phone stores. */
  Favourite?: boolean
} & Record<'ScannerName_1' | 'ScannerName_2' | 'RedisKeyPrefix_1' | 'RedisKeyPrefix_2', string> &
  Record<'ScannerId_1' | 'ScannerId_2', Numeric> &
  /** 1 when it serves the segment. */
  Record<'EqAllowed' | 'DervAllowed' | 'CommAllowed' | 'CurrAllowed', Numeric>

/** An index or a sector by which a scan can be narrowed. */
export type IndexSectorRow = {
  Name: string
  /** 1 index, 2 sector */
  Flag: Numeric
  /** The mapped id. */
  nMktSegId: Numeric
  Exchange: string
  Code: string
}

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
export type ScanResult = {
  sSymbol: string
  sSeries?: string
  sInstrumentName: string
  /** "XX" when it is no option. */
  sOptionType?: string
  sSectorName: string
  /** The mapped id. */
  nMarketSegmentId: number
  nToken: Numeric
  nLTP?: string
  nPercChange?: string
  nVolume: Numeric
  nOpenInterest?: Numeric
  /** Seconds since 1980, "0" for none. */
  nExpiryDate?: string
  nStrikePrice?: string
  nData: Numeric
  /** The scan's own measure. */
  sData: string
} & Partial<Record<'nClose' | 'nOpen' | 'nHigh' | 'nLow', Numeric>>

/** The reply of "Advance / Decline": both tabs at once, by index or sector. */
export type AdvancesAndDeclines = Record<string, { advance?: ScanResult[]; decline?: ScanResult[] }>
