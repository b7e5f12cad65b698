import { readDate } from '@/core/common/read-date'
import { dayText } from '@/ui/components'

/** "05-Mar-2021" → "05 Mar'21"; what is no date comes back as it is. */
export function shortDate(text: string) {
  const date = readDate(text)
  return date ? dayText(date) : text
}
