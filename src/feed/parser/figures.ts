import { clsTradingMethod } from '@/market'
import { toDecimals, toNumber, toWhole, type Numeric } from '@/market/numbers'

/** A price as it travels → rupees as text; "NaN" for what is no number. */
export const priceFormatter = (value: Numeric | undefined, locator: number, decimals: number) =>
  (toNumber(value) / locator).toFixed(decimals)

/** A quantity, never below 0; NaN for what is no number. Mode 0 cuts it to a whole number, mode 1 leaves it. */
export function qtyFormatter(value: Numeric | undefined, mode: number) {
  if (mode !== 0 && mode !== 1) return undefined
  const quantity = mode === 0 ? toWhole(value) : toNumber(value)
  return quantity <= 0 ? 0 : quantity
}

// What a message leaves out must not stand on a screen as "NaN".
const known = (text: string) => (text === 'NaN' ? '' : text)
export const whole = (value: Numeric | undefined) => qtyFormatter(value, 0) || 0
export const real = (value: Numeric | undefined) => qtyFormatter(value, 1) || 0
export const percent = (value: Numeric | undefined) => known(toDecimals(value ?? '', 2))

/** Formats the prices of one message. */
export interface Scale {
  locator: number
  decimals: number
  price(value: Numeric | undefined): string
}

/** The scale of prices that travel times `locator`, for a segment in the back end's numbering. */
export function scaleFor(sentLocator: Numeric | undefined, mappedSegment: number): Scale {
  const locator = toWhole(sentLocator) || 100
  const decimals = clsTradingMethod.getPriceFormatter(String(locator), mappedSegment)
  return { locator, decimals, price: (value) => known(priceFormatter(value, locator, decimals)) }
}
