import { clsConstants } from '@/core/constants'
import { safely } from '@/core/screen/guard'
import { getAlphaMonth, twoDigits } from './names'
import { readDate, type DateValue } from './read-date'

const halfOfDay = (hour: number) => (hour >= 12 ? 'PM' : 'AM')
/** The hour on a twelve-hour clock, where midnight counts as 0 and noon as 12. */
const shortHour = (hour: number) => hour % 12 || hour

const clock = (...parts: number[]) => parts.map(twoDigits).join(':')
/** "07 Jun `24" */
const dayAndYear = (day: number, month: number, year: number) =>
  `${twoDigits(day)} ${getAlphaMonth(month)} \`${String(year).slice(-2)}`

/** "09:05 AM, 07 Jun `24", or with mode "T" the time alone: "9:05 AM". */
export function getAlertsDateTime(value: DateValue, mode = '') {
  const at = readDate(value)
  return at
    ? alertTime(mode, at.getHours(), at.getMinutes(), at.getDate(), at.getMonth(), at.getFullYear())
    : ''
}

/** As `getAlertsDateTime`, read in UTC. */
export function getUTCsDateTime(value: DateValue, mode = '') {
  const at = readDate(value)
  if (!at) return ''
  return alertTime(
    mode,
    at.getUTCHours(),
    at.getUTCMinutes(),
    at.getUTCDate(),
    at.getUTCMonth(),
    at.getUTCFullYear(),
  )
}

function alertTime(mode: string, hour: number, minute: number, day: number, month: number, year: number) {
  if (mode === 'T') return `${shortHour(hour)}:${twoDigits(minute)} ${halfOfDay(hour)}`
  return `${clock(shortHour(hour), minute)} ${halfOfDay(hour)}, ${dayAndYear(day, month, year)}`
}

/** "2024-06-07 09:05:07" → its numbers; undefined when something is missing. */
function fieldsOf(text: string | undefined | null) {
  const parts = (text ?? '').split(/[ :-]/).map(Number)
  if (parts.length < 6 || parts.slice(0, 6).some(Number.isNaN)) return undefined
  const [year, month, day, hour, minute, second] = parts as [number, number, number, number, number, number]
  return { year, month: month - 1, day, hour, minute, second }
}

/** "2024-06-07 09:05:07" → "09:05:07 AM, 07 Jun `24". */
export function getOrderDateTime(text: string | undefined | null) {
  const at = fieldsOf(text)
  return at ? `${getTradeTime(text)}, ${dayAndYear(at.day, at.month, at.year)}` : ''
}

/** "2024-06-07 09:05:07" → "09:05:07 AM". */
export function getTradeTime(text: string | undefined | null) {
  const at = fieldsOf(text)
  return at ? `${clock(shortHour(at.hour), at.minute, at.second)} ${halfOfDay(at.hour)}` : ''
}

/** Exchange time, seconds since 1 January 1980 by the local clock → "09:05". */
export function ConvertToDateObj(seconds: number | string) {
  const date = new Date(1980, 0, 1, 0, 0, Number(seconds))
  return clock(shortHour(date.getHours()), date.getMinutes())
}

/** The same with its half of the day: "09:05 AM". */
export function ConvertToDateObjAmPM(seconds: number | string) {
  const date = new Date(1980, 0, 1, 0, 0, Number(seconds))
  return `${ConvertToDateObj(seconds)} ${halfOfDay(date.getHours())}`
}

/** "13:30:00" → "13:30 PM": the hour stays as the exchange writes it. */
export const getTimeFormat = (text: string) =>
  safely('CommonMethods', 'getTimeFormat', '', () => {
    if (text === 'NA') return 'NA'
    if (!text) return ''
    return `${text.slice(0, 5)} ${halfOfDay(Number(text.split(':')[0]))}`
  })

/** "7-Jun-2024 3:35", the time in UTC. */
export const getRecoDateTime = (value: DateValue) =>
  safely('CommonMethods', 'getRecoDateTime', '', () => {
    const date = validDate(value)
    return `${date.getDate()}-${getAlphaMonth(date.getMonth())}-${date.getFullYear()} ${date.getUTCHours()}:${date.getUTCMinutes()}`
  })

/** "07-Jun-2024 09:05:07" */
export const getAddendumNoticeDateFormat = (value: DateValue) =>
  safely('CommonMethods', 'getAddendumNoticeDateFormat', '', () => {
    const date = validDate(value)
    return `${getCDSDate(date)} ${clock(date.getHours(), date.getMinutes(), date.getSeconds())}`
  })

/** Where an issue stands whose day is "dd/mm/yyyy": ahead, today or over. */
export const dateCompare = (text: string) =>
  safely('clsCommonMethods', 'dateCompare', '', () => {
    const [day, month, year] = text.split('/').map(Number) as [number, number, number]
    const ahead = calendarDay(validDate(new Date(year, month - 1, day))) - calendarDay(new Date())
    if (ahead > 0) return clsConstants.C_S_IPO_ORDERSTATUS_UPCOMMING
    return ahead < 0 ? clsConstants.C_S_IPO_ORDERSTATUS_CLOSED : clsConstants.C_S_IPO_ORDERSTATUS_ONGOING
  })

/** Calendar days between two dates, whatever their order and time of day. */
export function CalculateDays(from?: DateValue | null, to?: DateValue | null) {
  const [first, second] = [from, to].map(readDate)
  return first && second ? Math.abs(calendarDay(second) - calendarDay(first)) : 0
}

/** Whole days from one moment to a later one; 0 when one of them is none. */
export function dateDifferenceInDay(from: DateValue, to: DateValue) {
  const [first, second] = [from, to].map(readDate)
  return first && second ? Math.trunc((second.getTime() - first.getTime()) / 86_400_000) : 0
}

/** "25JAN2024", "2024-01-25" or "25-Jan-2024" → "25 JAN 2024"; what is no date comes back as it is. */
export function getFormattedExpirydate(expiry: string) {
  const text = String(expiry ?? '').trim()
  const named = /^(\d{1,2})[ -]?([A-Za-z]{3})[A-Za-z]*[ -]?(\d{4})/.exec(text)
  if (named) return `${twoDigits(Number(named[1]))} ${named[2]!.toUpperCase()} ${named[3]!}`
  const plain = /^(\d{4})-(\d{2})-(\d{2})/.exec(text)
  return plain ? `${plain[3]!} ${getAlphaMonth(Number(plain[2]) - 1).toUpperCase()} ${plain[1]!}` : text
}

/**
 * The day of a mutual-fund order: "2024-06-07T20:00:00.000Z" → "07 Jun 2024". It is the day that the text names: the
 * gateway writes Indian time there, whatever the mark behind it says.
 */
export function mfDateFormat(text: string | undefined | null) {
  const [, year, month, day] = /^(\d{4})-(\d\d)-(\d\d)/.exec(text ?? '') ?? []
  return day ? `${day} ${getAlphaMonth(Number(month) - 1)} ${year!}` : ''
}

/** Bidding hours of an issue on a twelve-hour clock: "15:30" → "03:30 PM". */
export function getTime(text: string) {
  const [hour, minute] = (text ?? '').split(':').map(Number)
  if (hour == null || minute == null || Number.isNaN(hour + minute)) return text ?? ''
  return `${clock(hour % 12 || 12, minute)} ${halfOfDay(hour)}`
}
export const getOFSTimeFormat = getTime

/** The form in which the corporate-data server takes a day: "07-Jun-2024". Its own output comes back unchanged. */
export function getCDSDate(value: DateValue) {
  const date = readDate(value)
  return date ? `${twoDigits(date.getDate())}-${getAlphaMonth(date.getMonth())}-${date.getFullYear()}` : ''
}

/** The calendar day as a count, free of clock changes. */
const calendarDay = (date: Date) => Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / 86_400_000

function validDate(value: DateValue) {
  const date = readDate(value)
  if (!date) throw new RangeError(`not a date: ${String(value)}`)
  return date
}
