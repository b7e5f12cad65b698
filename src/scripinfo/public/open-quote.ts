import type { clsScripDetail } from '@/core/records'
import { quoteScreen } from '../scripinfo.routes'

/** Opens a scrip's quote screen. Guests may see it too. */
export function openQuote(scrip: clsScripDetail) {
  quoteScreen.go(scrip)
}
