import { CommonMethods } from '@/core/common'
import { readDate } from '@/core/common/read-date'
import type { clsScripKey } from '@/core/records'
import { clsTradingMethod } from '@/market'
import { indianNow } from '@/platform/indian-time'
import { CDSServicesProvider, rowsOf } from '@/services'
import type { ScripNews } from '@/services/records'

/** An article about a company. */
export type ScripNewsItem = {
  /** The same article has the same number on every list. */
  SNo: string
  CompanyCode: string
  Heading: string
  /** HTML from outside: show it with `RichText` or `firstWordsOf`. */
  ArtText: string
  /** "27 Jun, 9:15 AM", with the year when it isn't this one. */
  date: string
  /** "3 hours ago" */
  readonly agoDate: string
}

type Dated = { Date: string; Time: string }

/** The server repeats the time after the date, in a form of its own. */
const dayOf = ({ Date }: Dated) => Date.trim().split(' ')[0] ?? ''

export const ageOf = (row: Dated) => clsTradingMethod.getAgoTIme(`${dayOf(row)} ${row.Time}`, indianNow())

/** For sorting; 0 for an unreadable date. */
export const momentOf = (row: Dated) => readDate(`${dayOf(row)} ${row.Time}`)?.getTime() ?? 0

/** Written out, because the server puts the month before the day. */
export function dateTextOf(row: Dated) {
  const day = readDate(dayOf(row))
  if (!day) return row.Date
  const year = day.getFullYear() === indianNow().getFullYear() ? '' : ` ${day.getFullYear()}`
  const time = row.Time && CommonMethods.getAlertsDateTime(`${dayOf(row)} ${row.Time}`, 'T')
  return `${day.getDate()} ${CommonMethods.getAlphaMonth(day.getMonth())}${year}${time && `, ${time}`}`
}

export const articleOf = (row: ScripNews, place = 0): ScripNewsItem => ({
  SNo: String(row.SNo).trim() || String(place),
  CompanyCode: String(row.CompanyCode).trim(),
  Heading: row.Heading.trim(),
  ArtText: row.ArtText.trim(),
  date: dateTextOf(row),
  // Articles are kept for hours, so their age is worked out whenever it is read.
  get agoDate() {
    return ageOf(row)
  },
})

/** The latest articles about a scrip's company as the server has them; none is not a failure. */
export async function newsRowsOf({ MktSegId, token }: clsScripKey, count: number) {
  const exchange = clsTradingMethod.getApiExchangeName(MktSegId)
  return rowsOf(await CDSServicesProvider.getScripNews(`/${exchange}/${token}/${count}`))
}

/** The latest articles about a scrip's company. For a future or an option, ask with the key of its share. */
export const newsOf = async (key: clsScripKey, count: number) => (await newsRowsOf(key, count)).map(articleOf)

/** The beginning of an article as plain text, for a card; "..." when there is more. */
export function firstWordsOf(html: string, length = 30) {
  // A parsed document neither runs nor loads anything.
  const text = new DOMParser().parseFromString(html, 'text/html').body.textContent.trim()
  return text.length > length ? `${text.slice(0, length)}...` : text
}
