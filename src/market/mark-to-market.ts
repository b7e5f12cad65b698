import { clsConstants as c } from '@/core/constants'
import { toDecimals, toNumber, type Numeric } from './numbers'

type Rule = 'in lots' | 'currency' | 'price quotation'

/** How open positions are valued, by mapped segment id. All others count single units in rupees. */
const rules = new Map<number, Rule>([
  [c.C_V_MAPPED_MCX_DERIVATIVES, 'in lots'],
  [c.C_V_MAPPED_NSECOMM_DERIVATIVES, 'in lots'],
  [c.C_V_MAPPED_BSECOMM_DERIVATIVES, 'in lots'],
  [c.C_V_MAPPED_NSEL_DERIVATIVES, 'in lots'],
  [c.C_V_MAPPED_DGCX_DERIVATIVES, 'in lots'],
  [c.C_V_MAPPED_BFX_DERIVATIVES, 'in lots'],
  [c.C_V_MAPPED_UCX_DERIVATIVES, 'in lots'],
  [c.C_V_MAPPED_MSX_FAO, 'in lots'],
  [c.C_V_MAPPED_NSX_DERIVATIVES, 'currency'],
  [c.C_V_MAPPED_BSECDX_DERIVATIVES, 'currency'],
  [c.C_V_MAPPED_MSX_DERIVATIVES, 'currency'],
  [c.C_V_MAPPED_NCDEX_DERIVATIVES, 'price quotation'],
  [c.C_V_MAPPED_NMCE_DERIVATIVES, 'price quotation'],
])

/** Reference rates of contracts priced in another currency travel as whole numbers. */
const rateScale = 10_000_000

/**
 * The profit or loss of a position at the last traded price, in rupees: what it has sold for, plus the worth of
 * what is still open, less what it has cost.
 */
export function CalculateMTM(
  sellValue: Numeric,
  netQuantity: Numeric,
  lastPrice: Numeric,
  marketLot: Numeric,
  generalNumerator: Numeric,
  generalDenominator: Numeric,
  priceNumerator: Numeric,
  priceDenominator: Numeric,
  buyValue: Numeric,
  mappedSegment: Numeric,
  referenceRate?: Numeric | null,
) {
  const price = toNumber(lastPrice)
  if (!price) return 0

  const rule = rules.get(toNumber(mappedSegment))
  const rate = toNumber(referenceRate)
  const hasRate = rule === 'currency' ? !Number.isNaN(rate) && rate !== 1 : rate > 0
  const quotation = toNumber(priceNumerator) / toNumber(priceDenominator)
  const unitsPerLot = toNumber(marketLot) * (toNumber(generalNumerator) / toNumber(generalDenominator))

  let unitPrice = price
  if (rule === 'price quotation') unitPrice = price * quotation
  else if (rule) unitPrice = (hasRate ? (price * rate) / rateScale : price) * unitsPerLot * quotation

  const value = toNumber(sellValue) + toNumber(netQuantity) * unitPrice - toNumber(buyValue)
  return Number(toDecimals(value, 2))
}
