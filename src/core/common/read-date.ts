import { getNumericMonth } from './names'

export type DateValue = Date | string | number

const whole = (text: string) => parseInt(text, 10)
const namesItsZone = /:\d\d(\.\d+)?\s*(Z|GMT|UTC|[+-]\d\d)/

/**
 * The moment that a value stands for; nothing when it is none. A text that names no time zone is local time:
 * "12/19/2025 10:15" (month first), "19-Dec-2025 10:15:30", "2025-12-19", "2025-Dec-19 10:15:30", "2025 DEC 19". These
 * are read here, because web views differ in which of them they know, and take a bare day for midnight in Greenwich.
 */
export function readDate(value: DateValue | null | undefined) {
  if (value == null) return undefined
  if (typeof value !== 'string') return valid(new Date(value))
  const text = value.trim().replace(/^(\d{4})[ :]([a-z]{3})[ :](?=\d)/i, '$1-$2-')
  const local = namesItsZone.test(text) ? undefined : valid(byFields(text))
  return local ?? valid(new Date(text.replace(/^(\d{4}-\d\d-\d\d) (?=\d)/, '$1T')))
}

const valid = (date: Date) => (Number.isNaN(date.getTime()) ? undefined : date)

function byFields(text: string) {
  const [date = '', time = ''] = text.split(/\s+|T(?=\d)/)
  const [first = '', second = '', third = ''] = date.split(/[/-]/)
  const [year, month, day] =
    first.length === 4
      ? [first, second, third]
      : date.includes('/') && /^\d/.test(second)
        ? [third, first, second]
        : [third, second, first]
  const monthIndex = /^\d/.test(month) ? whole(month) - 1 : whole(getNumericMonth(month.toUpperCase()))
  const [hours = 0, minutes = 0, seconds = 0] = time ? time.split(':').map(whole) : []
  const half = /[AP]M$/i.exec(text)?.[0].toUpperCase()
  const hoursOfDay = half ? (hours % 12) + (half === 'PM' ? 12 : 0) : hours
  const century = year.length === 2 ? 2000 : 0
  return new Date(century + whole(year), monthIndex, whole(day), hoursOfDay, minutes, seconds)
}
