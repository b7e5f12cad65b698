import { CommonMethods } from '@/core/common'
import { CDS_NSE, CDS_PAGE_SIZE } from '@/core/constants/market/corporate-data'
import { logError } from '@/core/log'
import { Model } from '@/core/screen'
import { g } from '@/core/state'
import { CDSServicesProvider, rowsOf } from '@/services'
import type { Announcement, NewsSector, SectorNews as SectorNewsRow } from '@/services/records'
import { paged, type Loaded } from '@/ui/components'
import type { ArticleReader } from './article-reader'
import { ageOf } from './articles'

export type SectorNewsItem = { SNo: string; Heading: string; Caption: string; agoDate: string }

export type AnnouncementItem = {
  /** Announcements have no number of their own. */
  id: string
  Caption: string
  CompanyName: string
  Memo: string
  /** "19 Dec' 24" */
  Date: string
}

/** "19-Dec-2024" → "19 Dec' 24"; "" when there is none. */
export function listDate(date: string) {
  const [day, month, year] = date.trim().split(/[-/ ]/)
  return day && month && year ? `${day} ${month}' ${year.slice(2, 4)}` : ''
}

/** "19-Dec-2024" and "14:35" → "19/12/2024 14:35 PM". The hour stays as the server writes it. */
export function articleDate(date: string, time: string) {
  const [day, month, year] = date.trim().split(/[-/ ]/)
  if (!day || !month || !year) return ''
  const at = CommonMethods.getNumericMonth(month.toUpperCase())
  const number = at && String(Number(at) + 1).padStart(2, '0')
  return `${day}/${number}/${year} ${CommonMethods.getTimeFormat(time)}`.trim()
}

const sectorNewsItem = (row: SectorNewsRow): SectorNewsItem => ({
  SNo: String(row.SNo).trim(),
  Heading: row.Heading.trim(),
  Caption: row.Caption.trim(),
  agoDate: ageOf(row),
})

export const announcementItem = (row: Announcement): AnnouncementItem => {
  const [Caption, Memo] = [row.Caption.trim(), row.Memo.trim()]
  const id = [row.CompanyCode, row.Date, Caption, Memo].join('|')
  return { id, Caption, Memo, CompanyName: row.CompanyLongName.trim(), Date: listDate(row.Date) }
}

/** Opens an article of a sector's news, which stands alone. */
export const readSectorNews = (reader: ArticleReader, { SNo, Heading }: SectorNewsItem) =>
  reader.fetch(Heading, async () => {
    const [article] = rowsOf(await CDSServicesProvider.getSectorWiseNewsDetails(`${SNo}/`))
    return article && { ...article, date: articleDate(article.Date, article.Time) }
  })

interface Options {
  /** Shows so many and asks for no further page. */
  most?: number
}

/** One page of a paged list, cut short where a screen shows only the beginning. */
const pageOf = <Item>(items: Item[], { most }: Options) => ({
  rows: items.slice(0, most),
  isLast: most !== undefined || items.length < CDS_PAGE_SIZE,
})

/**
 * News by sector, shown by `sector-news.component.vue`. `load` fetches the sectors once, and the news of the first:
 *
 *     readonly sectorNews = new SectorNewsList(this.reader)               // with further pages
 *     readonly sectorNews = new SectorNewsList(this.reader, { most: 4 })  // a section of another screen
 */
export class SectorNewsList extends Model {
  sectors: Loaded<NewsSector[]> = { state: 'loading' }
  chosen?: NewsSector
  showsSectors = false
  readonly news = paged<SectorNewsItem>({
    id: ({ SNo }) => SNo,
    read: (page) => this.read(page),
  })

  constructor(
    private readonly reader: ArticleReader,
    private readonly options: Options = {},
  ) {
    super()
  }

  get selectedSector() {
    return this.chosen?.SectorName ?? ''
  }

  async load() {
    if (this.sectors.state === 'ready' && this.sectors.data.length) return this.news.load()
    this.sectors = { state: 'loading' }
    try {
      const listed = rowsOf(await CDSServicesProvider.getSectorList('-/-/'))
      // The news are asked for by the sector's code.
      const sectors = listed.filter(({ SectorCode }) => SectorCode !== '')
      this.sectors = { state: 'ready', data: sectors }
      // While this was loading, another request may have come back and a sector may have been chosen.
      if (sectors[0] && !this.chosen) await this.choose(sectors[0])
    } catch (error) {
      logError('SectorNews', 'load', error)
      this.sectors = { state: 'failed', reason: 'The news could not be loaded.' }
    }
  }

  choose(sector: NewsSector | undefined) {
    this.chosen = sector
    return this.news.reset()
  }

  chooseByCode(code: NewsSector['SectorCode']) {
    return this.choose(this.sectors.data?.find(({ SectorCode }) => SectorCode === code))
  }

  showSectors(isOpen: boolean) {
    this.showsSectors = isOpen
  }

  open(item: SectorNewsItem) {
    return readSectorNews(this.reader, item)
  }

  private async read(page: number) {
    if (!this.chosen) return pageOf([], this.options)
    const tail = `${this.chosen.SectorCode}/${page}/${CDS_PAGE_SIZE}/`
    const rows = rowsOf(await CDSServicesProvider.getSectorWiseNews(tail))
    return pageOf(rows.map(sectorNewsItem), this.options)
  }
}

/** What companies have told an exchange, shown by `announcements.component.vue`. `list.load()` fetches the first page. */
export class Announcements extends Model {
  announcementExchange = CDS_NSE
  showsExchanges = false
  /** The announcement that is unfolded; "" for none. */
  unfolded = ''
  readonly list = paged<AnnouncementItem>({
    id: ({ id }) => id,
    read: (page) => this.read(page),
  })

  constructor(private readonly options: Options & { exchanges?: readonly string[] } = {}) {
    super()
  }

  /** Unless they are given, the exchanges that have an index; before those are known, the two with shares. */
  get exchanges(): readonly string[] {
    const { exchanges = g.lstIndicesExchange } = this.options
    return exchanges.length ? exchanges : ['NSE', 'BSE']
  }

  choose(exchange: string) {
    this.announcementExchange = exchange
    this.unfolded = ''
    return this.list.reset()
  }

  showExchanges(isOpen: boolean) {
    this.showsExchanges = isOpen
  }

  toggle({ id }: AnnouncementItem) {
    this.unfolded = this.unfolded === id ? '' : id
  }

  private async read(page: number) {
    const tail = `/${this.announcementExchange}/${page}/${CDS_PAGE_SIZE}`
    const rows = rowsOf(await CDSServicesProvider.getAnnouncement(tail))
    return pageOf(rows.map(announcementItem), this.options)
  }
}
