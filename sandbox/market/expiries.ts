import { DAY, dayText, indianTime, momentOf } from '../clock'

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

const firstOfMonth = (from: number, monthsAhead: number): number => {
  const { year, month } = indianTime(from)
  const months = year * 12 + month - 1 + monthsAhead
  return momentOf(`${Math.floor(months / 12)}-${String((months % 12) + 1).padStart(2, '0')}-01`)
}

/** The last such weekday of this month and the following ones, as long as it is not over. */
export function monthlyExpiries(from: number, count: number, weekday = TUESDAY): Expiry[] {
  const found: Expiry[] = []
  for (let month = 1; found.length < count; month++) {
    const lastDay = firstOfMonth(from, month) - DAY
    const expiry = atClose(lastDay - ((indianTime(lastDay).weekday - weekday + 7) % 7) * DAY)
    if (dayText(expiry) >= dayText(from)) found.push(expiry)
  }
  return found
}

/** A fixed day of the month, or the Friday before when that falls on a weekend, `step` months apart. */
export function datedExpiries(from: number, day: number, count: number, step = 1, time = '23:30'): Expiry[] {
  const found: Expiry[] = []
  for (let month = 0; found.length < count; month += 1) {
    const first = firstOfMonth(from, month)
    if ((indianTime(first).month - 1) % step !== 0) continue
    const date = first + (day - 1) * DAY
    const { weekday } = indianTime(date)
    const expiry = atClose(date - (weekday === 6 ? 1 : weekday === 0 ? 2 : 0) * DAY, time)
    if (dayText(expiry) >= dayText(from)) found.push(expiry)
  }
  return found
}
