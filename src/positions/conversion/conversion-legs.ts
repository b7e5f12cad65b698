import type { Leg } from '@/account/legs'
import type { Numeric } from '@/market/figures/numbers'

/** The part of a conversion that goes to one exchange. */
export interface PositionLeg {
  net_quantity: number
  /** How much of it is converted. */
  modified_quantity: number
  display_exchange: string
  is_preferred: boolean
  scrip_token: Numeric
  exchange: string
  product_type: string
}

/**
 * Spreads a quantity over the legs: the preferred exchange is filled first, then the others in their order. A quantity
 * that the legs don't hold gives every leg 0.
 */
export function allot(rows: readonly Leg[], quantity: number): PositionLeg[] {
  const legs = rows.map((row) => ({
    net_quantity: row.open_quantity,
    modified_quantity: 0,
    display_exchange: row.displayExchange,
    is_preferred: row.preferred_mktSegId === row.mktSegId,
    scrip_token: row.scrip_token,
    exchange: row.exchange,
    product_type: row.product_type,
  }))
  const held = legs.reduce((sum, leg) => sum + Math.abs(leg.net_quantity), 0)
  let rest = Number.isInteger(quantity) && quantity > 0 && quantity <= held ? quantity : 0
  for (const leg of [...legs].sort((a, b) => Number(b.is_preferred) - Number(a.is_preferred))) {
    leg.modified_quantity = Math.min(rest, Math.abs(leg.net_quantity))
    rest -= leg.modified_quantity
  }
  return legs
}
