import type { ScripRow } from '@/core/database'
import { indianNow } from '@/platform/indian-time'

// The search index knows an expiry only as "29DEC2026" and "DEC", a strike without trailing zeros, and the kinds as
// FUT, OPT, CE and PE. Every word of a search must match whole, except the last, which may be a prefix.

const monthNames =
  'JANUARY FEBRUARY MARCH APRIL MAY JUNE JULY AUGUST SEPTEMBER OCTOBER NOVEMBER DECEMBER'.split(' ')
const months = monthNames.map((name) => name.slice(0, 3))

const indexWords = new Map([
  ...monthNames.map((name) => [name, name.slice(0, 3)] as const),
  ...Object.entries({
    SEPT: 'SEP',
    FUTURE: 'FUT',
    FUTURES: 'FUT',
    OPTION: 'OPT',
    OPTIONS: 'OPT',
    CALL: 'CE',
    PUT: 'PE',
  }),
])

const month = `(?<month>${months.join('|')})`
const day = '(?<day>0?[1-9]|[12]\\d|3[01])(?:ST|ND|RD|TH)?'
/** "DEC'26", "DEC26" or "DEC2026". A year after a blank is handled apart, since it may be a strike. */
const year = "(?: ?'|(?=\\d))(?:20)?(?<year>\\d\\d)"
const dayFirst = new RegExp(`^(?<before>|.*? )${day}(?: OF | ?)${month}(?:${year})?(?<after>| .*)$`)
const monthFirst = new RegExp(`^(?<before>|.*? )${month} ${day}(?<after>| .*)$`)
const monthAndYear = new RegExp(` ${month}'\\d\\d(?= |$)`)
/** The legs in a spread's name, "DEC-JAN". The index has only the near one. */
const spreadLegs = new RegExp(` ((${months.join('|')})-(?:${months.join('|')}))(?= |$)`)

/** The spread that an upper-case search text names: "DEC-JAN". */
export const legsIn = (text: string) => spreadLegs.exec(text)?.[1]

/** Replaces everything but the date. The first word stays as it is, because it names the instrument. */
const inIndexWords = (text: string) =>
  text
    .replace(/[‘’]/g, "'")
    .replace(/\s+/g, ' ')
    .replace(/([ \d])([A-Z]+)/g, (_, before: string, word: string) => before + (indexWords.get(word) ?? word))
    .replace(/(\d),(?=\d)/g, '$1')
    .replace(/ \d+\.\d*0(?= |$)/g, (strike) => ` ${Number(strike)}`)
    .replace(spreadLegs, ' $2')

/** The year in which this day next occurs, today included. */
function nextYearOf(dayOfMonth: number, monthName: string, today: Date) {
  const distance = months.indexOf(monthName) - today.getMonth() || dayOfMonth - today.getDate()
  return today.getFullYear() + Number(distance < 0)
}

type DateInText = Record<'before' | 'day' | 'month' | 'after', string> & { year?: string }

function withExpiry(date: RegExpExecArray, today: Date) {
  const { before, day, month, year, after } = date.groups as DateInText
  const expiry = day.padStart(2, '0') + month
  if (year) return [`${before}${expiry}20${year}${after}`]
  const yearApart = /^ 20\d\d(?= |$)/.test(after) ? [`${before}${expiry}${after.trimStart()}`] : []
  // As the last word, "29DEC" matches that day of any year.
  const anyYear = `${before}${after.trimStart()} ${expiry}`.replace('  ', ' ').trim()
  if (!after) return [anyYear]
  // If the user's own last word is unfinished it has to stay last, and the expiry needs a year.
  return [...yearApart, anyYear, `${before}${expiry}${nextYearOf(Number(day), month, today)}${after}`]
}

/**
 * The texts to try for an upper-case search text, the likeliest first: "NIFTY 29 DECEMBER FUTURE" begins with
 * "NIFTY FUT 29DEC". The text as typed is always among them, because a name may contain a month, "FUTURE" or "7.10".
 */
export function readingsOf(typed: string, today = indianNow()) {
  const text = inIndexWords(typed)
  const undated = [typed, text.replace(monthAndYear, ' $<month>')]
  const shownDate = dayFirst.exec(text)
  // Taken literally, "25 JAN" would also find strikes such as 85.25, so a date in the app's own form goes first.
  if (shownDate) return [...new Set([...withExpiry(shownDate, today), typed, text])]
  const spokenDate = monthFirst.exec(text)
  if (!spokenDate) return [...new Set(undated)]
  // "DEC 22" may be a month and the start of a strike. With the month written out it is more likely a date.
  const dated = withExpiry(spokenDate, today)
  return [...new Set(monthFirst.test(typed) ? [...undated, ...dated] : [...dated, ...undated])]
}

/**
 * Whether a hit is an option of another day than the one in the text. Taken literally, "25 DEC" also matches the strike
 * 85.25 of any day in December. The text's only number may be the strike, though: "IDEA 10 DEC CE".
 */
export function hasWrongExpiry(typed: string, hit: Pick<ScripRow, 'nExpiryDate1' | 'nStrikePrice1'>) {
  const text = inIndexWords(typed)
  const day = (dayFirst.exec(text) ?? monthFirst.exec(text))?.groups?.day
  const strike = Number(hit.nStrikePrice1)
  if (!day || !(strike > 0) || parseInt(hit.nExpiryDate1) === Number(day)) return false
  const numbers = text.split(' ').filter((word) => /^[\d.]+$/.test(word))
  return numbers.length > 1 || !String(strike).startsWith(day)
}
