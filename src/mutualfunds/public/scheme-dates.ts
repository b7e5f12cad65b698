import { CommonMethods } from '@/core/common'
import { popover } from '@/ui/overlays'
import NavDate from '../nav-date.vue'

/** "2024-03-05" → "05 Mar '24", in every time zone. Text that is not a date is returned unchanged. */
export function getFormattedDate(text: string) {
  const date = new Date(String(text).replace(/^(\d{4}-\d\d-\d\d).*/, '$1T00:00'))
  if (!text || Number.isNaN(date.getTime())) return text
  const day = String(date.getDate()).padStart(2, '0')
  return `${day} ${CommonMethods.getAlphaMonth(date.getMonth())} '${String(date.getFullYear()).slice(-2)}`
}

/** Shows "NAV as on …" in a popover at the tapped element. */
export const showNavDate = (tap: Event, navDate: string) =>
  popover(tap, NavDate, { date: getFormattedDate(navDate) })
