import { clsTradingMethod } from '@/market'
import { toDecimals, toNumber, toWhole, type Numeric } from '@/market/figures/numbers'

/** Turns a feed price into rupees as text, rounding an exact half away from zero; "NaN" if it is not a number. */
export function priceFormatter(value: Numeric | undefined, locator: number, decimals: number) {
  const price = toNumber(value)
  // Rounded before the point is placed: 830002.5 is exact in binary, 83.00025 is not.
  const digits = Math.round((Math.abs(price) * 10 ** decimals) / locator)
  return ((Math.sign(price) * digits) / 10 ** decimals).toFixed(decimals)
}

/** A quantity, never below 0; NaN for what is no number. Mode 0 cuts it to a whole number, mode 1 leaves it. */
export function qtyFormatter(value: Numeric | undefined, mode: number) {
  if (mode !== 0 && mode !== 1) return undefined
  const quantity = mode === 0 ? toWhole(value) : toNumber(value)
  return quantity <= 0 ? 0 : quantity
}

// A field that a message omits must not be displayed as "NaN".
const known = (text: string) => (text === 'NaN' ? '' : text)
export const whole = (value: Numeric | undefined) => qtyFormatter(value, 0) || 0
export const real = (value: Numeric | undefined) => qtyFormatter(value, 1) || 0
/** With two decimals, as it mostly comes. */
export const percent = (value: Numeric = '') =>
  typeof value === 'string' && /^(-?[1-9]\d*|0)\.\d\d$/.test(value) ? value : known(toDecimals(value, 2))

/** Formats the prices of one message. */
export interface Scale {
  locator: number
  decimals: number
  price(value: Numeric | undefined): string
}

function newScale(locator: number, mappedSegment: number): Scale {
  const decimals = clsTradingMethod.quoteDecimals(String(locator), mappedSegment)
  const needsNoRounding = decimals > 0 && locator === 10 ** decimals
  return {
    locator,
    decimals,
    price(value) {
      if (value === undefined) return ''
      const price = Number(value)
      if (!needsNoRounding || price <= 0 || !Number.isSafeInteger(price))
        return known(priceFormatter(value, locator, decimals))
      // Nearly all prices: to put the point between their digits takes a fraction of the time.
      const rest = price % locator
      return `${(price - rest) / locator}.${String(rest).padStart(decimals, '0')}`
    },
  }
}

/** By segment, then by locator. */
const scales = new Map<number, Map<number, Scale>>()

/** The scale of prices that are sent multiplied by `locator`, for a segment in the back end's numbering. */
export function scaleFor(sentLocator: Numeric | undefined, mappedSegment: number): Scale {
  const locator = toWhole(sentLocator) || 100
  let ofSegment = scales.get(mappedSegment)
  if (!ofSegment) scales.set(mappedSegment, (ofSegment = new Map()))
  let scale = ofSegment.get(locator)
  if (!scale) ofSegment.set(locator, (scale = newScale(locator, mappedSegment)))
  return scale
}
