import type { MFHoldingRow, MFProfileScheme } from '@/services'
import { asHeld, blockedUnitsOf, unitsOf } from '@/services/figures'

/** A scheme of the shown list with what the client holds of it. */
export interface FundRow extends MFProfileScheme {
  display_min_purchase_amt?: string
  portfolioDataAvailable: boolean
  overall_gain_loss?: number | string
  percentage?: string
  total_unit?: string
  demat_blocked_units?: string
  actual_order_units?: string
  actual_order_amount?: string
  sip_flag?: boolean
}

function heldOf(row: MFHoldingRow) {
  const holding = asHeld(row)
  return {
    overall_gain_loss: holding.overall_gain_loss,
    percentage: holding.percentage === undefined ? undefined : Number(holding.percentage).toFixed(2),
    total_unit: unitsOf(holding)?.toFixed(2),
    demat_blocked_units: blockedUnitsOf(holding)?.toFixed(4),
    actual_order_units: holding.actual_order_units,
    actual_order_amount: holding.actual_order_amount,
    sip_flag: holding.sip_flag !== '' && holding.sip_flag !== 'N',
  }
}

/** The last of several holdings of a scheme counts. */
export function asRow(scheme: MFProfileScheme, holdings: readonly MFHoldingRow[]): FundRow {
  const holding = holdings.findLast(({ text_scheme_code }) => text_scheme_code === scheme.text_scheme_code)
  return {
    ...scheme,
    display_min_purchase_amt: scheme.min_purchase_amount_for_new_investors?.toFixed(2),
    portfolioDataAvailable: holding !== undefined,
    ...(holding && { ...heldOf(holding), nav: holding.nav ?? scheme.nav }),
  }
}
