// The broker, the exchanges and every date that the gateway sends count in Indian time, wherever the phone is.

const minute = 60_000
const offset = 330 * minute
const day = 24 * 60 * minute

/** Now, as a date whose local fields show the clock in India. It compares with the gateway's dates once they are read. */
export function indianNow() {
  const now = new Date(Date.now() + offset)
  return new Date(
    ...([now.getUTCFullYear(), now.getUTCMonth(), now.getUTCDate()] as const),
    ...([now.getUTCHours(), now.getUTCMinutes(), now.getUTCSeconds(), now.getUTCMilliseconds()] as const),
  )
}

/** Midnight at the beginning of today in India, as `indianNow` gives it. Days ahead may be negative. */
export function indianToday(daysAhead = 0) {
  const now = indianNow()
  return new Date(now.getFullYear(), now.getMonth(), now.getDate() + daysAhead)
}

/** "2026-12-27" for today in India. */
export const indianDay = (daysAhead = 0) =>
  new Date(Date.now() + offset + daysAhead * day).toISOString().slice(0, 10)

/** Milliseconds until the next day begins in India. */
export const untilIndianMidnight = () => day - ((Date.now() + offset) % day)
