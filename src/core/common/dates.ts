import { safely } from '@/core/screen/guard'
import { clsConstants } from '@/core/constants'
import { getAlphaMonth, twoDigits } from './names'

type DateValue = Date | string | number

/** Web views differ in whether they read "2024-06-07 09:05:07"; with a "T" in it they all do. */
const toDate = (value: DateValue) =>
  new Date(typeof value === 'string' ? value.replace(/^(\d{4}-\d\d-\d\d) (?=\d)/, '$1T') : value)

const halfOfDay = (hour: number) => (hour >= 12 ? 'PM' : 'AM')
/** The hour on a twelve-hour clock, where midnight counts as 0 and noon as 12. */
const shortHour = (hour: number) => hour % 12 || hour

const clock = (...parts: number[]) => parts.map(twoDigits).join(':')
/** "07 Jun `24" */
const dayAndYear = (day: number, month: number, year: number) =>
  `${twoDigits(day)} ${getAlphaMonth(month)} \`${String(year).slice(-2)}`

/** "09:05 AM, 07 Jun `24", or with mode "T" the time alone: "9:05 AM". */
export function getAlertsDateTime(value: DateValue, mode = '') {
  const date = toDate(value)
  return alertTime(date, mode, !!value, {
    hour: date.getHours(),
    minute: date.getMinutes(),
    day: date.getDate(),
    month: date.getMonth(),
    year: date.getFullYear(),
  })
}

/** As `getAlertsDateTime`, read in UTC. */
export function getUTCsDateTime(value: DateValue, mode = '') {
  const date = toDate(value)
  return alertTime(date, mode, !!value, {
    hour: date.getUTCHours(),
    minute: date.getUTCMinutes(),
    day: date.getUTCDate(),
    month: date.getUTCMonth(),
    year: date.getUTCFullYear(),
  })
}

interface Parts {
  hour: number
  minute: number
  day: number
  month: number
  year: number
}

function alertTime(date: Date, mode: string, given: boolean, { hour, minute, day, month, year }: Parts) {
  if (Number.isNaN(date.getTime())) return ''
  if (mode === 'T' && given) return `${shortHour(hour)}:${twoDigits(minute)} ${halfOfDay(hour)}`
  return `${clock(shortHour(hour), minute)} ${halfOfDay(hour)}, ${dayAndYear(day, month, year)}`
}

/** "2024-06-07 09:05:07" → its numbers; undefined when something is missing. */
function readDateTime(text: string | undefined | null) {
  const parts = (text ?? '').split(/[ :-]/).map(Number)
  if (parts.length < 6 || parts.slice(0, 6).some(Number.isNaN)) return undefined
  const [year, month, day, hour, minute, second] = parts as [number, number, number, number, number, number]
  return { year, month: month - 1, day, hour, minute, second }
}

/** "2024-06-07 09:05:07" → "09:05:07 AM, 07 Jun `24". */
export function getOrderDateTime(text: string | undefined | null) {
  const at = readDateTime(text)
  return at ? `${getTradeTime(text)}, ${dayAndYear(at.day, at.month, at.year)}` : ''
}

/** "2024-06-07 09:05:07" → "09:05:07 AM". */
export function getTradeTime(text: string | undefined | null) {
  const at = readDateTime(text)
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
    const day = `${twoDigits(date.getDate())}-${getAlphaMonth(date.getMonth())}-${date.getFullYear()}`
    return `${day} ${clock(date.getHours(), date.getMinutes(), date.getSeconds())}`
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
export const CalculateDays = (from?: DateValue | null, to?: DateValue | null) =>
  from && to ? Math.abs(calendarDay(new Date(to)) - calendarDay(new Date(from))) : 0

/** Whole days from one moment to a later one. */
export const dateDifferenceInDay = (from: DateValue, to: DateValue) =>
  Math.trunc((new Date(to).getTime() - new Date(from).getTime()) / 86_400_000)

/** "25JAN2024", "2024-01-25" or "25-Jan-2024" → "25 JAN 2024"; what is no date comes back as it is. */
export function getFormattedExpirydate(expiry: string) {
  const text = String(expiry ?? '').trim()
  const named = /^(\d{1,2})[ -]?([A-Za-z]{3})[A-Za-z]*[ -]?(\d{4})/.exec(text)
  if (named) return `${twoDigits(Number(named[1]))} ${named[2]!.toUpperCase()} ${named[3]}`
  const plain = /^(\d{4})-(\d{2})-(\d{2})/.exec(text)
  return plain ? `${plain[3]} ${getAlphaMonth(Number(plain[2]) - 1).toUpperCase()} ${plain[1]}` : text
}

/**
 * The day of a mutual-fund order: "2024-06-07T20:00:00.000Z" → "07 Jun 2024". It is the day that the text names: the
 * gateway writes Indian time there, whatever the mark behind it says.
 */
export function mfDateFormat(text: string | undefined | null) {
  const [, year, month, day] = /^(\d{4})-(\d\d)-(\d\d)/.exec(text ?? '') ?? []
  return day ? `${day} ${getAlphaMonth(Number(month) - 1)} ${year}` : ''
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
  if (typeof value === 'string' && /^\d{2}-[A-Z][a-z]{2}-\d{4}$/.test(value)) return value
  const date = new Date(value)
  return `${twoDigits(date.getDate())}-${getAlphaMonth(date.getMonth())}-${date.getFullYear()}`
}

/** The calendar day as a count, free of clock changes. */
const calendarDay = (date: Date) => Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / 86_400_000

function validDate(value: DateValue) {
  const date = toDate(value)
  if (Number.isNaN(date.getTime())) throw new RangeError(`not a date: ${String(value)}`)
  return date
}
