import { CommonMethods } from '@/core/common'
import { popover } from '@/ui/overlays'
import NavDate from '../nav-date.vue'

/** The day that a gateway's date names, in every time zone; undefined for text that is not a date. */
function dateOf(text: string) {
  const date = new Date(text.replace(/^(\d{4}-\d\d-\d\d).*/, '$1T00:00'))
  return text && !Number.isNaN(date.getTime()) ? date : undefined
}
const twoDigits = (value: number) => String(value).padStart(2, '0')

/** "2024-03-05" → "05 Mar '24", in every time zone. Text that is not a date is returned unchanged. */
export function getFormattedDate(text: string) {
  const date = dateOf(text)
  if (!date) return text
  const year = String(date.getFullYear()).slice(-2)
  return `${twoDigits(date.getDate())} ${CommonMethods.getAlphaMonth(date.getMonth())} '${year}`
}

/** "2024-01-05" → "05/01/2024". Text that is not a date is returned unchanged. */
export function getMandateDate(text: string) {
  const date = dateOf(text)
  return date ? `${twoDigits(date.getDate())}/${twoDigits(date.getMonth() + 1)}/${date.getFullYear()}` : text
}

const periods: Record<string, string> = { M: 'month', Q: 'quarter month', H: 'half year', Y: 'year' }
const suffixes: Record<number, string> = { 1: 'st', 2: 'nd', 3: 'rd', 21: 'st', 22: 'nd', 23: 'rd', 31: 'st' }

/** When a systematic plan runs, from its next date and its frequency code: "22nd of every month". */
export function getDisplayNextTransactiontDate(nextDate: string, frequency: string) {
  if (!frequency) return ''
  const period = periods[frequency]
  if (!period) return frequency === 'W' ? CommonMethods.getFrequencyName(frequency) : 'Everyday'
  const day = dateOf(nextDate)?.getDate()
  return day ? `${day}${suffixes[day] ?? 'th'} of every ${period}` : ''
}

/** Shows "NAV as on …" in a popover at the tapped element. */
export const showNavDate = (tap: Event, navDate: string) =>
  popover(tap, NavDate, { date: getFormattedDate(navDate) })
