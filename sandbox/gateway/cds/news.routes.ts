/*
 * Serves news about one company, a sector or the whole market, along with filings by exchange.
 * Articles come from the corporate module and are filtered, cut to a page and only then turned
 * into rows. Rows about a company carry its scrips, whereas sector rows carry the name of the
 * sector.
 */
import { clock, dayText, spelledDay, timeText } from '../../clock'
import { articlesOf, latestArticles, talkOfTheDay, type Article } from '../../corporate/articles'
import { knownFirms } from '../../corporate/firms'
import { pageOf } from '../gateway'
import { aboutCompany, company, corporate, rows, scripsOf, type Row } from './reply'

/**
 * Midnight and noon both leave 0 after the division by 12 and are shown as 12: 00:05:09 becomes
 * 12:05:09 AM. Minutes and seconds are padded again because Number drops their leading zeros.
 */
const clockHour = (moment: number) => {
  const [hour = 0, minute = 0, second = 0] = timeText(moment).split(':').map(Number)
  const two = (part: number) => String(part).padStart(2, '0')
  return `${hour % 12 || 12}:${two(minute)}:${two(second)} ${hour < 12 ? 'AM' : 'PM'}`
}

/** "6/27/2025 9:15:03 AM" */
const americanStamp = (moment: number): string => {
  // The parts arrive as year, month and day; Number takes the leading zero from month and day.
  const [year, month, day] = dayText(moment).split('-')
  return `${Number(month)}/${Number(day)}/${year} ${clockHour(moment)}`
}

const scripNews = ({ no, firm, at, heading, text }: Article): Row => ({
  SNo: no,
  Heading: heading,
  ArtText: text,
  Date: americanStamp(at),
  Time: timeText(at),
  CompanyCode: firm.isin.slice(3, 7),
  ISIN: firm.isin,
  ...scripsOf(firm),
})

const sectorNews = ({ no, firm, at, caption, heading }: Article): Row => ({
  SNo: no,
  Caption: caption,
  Heading: heading,
  Date: spelledDay(at),
  Time: timeText(at),
  SectorName: firm.sector,
})

/**
 * A code is the position of the sector in the order of its first appearance among the known firms,
 * starting at 1. Nothing stores it, so a change in that order changes the codes.
 */
const sectors = () =>
  [...new Set(knownFirms.map(({ sector }) => sector))].map((name, i) => ({
    SectorName: name,
    SectorCode: String(i + 1),
  }))

export const marketNews = (): Row[] => latestArticles().map(sectorNews)

export const routes = [
  aboutCompany(`${company}/:count/GetScripWiseNewsData`, (firm, { count }) =>
    pageOf(articlesOf(firm), '1', count).map(scripNews),
  ),
  corporate(':count/GetHotPursuitData', ({ params }) =>
    rows(
      talkOfTheDay(Number(params.count) || 10).map(({ firm, heading }) => ({
        Heading: heading,
        Date: americanStamp(clock.now()),
        Time: timeText(clock.now()),
        ...scripsOf(firm),
      })),
    ),
  ),
  corporate('-/-/GetSectorList', () => rows(sectors())),
  corporate(':sector/:page/:size/GetSectorWiseNewsData', ({ params }) => {
    // The code is resolved through the same list that GetSectorList hands out. An unknown one
    // leaves the sector undefined, which matches no firm.
    const sector = sectors().find(({ SectorCode }) => SectorCode === params.sector)?.SectorName
    const news = latestArticles().filter(({ firm }) => firm.sector === sector)
    return rows(pageOf(news, params.page, params.size).map(sectorNews))
  }),
  corporate(':no/GetSectorWiseNewsDetails', ({ params }) =>
    rows(
      latestArticles()
        .filter(({ no }) => no === params.no)
        .map((article) => ({ ...sectorNews(article), ArtText: article.text })),
    ),
  ),
  corporate(':exchange/:page/:size/GetAnnouncement', ({ params }) => {
    // Case is ignored and only the beginning counts, so nse and NSE_EQ ask for the same filings.
    // Any other exchange gets none.
    const place = params.exchange?.toUpperCase()
    // Companies file with the exchanges that list their shares.
    const filings = latestArticles().filter(({ firm }) =>
      place?.startsWith('BSE') ? firm.bse : place?.startsWith('NSE') && firm.nse,
    )
    return rows(
      pageOf(filings, params.page, params.size).map(({ firm, at, caption, heading }) => ({
        Caption: caption,
        CompanyCode: firm.isin.slice(3, 7),
        CompanyLongName: firm.name,
        Date: spelledDay(at),
        Memo: heading,
        Symbol: firm.symbol,
        ...scripsOf(firm),
      })),
    )
  }),
]
