import { clsConstants as c } from '@/core/constants'
import { toWhole, type Numeric } from '../figures/numbers'
import { segmentOfId } from './segments'

/**
 * Prices travel as whole numbers: rupees times a decimal locator, which is a power of ten. Nearly all segments use
 * 100, paise, and ignore what locator a scrip names. Those that follow it have a scale.
 */
interface Scale {
  /** Counts when the scrip names no locator. */
  locator: number
  /** With how many decimals prices of a locator are shown; two without it. */
  decimals?: (locator: number) => number
  /** Divides prices for show in place of the locator. */
  divisor?: number
}

const currencyDecimals = (locator: number) => (locator === 10000 || locator === c.C_V_NSECDS_DECLOC ? 4 : 2)
export const bfxDecimals = (locator: number) => ({ 1000: 3, 10000: 4 })[locator] ?? 2
export const digitsLessOne = (locator: number) => String(locator).length - 1

const currency = (locator: number): Scale => ({ locator, decimals: currencyDecimals })
const bothIds = (...ids: number[]) => ids.flatMap((id) => [id, segmentOfId(id)!.mappedId])

/** By segment id and by mapped id, as callers have the one or the other; these few are the same in no two rows. */
const scales = new Map<number, Scale>()
const rows: [ids: number[], scale: Scale][] = [
  [bothIds(c.C_V_NSX_DERIVATIVES, c.C_V_NSX_SPOT), currency(c.C_V_NSECDS_DECLOC)],
  [bothIds(c.C_V_BSECDX_DERIVATIVES, c.C_V_BSECDX_SPOT), currency(c.C_V_BSECDX_DECLOC)],
  [bothIds(c.C_V_MSX_DERIVATIVES, c.C_V_MSX_SPOT), currency(c.C_V_CURRENCY_DECIMALLOCATOR)],
  [[c.C_V_MAPPED_MCX_DERIVATIVES], { locator: 100, decimals: currencyDecimals, divisor: 100 }],
  [[c.C_V_BFX_DERIVATIVES, c.C_V_BFX_SPOT, c.C_V_MSX_CASH, c.C_V_MSX_FAO], { locator: 100 }],
  [[c.C_V_MAPPED_BFX_DERIVATIVES, c.C_V_MAPPED_BFX_SPOT], { locator: 100, decimals: bfxDecimals }],
  [[c.C_V_MAPPED_MSX_CASH, c.C_V_MAPPED_MSX_FAO], { locator: 100, decimals: digitsLessOne }],
]
for (const [ids, scale] of rows) for (const id of ids) scales.set(id, scale)

export const scaleOf = (segment: Numeric) => scales.get(toWhole(segment))

/** The locator that a scrip names, or the given one when it names none ("0", "" or nothing). */
export function locatorOr(otherwise: number, locator: Numeric | null | undefined) {
  const named = toWhole(locator)
  return named > 0 ? named : otherwise
}
