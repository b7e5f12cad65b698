import { clsConstants as c } from '@/core/constants'
import { digitsLessOne, locatorOr, scaleOf } from '../segments/price-scales'
import { toWhole, type Numeric } from './numbers'

// With how many decimals the prices of a scrip are shown. Segments may come as either id.

type Locator = Numeric | null | undefined

export function GetPriceFormatterWithDLAndMksSegID(locator: Locator, segment: Numeric) {
  const scale = scaleOf(segment)
  return scale?.decimals?.(locatorOr(scale.locator, locator)) ?? 2
}
export const getPriceFormatterWithDLAndMksSegID = GetPriceFormatterWithDLAndMksSegID

// Without a locator the two functions below show no decimals for these.
const msxShares = new Set<number>([c.C_V_MAPPED_MSX_CASH, c.C_V_MAPPED_MSX_FAO])
const alwaysTwo = new Set<number>([c.C_V_MAPPED_NSECOMM_DERIVATIVES, c.C_V_MAPPED_BSECOMM_DERIVATIVES])

/** Of the feed's quotes: also segments without a scale follow the locator. */
export function quoteDecimals(locator: Locator, segment: Numeric) {
  const id = toWhole(segment)
  if (msxShares.has(id)) return digitsLessOne(toWhole(locator))
  if (alwaysTwo.has(id)) return 2
  if (scaleOf(id)?.decimals) return GetPriceFormatterWithDLAndMksSegID(locator, id)
  return GetNoOfZeros(locatorOr(c.C_V_NORMAL_DECIMALLOCATOR, locator))
}

/** Of orders, spread legs, options and margins. */
export function priceDecimals(locator: Locator, segment: Numeric, instrument = '') {
  const id = toWhole(segment)
  if (msxShares.has(id)) return digitsLessOne(toWhole(locator))
  const isCurrencyIndex = instrument === c.C_S_INSTRUMENT_INDEX_TEXT && currencySpots.has(id)
  return GetPriceFormatterWithDLAndMksSegID(isCurrencyIndex ? c.C_V_NORMAL_DECIMALLOCATOR : locator, id)
}
const currencySpots = new Set<number>([c.C_V_NSX_SPOT, c.C_V_MAPPED_NSX_SPOT])

/** 100 → 2, 10000000 → 7. */
export function getPriceFormatterFromDecimalLocator(locator: Numeric) {
  const whole = toWhole(locator)
  return Number.isNaN(whole) ? 2 : digitsLessOne(whole)
}

/** The decimals of a locator: "10000" → 4. */
export const GetNoOfZeros = (locator: Numeric) => String(locator).split('0').length - 1

// The names under which the two counts were first known.
export { quoteDecimals as getPriceFormatter, priceDecimals as GetPriceFormatter }
