import { record, text, token, type Read } from '@/core/kinds'
import { listings } from './corporate-reply'

export const scripNews = record({
  ...listings,
  Heading: text,
  ArtText: text,
  /** "6/27/2025 9:15:03 AM" */
  Date: text,
  /** "09:15" */
  Time: text,
  CompanyCode: token,
  SNo: token,
  ISIN: text,
})
export type ScripNews = Read<typeof scripNews>

export const hotPursuitRow = record({ ...listings, Heading: text, Date: text, Time: text })
export type HotPursuitRow = Read<typeof hotPursuitRow>

export const newsSector = record({ SectorName: text, SectorCode: token })
export type NewsSector = Read<typeof newsSector>

export const sectorNews = record({
  Caption: text,
  Heading: text,
  SNo: token,
  /** "27-Jun-2025" */
  Date: text,
  SectorName: text,
  Time: text,
})
export type SectorNews = Read<typeof sectorNews>

export const sectorNewsArticle = record({ ArtText: text, Heading: text, Date: text, Time: text })

export const announcement = record({
  ...listings,
  Caption: text,
  CompanyCode: token,
  CompanyLongName: text,
  Date: text,
  Memo: text,
  Symbol: text,
})
export type Announcement = Read<typeof announcement>
