import { DAY, dayText, firstOfMonth, indianTime, momentOf } from '../clock'

/** The moment at which trading in a contract ends. */
type Expiry = number

const TUESDAY = 2
const closingTime = '15:30'

const atClose = (moment: number, time = closingTime): Expiry => momentOf(dayText(moment), time)

/** The next `count` such weekdays, today included. */
export function weeklyExpiries(from: number, weekday: number, count: number): Expiry[] {
  const first = from + ((weekday - indianTime(from).weekday + 7) % 7) * DAY
  return Array.from({ length: count }, (_, week) => atClose(first + week * 7 * DAY))
}

const monthAhead = (from: number, months: number): number => {
  const { year, month } = indianTime(from)
  return firstOfMonth(year, month + months)
}

/** The last such weekday of this month and the following ones, as long as it is not over. */
export function monthlyExpiries(from: number, count: number, weekday = TUESDAY): Expiry[] {
  const found: Expiry[] = []
  for (let month = 1; found.length < count; month++) {
    const lastDay = monthAhead(from, month) - DAY
    const expiry = atClose(lastDay - ((indianTime(lastDay).weekday - weekday + 7) % 7) * DAY)
    if (dayText(expiry) >= dayText(from)) found.push(expiry)
  }
  return found
}

/** A fixed day of the month (in a short month its last), or the Friday before when that falls on a weekend, `step` months apart. */
export function datedExpiries(from: number, day: number, count: number, step = 1, time = '23:30'): Expiry[] {
  const found: Expiry[] = []
  for (let month = 0; found.length < count; month += 1) {
    const first = monthAhead(from, month)
    if ((indianTime(first).month - 1) % step !== 0) continue
    const date = Math.min(first + (day - 1) * DAY, monthAhead(from, month + 1) - DAY)
    const { weekday } = indianTime(date)
    const expiry = atClose(date - (weekday === 6 ? 1 : weekday === 0 ? 2 : 0) * DAY, time)
    if (dayText(expiry) >= dayText(from)) found.push(expiry)
  }
  return found
}
