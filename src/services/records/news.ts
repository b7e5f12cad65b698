import type { Numeric } from '@/market/numbers'
import type { CDSListings } from './corporate-reply'

export type ScripNews = CDSListings & {
  Heading: string
  ArtText: string
  /** "6/27/2025 9:15:03 AM" */
  Date: string
  /** "09:15" */
  Time: string
  CompanyCode: Numeric
  SNo: Numeric
  ISIN: string
}

export type HotPursuitRow = CDSListings & { Heading: string; Date: string; Time: string }

export type NewsSector = { SectorName: string; SectorCode: Numeric }

/** `Date` is "27-Jun-2025". */
export type SectorNews = {
  Caption: string
  Heading: string
  SNo: Numeric
  Date: string
  SectorName: string
  Time: string
}
export type SectorNewsArticle = { ArtText: string; Heading: string; Date: string; Time: string }

export type Announcement = CDSListings & {
  Caption: string
  CompanyCode: Numeric
  CompanyLongName: string
  Date: string
  Memo: string
  Symbol: string
}
