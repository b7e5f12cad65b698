import { g } from '@/core/state'

/** Formats a time as "27/Jun/2025 09:15:00" in the phone's time zone. Returns "" for an invalid time. */
export function localTime(text: string | Date | undefined) {
  const date = new Date(text ?? '')
  return Number.isNaN(date.getTime()) ? '' : g.dateFormatter.format(date, 'dd/MMM/yyyy HH:mm:ss')
}

/** The end of an alert's notice; "" when nobody knows when it was set. */
export function createdOn(text: string | undefined) {
  const time = localTime(text)
  return time && `, created on ${time}`
}
