import { getNumericMonth, twoDigits } from '@/core/common/names'
import { readDate } from '@/core/common/read-date'
import { safely } from '@/core/screen/guard'
import { toWhole } from './figures/numbers'

/** The saved login time of a user, "2024-Mar-5 09:07:03"; nothing for an empty text. */
export const convertToDateTime = (text: string | null | undefined) => readDate(text)

/** An expiry text as a number that sorts by date: "25JAN2024" comes before "01FEB2024". */
export function getiOSDateTime(text: string) {
  const [, day, month = '', year] = /^(\d{1,2})[ -]?([a-z]{3})[ -]?(\d{4})/i.exec(text.trim()) ?? []
  return Date.UTC(toWhole(year), toWhole(getNumericMonth(month.toUpperCase())), toWhole(day)) || 0
}

/** 5 → "05" */
export const getFormattedDays = twoDigits

/** "03/05/2024 14:07:09" → "05 MAR '24 02:07:09 PM", the month in the phone's language; "" for an unreadable text. */
export function getDateandTime(text: string) {
  const date = readDate(text)
  if (!date) return ''
  const month = date.toLocaleString(undefined, { month: 'short' }).toUpperCase()
  const clock = [date.getHours() % 12 || 12, date.getMinutes(), date.getSeconds()]
    .map(getFormattedDays)
    .join(':')
  const half = date.getHours() < 12 ? 'AM' : 'PM'
  return `${getFormattedDays(date.getDate())} ${month} '${String(date.getFullYear()).slice(-2)} ${clock} ${half}`
}

/** Shows a date whose year, month, day, hour, minute and second an expression finds, in this order. */
export const formatDisplayDate = (
  text: string,
  expression: RegExp,
  formatter: { format(date: Date, pattern: string): string },
) =>
  safely('clsTradingMethod', 'formatDisplayDate', '', () => {
    const found = text.match(expression)
    if (!found) throw new RangeError(`not a date: ${text}`)
    const at = found.slice(1).map(Number)
    const date = new Date(at[0]!, at[1]! - 1, at[2], at[3], at[4], at[5])
    return formatter.format(date, 'dd/MM/yyyy HH:mm:ss')
  })

const units = [
  { seconds: 31_556_926, name: 'year' },
  { seconds: 2_629_746, name: 'month' },
  { seconds: 86_400, name: 'day' },
  { seconds: 3_600, name: 'hour' },
  { seconds: 60, name: 'minute' },
  { seconds: 1, name: 'second' },
]

/** The seconds that the phone's clock and calendar show. */
const localSeconds = (date: Date) => date.getTime() / 1000 - 60 * date.getTimezoneOffset()

/**
 * The age of a news item: "3 hours ago". Counted by the fields of the calendar, so that what is dated yesterday at
 * this hour is a day old whatever the clocks did overnight, and what is dated the same day last month a month.
 * For a text in Indian time hand over `indianNow()`.
 */
export function getAgoTIme(text: string, now = new Date()) {
  const then = readDate(text)
  if (!then) return ''
  const passed = localSeconds(now) - localSeconds(then)
  // Taking all months as equally long would make last night's news hours older or younger on the first of a month.
  const age =
    passed < 28 * 86_400
      ? passed
      : 31_556_926 * (now.getFullYear() - then.getFullYear()) +
        2_629_746 * (now.getMonth() - then.getMonth()) +
        86_400 * (now.getDate() - then.getDate()) +
        3_600 * (now.getHours() - then.getHours()) +
        60 * (now.getMinutes() - then.getMinutes()) +
        (now.getSeconds() - then.getSeconds())
  const unit = units.find(({ seconds }) => age >= seconds)
  if (!unit) return '0 second ago'
  const count = Math.floor(age / unit.seconds)
  return `${count} ${unit.name}${count > 1 ? 's' : ''} ago`
}
