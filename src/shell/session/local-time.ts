import { g } from '@/core/state'

/** "27/Jun/2025 09:15:00" on the phone's clock; "" for what is no time. */
export function localTime(text: string | Date | undefined) {
  const date = new Date(text ?? '')
  return Number.isNaN(date.getTime()) ? '' : g.dateFormatter.format(date, 'dd/MMM/yyyy HH:mm:ss')
}
