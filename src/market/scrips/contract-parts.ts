import { indianDay } from '@/platform/indian-time'
import { getiOSDateTime } from '../date-texts'

/** How masters and order rows say that an instrument has no series, expiry, strike or option type. */
const nothing = new Set(['NA', 'NaN', 'XX'])
/** Strikes are filled up with -1, -0.01, 0.00 or 0.01, expiries with 0. */
const highestFiller = 0.01

/** Such a part without its padding; "" when the instrument has none. */
export function given(part: string | number | null | undefined) {
  const text = String(part ?? '').trim()
  return nothing.has(text) || Number(text) <= highestFiller ? '' : text
}

/** Whether the last day of a contract ("29DEC2026") is over. What has no expiry never ends. */
export const isPastExpiry = (expiry: string | undefined) => {
  const lastDay = getiOSDateTime(given(expiry))
  return lastDay > 0 && lastDay < Date.parse(indianDay())
}

/** "NIFTY-FUTIDX-DEC-JAN" → "DEC", "JAN": the months of a spread's legs. A symbol may have a hyphen of its own. */
export const spreadMonths = (symbol: string | undefined, description: string | undefined) =>
  (description ?? '')
    .replace(symbol ?? '', '')
    .split('-')
    .slice(2, 4)
