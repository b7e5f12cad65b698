import { g } from '@/core/state'
import { indianToday } from '@/platform/indian-time'
import { toWhole, type Numeric } from './figures/numbers'

/**
 * The platform counts seconds by the exchange's own clock, so a count is the same day and hour wherever the phone
 * is: 86400 is 2 January, 0:00.
 */
const after = (year: number, seconds: Numeric) => new Date(year, 0, 1, 0, 0, toWhole(seconds))
const inCapitals = (date: Date, pattern: string) => g.dateFormatter.format(date, pattern).toUpperCase()

function dayText(date: Date, pattern: string | undefined) {
  if (Number.isNaN(date.getTime())) return ''
  return pattern ? g.dateFormatter.format(date, pattern) : inCapitals(date, 'ddMMMyyyy')
}

/** Seconds since 1980, as scrip master and security information have them → "25JAN2024", or by a pattern. */
export const convertToDate = (seconds: Numeric, pattern?: string) => dayText(after(1980, seconds), pattern)
/** The expiry of a spread's second leg: seconds since 1980 → "25JAN2024". */
export const getSecondLegDate = (seconds: Numeric) => convertToDate(seconds)
/** Seconds since 1980 → the moment, for charts. */
export const convertToDateObj = (seconds: Numeric) => after(1980, seconds)

/** Seconds since 1970 → "25JAN2024", or by a pattern. */
export const convertToDateWith1970 = (seconds: Numeric, pattern?: string) =>
  dayText(after(1970, seconds), pattern)

/** Seconds since 1970 → "05 MAR 9:5:7", or by a pattern. */
export function getDateVistrel(seconds: Numeric, pattern?: string) {
  const date = after(1970, seconds)
  if (pattern) return g.dateFormatter.format(date, pattern)
  return `${inCapitals(date, 'dd MMM')} ${date.getHours()}:${date.getMinutes()}:${date.getSeconds()}`
}

const indianTime = 5.5 * 3600
/** The last login, which is counted in UTC, in Indian time; by a pattern it is left in UTC. */
export const getLastLogonTime = (seconds: Numeric, pattern?: string) =>
  getDateVistrel(pattern ? seconds : toWhole(seconds) + indianTime, pattern)

/**
 * True until the day after a contract's expiry, given in seconds since 1980. Instruments without one (0, -1, "", "-"
 * or nothing) never expire.
 */
export function removeExpiriedScrip(expiry: Numeric | null | undefined) {
  const seconds = Number(expiry ?? 0)
  if (!(seconds > 0)) return true
  return after(1980, seconds) >= indianToday()
}
