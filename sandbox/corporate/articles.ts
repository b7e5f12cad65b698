/*
 * Turns the earnings and corporate actions of companies into short news items, and names the day's
 * biggest movers. Each item goes through one builder, which derives its number and time of day
 * from its content, so building it again gives the same item. The list for the well-known
 * companies is kept in two module variables and rebuilt when the hour changes.
 */
import { clock, DAY } from '../clock'
import type { Instrument } from '../market/instrument'
import { movers } from '../market/movers'
import { segments } from '../market/segments'
import { chance, scatter } from '../random'
import { actionsOf, latestQuarter, quarterName, resultsDay } from './actions'
import { earningsOf } from './figures'
import { firmOf, knownFirms, type Firm } from './firms'

/** Something to read about a company. */
export interface Article {
  /** The same article has the same number on every list. */
  no: string
  firm: Firm
  at: number
  /** "Results", "Dividend" … */
  caption: string
  heading: string
  /** HTML */
  text: string
}

const HOUR = DAY / 24

function article(
  firm: Firm,
  day: number,
  caption: string,
  heading: string,
  ...paragraphs: string[]
): Article {
  // Hashing company, day and heading keeps the number stable between calls; `>>> 0` makes it
  // unsigned, so it carries no minus sign.
  const no = String(scatter(`${firm.isin}${day}${heading}`) >>> 0)
  // The draw is in minutes, so 570 adds nine and a half hours to `day`. It is seeded by the
  // article's own number and thus stays the same.
  const at = day + chance(`hour ${no}`).whole(9.5 * 60, 19 * 60) * (HOUR / 60)
  return { no, firm, at, caption, heading, text: paragraphs.map((text) => `<p>${text}</p>`).join('') }
}

const percent = (now: number, before: number) => (100 * (now - before)) / before
const crores = (amount: number) => `Rs. ${amount.toFixed(2)} crore`

function resultsArticle(firm: Firm, quarter: number): Article {
  const now = earningsOf(firm, quarter, 'C')
  // Four quarters back is the same season a year earlier, so the seasonal factor does not distort
  // the change.
  const before = earningsOf(firm, quarter - 4, 'C')
  const change = percent(now.profit, before.profit)
  const moved = `${change < 0 ? 'declines' : 'rises'} ${Math.abs(change).toFixed(2)}%`
  return article(
    firm,
    resultsDay(firm, quarter),
    'Results',
    `${firm.name}: consolidated net profit ${moved} in the ${quarterName(quarter)}`,
    `Net profit of ${firm.name} ${moved} to ${crores(now.profit)} in the ${quarterName(quarter)}, against ${crores(before.profit)} a year before.`,
    `Sales stood at ${crores(now.sales)}, against ${crores(before.sales)}.`,
  )
}

/** What was written about a company between two moments, the latest first. */
export function articlesOf(firm: Firm, from = clock.now() - 500 * DAY): Article[] {
  const latest = latestQuarter(firm)
  const results = [0, 1, 2, 3, 4, 5].map((step) => resultsArticle(firm, latest - step))
  // Actions up to 90 days ahead are asked for because the news carries the day of announcement,
  // which may already be past; the filter below drops what is still to come.
  const notices = actionsOf(firm, from, clock.now() + 90 * DAY).map(({ announcedAt, kind, text }) =>
    article(
      firm,
      announcedAt,
      kind,
      `${firm.name}: ${text}`,
      `${firm.name} has informed the exchanges: ${text}.`,
    ),
  )
  return [...results, ...notices]
    .filter(({ at }) => at >= from && at <= clock.now())
    .sort((a, b) => b.at - a.at)
}

let shown: Article[] = []
let shownFor = ''

/** The past weeks' news about the well-known companies, the latest first. */
export function latestArticles(): Article[] {
  const hour = `${clock.today()} ${Math.floor(clock.now() / HOUR)}`
  if (shownFor !== hour) {
    shownFor = hour
    shown = knownFirms.flatMap((firm) => articlesOf(firm, clock.now() - 45 * DAY)).sort((a, b) => b.at - a.at)
  }
  // Filtering also hands out a new array, so a caller that sorts it leaves the kept list alone.
  return shown.filter(({ at }) => at <= clock.now())
}

/** The shares that move most today, with what there is to say about them. */
export function talkOfTheDay(count: number): { share: Instrument; firm: Firm; heading: string }[] {
  // For a count of 5 this takes 3 gainers and up to 3 losers, and the cut below drops the last
  // one.
  const half = Math.ceil(count / 2)
  const most = [...movers('gainers', segments.nse.id, half), ...movers('losers', segments.nse.id, half)]
  return most.slice(0, count).flatMap(({ instrument, change }) => {
    const firm = firmOf(instrument)
    const heading = `${firm?.name ?? ''} ${change < 0 ? 'slides' : 'gains'} ${Math.abs(change).toFixed(2)}%`
    return firm ? [{ share: instrument, firm, heading }] : []
  })
}
