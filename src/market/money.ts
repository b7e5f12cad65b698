import { CommonMethods } from '@/core/common'
import type { Numeric } from './numbers'

/** Rupees as whole paise, in which all sums and comparisons are made. What is not a number ("", "-", ".") gives 0. */
export function toPaise(rupees: Numeric | null | undefined) {
  const amount = Number(String(rupees ?? '').replaceAll(',', ''))
  // 1.005 × 100 lies a hair below 100.5 in binary; fifteen digits bring it back before it is rounded.
  return Number.isFinite(amount) ? Math.round(Number((amount * 100).toPrecision(15))) : 0
}

/** 150000 paise → "1500.00". */
export const rupeesText = (paise: number) => (paise / 100).toFixed(2)

/** 65000 paise → "650", 65050 → "650.50". */
export const plainAmount = (paise: number) => rupeesText(paise).replace(/\.00$/, '')

/** Rounded to two decimals, without grouping. */
export const twoDecimals = (rupees: Numeric | undefined) => rupeesText(toPaise(rupees))

/** "12,34,567.50" */
export const groupedAmount = (rupees: Numeric | undefined) =>
  CommonMethods.getNumberWithCurrencyFormat(twoDecimals(rupees))

/** Up to seven characters before the point in full, larger amounts in lakhs or crores; without grouping. */
export const shortPlainAmount = (rupees: Numeric | undefined) =>
  String(CommonMethods.kFormatterGreater12Digits(twoDecimals(rupees)))

/** As `shortPlainAmount`, with grouping. */
export const shortAmount = (rupees: Numeric | undefined) =>
  CommonMethods.commaFormatter(shortPlainAmount(rupees))

/** A limit that is missing or empty does not apply. */
export const isAboveLimit = (paise: number, limit: string | undefined) => !!limit && paise > toPaise(limit)

export const aboveLimitText = (limit: string | undefined) => `Please enter Amount between 1 to ${limit}`
