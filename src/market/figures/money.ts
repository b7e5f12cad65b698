import { CommonMethods } from '@/core/common'
import type { Numeric } from './numbers'

/** Shown in place of a figure that is not known, such as a profit before the first price. */
export const noFigure = '–'

/**
 * Rupees as whole paise, in which all sums and comparisons are made. What is not a number ("", "-", ".") gives 0; an
 * unknown amount gives NaN, which no sum hides and which is neither above nor below any limit.
 */
export function toPaise(rupees: Numeric | undefined) {
  if (rupees === undefined || Number.isNaN(rupees)) return NaN
  const amount = Number(String(rupees).replaceAll(',', ''))
  // 1.005 × 100 lies a hair below 100.5 in binary; fifteen digits bring it back before it is rounded.
  return Number.isFinite(amount) ? Math.round(Number((amount * 100).toPrecision(15))) : 0
}

/** 150000 paise → "1500.00". */
export const fromPaise = (paise: number) => (Number.isNaN(paise) ? noFigure : (paise / 100).toFixed(2))

/** 65000 paise → "650", 65050 → "650.50". */
export const plainAmount = (paise: number) => fromPaise(paise).replace(/\.00$/, '')

/** Rounded to two decimals, without grouping. */
export const twoDecimals = (rupees: Numeric | undefined) => fromPaise(toPaise(rupees))

const formatted = (format: (amount: string) => Numeric) => (rupees: Numeric | undefined) => {
  const amount = twoDecimals(rupees)
  return amount === noFigure ? amount : String(format(amount))
}

/** Up to seven characters before the point in full, larger amounts in lakhs or crores; without grouping. */
export const shortPlainAmount = formatted((amount) => CommonMethods.kFormatterGreater12Digits(amount))

/** As `shortPlainAmount`, with grouping. */
export const shortAmount = formatted((amount) =>
  CommonMethods.commaFormatter(CommonMethods.kFormatterGreater12Digits(amount)),
)

/** Shortened from a thousand upward: "999.50", "12.35 K". */
export const briefAmount = formatted((amount) =>
  CommonMethods.commaFormatter(CommonMethods.kFormatter(amount)),
)

/** A limit that is missing or empty does not apply. */
export const isAboveLimit = (paise: number, limit: Numeric | undefined) => !!limit && paise > toPaise(limit)

export const aboveLimitText = (limit: Numeric | undefined) =>
  `Please enter Amount between 1 to ${limit ?? '–'}`
