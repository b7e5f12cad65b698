import { clsConstants as c } from '@/core/constants'
import { bfxDecimals, digitsLessOne, locatorOr, scaleOf } from '../segments/price-scales'
import { GetPriceFormatterWithDLAndMksSegID, quoteDecimals } from './decimals'
import { toDecimals, toNumber, toWhole, type Numeric } from './numbers'

type Price = Numeric | null | undefined

/** The locator by which a segment scales its prices; ordinary segments take 100 whatever the scrip says. */
function locatorFor(segment: Numeric, locator: Price) {
  const scale = scaleOf(segment)
  return scale ? locatorOr(scale.locator, locator) : c.C_V_NORMAL_DECIMALLOCATOR
}

/** A price as it travels → rupees: "250" on NSE → "2.50". Takes either id of the segment. */
export function ConvertToRe(price: Price, segment: Numeric, locator: Price) {
  if (!price) return '0.00'
  const scaledBy = locatorFor(segment, locator)
  const decimals = GetPriceFormatterWithDLAndMksSegID(scaledBy, segment)
  return toDecimals(toNumber(price) / (scaleOf(segment)?.divisor ?? scaledBy), decimals)
}
export const convertToRupees = ConvertToRe

/** Rupees → the price as it travels, the nearest whole number: 2.5 on NSE → 250. */
export const convertRupeesToPaisa = (rupees: Numeric, segment: Numeric, locator: Price) =>
  Math.round(toNumber(rupees) * locatorFor(segment, locator))

export const ConvertToReWithPrice = (price: Price) => (price ? toDecimals(toNumber(price) / 100, 2) : '0.00')

/** As `ConvertToRe`, but every segment follows the locator. */
export function ConvertToRsDL(price: string, locator: string, segment: Numeric) {
  if (!price.trim()) return '0.00'
  const scaledBy = locator.trim() || '100'
  return toDecimals(toWhole(price) / toWhole(scaledBy), quoteDecimals(scaledBy, segment))
}

/** The price of an order, given in rupees, as it travels. */
export const calculateFinalPrice = (rupees: Price, locator: Price) =>
  Number(toDecimals((toNumber(rupees) || 0) * locatorOr(c.C_V_NORMAL_DECIMALLOCATOR, locator), 0))

// Decimals of rupee values, by segment id; of the last four segments under their mapped ids too.
const fourOrTwo = (locator: number) => (locator === 10000 ? 4 : 2)
const twoOrFour = (locator: number) => (locator === 100 ? 2 : 4)
const valueDecimals = new Map<number, (locator: number) => number>([
  [c.C_V_MSX_DERIVATIVES, () => 4],
  [c.C_V_MSX_SPOT, () => 4],
  [c.C_V_NSX_DERIVATIVES, () => 4],
  [c.C_V_BSECDX_DERIVATIVES, () => 4],
  [c.C_V_NSX_SPOT, twoOrFour],
  [c.C_V_BSECDX_SPOT, twoOrFour],
  [c.C_V_MCX_DERIVATIVES, fourOrTwo],
  [c.C_V_MCX_SPOT, fourOrTwo],
  [c.C_V_NSEL_SPOT, fourOrTwo],
  [c.C_V_BFX_DERIVATIVES, bfxDecimals],
  [c.C_V_MAPPED_BFX_DERIVATIVES, bfxDecimals],
  [c.C_V_BFX_SPOT, bfxDecimals],
  [c.C_V_MAPPED_BFX_SPOT, bfxDecimals],
  [c.C_V_MSX_CASH, digitsLessOne],
  [c.C_V_MAPPED_MSX_CASH, digitsLessOne],
  [c.C_V_MSX_FAO, digitsLessOne],
  [c.C_V_MAPPED_MSX_FAO, digitsLessOne],
])

/** A value that is in rupees already, with the decimals of its segment; what is not above zero comes back as it is. */
export const getPreciseValue = (rupees: string, segment: number, locator: Numeric) =>
  toNumber(rupees) > 0 ? toDecimals(rupees, valueDecimals.get(segment)?.(toWhole(locator)) ?? 2) : rupees

/** A price without digit grouping. */
export const formatPrice = (value: Numeric, decimals: number) => toDecimals(value, decimals)

/** A number with Indian digit grouping: 1234567.5 → "12,34,567.50". */
export function formatNumber(value: Numeric, decimals: number) {
  const [whole = '', fraction] = toDecimals(value, decimals).split('.')
  const grouped = whole.replace(/(\d)(?=(\d\d)+\d$)/g, '$1,')
  return fraction ? `${grouped}.${fraction}` : grouped
}

/** A price in rupees moved to the nearest multiple of its tick; half-way goes up. */
export function roundNearestPriceTick(price: Numeric, tick: Numeric) {
  const [amount, step] = [toNumber(price), toNumber(tick)]
  if (!(step > 0)) return amount
  // 100.075 / 0.05 is a hair below 2001.5 in binary: twelve digits bring the half back.
  const ticks = Math.round(Number((amount / step).toPrecision(12)))
  return Number((ticks * step).toFixed(8))
}
