import { clsConstants as c } from '@/core/constants'
import { toDecimals, toNumber, type Numeric } from '../figures/numbers'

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
  [c.C_V_MAPPED_ICEX_DERIVATIVES, 'in lots'],
  [c.C_V_MAPPED_NSX_DERIVATIVES, 'currency'],
  [c.C_V_MAPPED_BSECDX_DERIVATIVES, 'currency'],
  [c.C_V_MAPPED_MSX_DERIVATIVES, 'currency'],
  [c.C_V_MAPPED_NCDEX_DERIVATIVES, 'price quotation'],
  [c.C_V_MAPPED_NMCE_DERIVATIVES, 'price quotation'],
])

/** Reference rates of contracts priced in another currency travel as whole numbers. */
const rateScale = 10_000_000

/** What a position row says about the size of its contract. */
export type ContractTerms = Partial<
  Record<'market_lot' | 'gen_num' | 'gen_den' | 'price_num' | 'price_den' | 'reference_rate', Numeric | null>
>

/** Whether a quantity of 1 may be worth more than its price: lots and ratios then count. */
export const hasContractSize = (mappedSegment: Numeric) => rules.has(toNumber(mappedSegment))

const orOne = (value: Numeric | null | undefined) => toNumber(value) || 1

/** The rupees that a quantity of 1 is worth at a price of 1. A lot or a ratio that is missing or 0 counts as 1. */
export function contractValueFactor(terms: ContractTerms, mappedSegment: Numeric) {
  const rule = rules.get(toNumber(mappedSegment))
  if (!rule) return 1
  const quotation = orOne(terms.price_num) / orOne(terms.price_den)
  if (rule === 'price quotation') return quotation

  const rate = toNumber(terms.reference_rate)
  // Currency contracts priced in rupees carry a rate of 1. A rate of 0 would value the open quantity at nothing.
  const hasRate = rate > 0 && !(rule === 'currency' && rate === 1)
  const unitsPerLot = orOne(terms.market_lot) * (orOne(terms.gen_num) / orOne(terms.gen_den))
  return (hasRate ? rate / rateScale : 1) * unitsPerLot * quotation
}

/**
 * The profit or loss of a position at the last traded price, in rupees: what it has sold for, plus the worth of
 * what is still open, less what it has cost.
 */
export function CalculateMTM(
  sellValue: Numeric,
  netQuantity: Numeric,
  lastPrice: Numeric,
  marketLot: Numeric,
  generalNumerator: Numeric | undefined,
  generalDenominator: Numeric | undefined,
  priceNumerator: Numeric | undefined,
  priceDenominator: Numeric | undefined,
  buyValue: Numeric,
  mappedSegment: Numeric,
  referenceRate?: Numeric | null,
) {
  const price = toNumber(lastPrice)
  if (!price) return 0

  const terms = {
    market_lot: marketLot,
    gen_num: generalNumerator,
    gen_den: generalDenominator,
    price_num: priceNumerator,
    price_den: priceDenominator,
    reference_rate: referenceRate,
  }
  const unitPrice = price * contractValueFactor(terms, mappedSegment)
  const value = toNumber(sellValue) + toNumber(netQuantity) * unitPrice - toNumber(buyValue)
  return Number(toDecimals(value, 2))
}
