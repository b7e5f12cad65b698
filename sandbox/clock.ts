/**
 * The practice market's time: the machine's clock until somebody sets it. All days and hours are Indian ones,
 * whatever zone this machine lives in.
 */
const INDIA = 5.5 * 3_600_000
export const DAY = 86_400_000

/** Wall-clock time in India, taken apart. `month` counts from 1, `weekday` from 0 (Sunday). */
export interface IndianTime {
  year: number
  month: number
  day: number
  hour: number
  minute: number
  second: number
  weekday: number
}

let offset = 0
let stoppedAt: number | undefined
const listeners = new Set<() => void>()

export const clock = {
  /** Milliseconds since 1970, as `Date.now()`. */
  now: (): number => stoppedAt ?? Date.now() + offset,

  /**
   * Jumps to a moment and goes on from there, or stays there when `stopped`. A text without a zone
   * ("2025-06-27", "2025-06-27 10:15:00") is Indian time.
   */
  set(moment: number | string, stopped = false): void {
    const time = typeof moment === 'number' ? moment : indianMoment(moment)
    if (!Number.isFinite(time)) throw new Error(`"${moment}" is no time`)
    offset = time - Date.now()
    stoppedAt = stopped ? time : undefined
    listeners.forEach((listener) => listener())
  },

  advance(milliseconds: number): void {
    clock.set(clock.now() + milliseconds, stoppedAt !== undefined)
  },

  /** Back to the machine's clock. */
  reset(): void {
    offset = 0
    stoppedAt = undefined
    listeners.forEach((listener) => listener())
  },

  /** Told after every jump, not of the time that passes by itself. Returns the function that ends it. */
  onSet(listener: () => void): () => void {
    listeners.add(listener)
    return () => listeners.delete(listener)
  },

  /** The Indian calendar day, "2025-06-27". */
  today: (): string => dayText(clock.now()),
}

/** A text without a zone is Indian time; what is no time gives NaN. */
export function indianMoment(text: string): number {
  const local = /^(\d{4}-\d\d-\d\d)(?:[ T](\d\d:\d\d(?::\d\d(?:\.\d+)?)?))?$/.exec(text.trim())
  return local ? Date.parse(`${local[1]}T${local[2] ?? '00:00'}Z`) - INDIA : Date.parse(text)
}

/** The moment at which an Indian calendar day ("2025-06-27") begins, or an hour of it ("09:15"). */
export const momentOf = (day: string, time = '00:00'): number => indianMoment(`${day} ${time}`)

/** The moment at which a month begins; month 13 is January of the next year. */
export const firstOfMonth = (year: number, month: number): number => Date.UTC(year, month - 1) - INDIA

export function indianTime(moment: number = clock.now()): IndianTime {
  const date = new Date(moment + INDIA)
  return {
    year: date.getUTCFullYear(),
    month: date.getUTCMonth() + 1,
    day: date.getUTCDate(),
    hour: date.getUTCHours(),
    minute: date.getUTCMinutes(),
    second: date.getUTCSeconds(),
    weekday: date.getUTCDay(),
  }
}

/** "2025-06-27" */
export const dayText = (moment: number): string => new Date(moment + INDIA).toISOString().slice(0, 10)

/** "10:15:30" */
export const timeText = (moment: number): string => new Date(moment + INDIA).toISOString().slice(11, 19)

/** "2025-06-27 10:15:30"; nothing for 0, which stands for "not yet". */
export const stamp = (moment: number): string => (moment ? `${dayText(moment)} ${timeText(moment)}` : '')

export const MONTHS = [
  'JAN',
  'FEB',
  'MAR',
  'APR',
  'MAY',
  'JUN',
  'JUL',
  'AUG',
  'SEP',
  'OCT',
  'NOV',
  'DEC',
] as const

/** "27JUN2025", the form in which contracts name their expiry. */
export function contractDay(moment: number): string {
  const { year, month, day } = indianTime(moment)
  return `${String(day).padStart(2, '0')}${MONTHS[month - 1]}${year}`
}

const monthNames = MONTHS.map((month) => `${month[0]}${month.slice(1).toLowerCase()}`)

/** "27-Jun-2025" */
export function spelledDay(moment: number): string {
  const { year, month, day } = indianTime(moment)
  return `${String(day).padStart(2, '0')}-${monthNames[month - 1]}-${year}`
}

/** The beginning of a day that somebody wrote with the day first, "27-Jun-2025" or "27-6-2025"; else nothing. */
export function momentOfDay(text: string): number | undefined {
  const [, day = '', name = '', year] =
    /^(\d{1,2})[-/](\d{1,2}|[A-Za-z]{3})[-/](\d{4})$/.exec(text.trim()) ?? []
  const month = Number(name) || monthNames.findIndex((one) => one.toLowerCase() === name.toLowerCase()) + 1
  const moment = momentOf(`${year}-${String(month).padStart(2, '0')}-${day.padStart(2, '0')}`)
  return year && Number.isFinite(moment) ? moment : undefined
}

/** Exchanges count seconds of the wall clock, and their count begins in 1980. */
export const secondsSince1980 = (moment: number): number =>
  Math.floor((moment + INDIA - Date.UTC(1980, 0, 1)) / 1000)

export const momentOfSeconds = (seconds: number): number => seconds * 1000 + Date.UTC(1980, 0, 1) - INDIA
