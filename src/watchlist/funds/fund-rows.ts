import { clsConstants } from '@/core/constants'
import type { MFHoldingRow, MFProfileScheme } from '@/services'

/** A scheme of the shown list with what the client holds of it. */
export interface FundRow extends MFProfileScheme {
  display_min_purchase_amt: string
  portfolioDataAvailable: boolean
  overall_gain_loss?: number | string
  percentage?: string
  total_unit?: string
}

const unitsOf = (holding: MFHoldingRow) => Number(holding.actual_units || holding.total_unit) || 0

/** The last of several holdings of a scheme counts. */
export function asRow(scheme: MFProfileScheme, holdings: readonly MFHoldingRow[]): FundRow {
  const holding = holdings.findLast(({ text_scheme_code }) => text_scheme_code === scheme.text_scheme_code)
  return {
    ...scheme,
    display_min_purchase_amt: Number(scheme.min_purchase_amount_for_new_investors || 0).toFixed(2),
    portfolioDataAvailable: holding !== undefined,
    ...(holding && {
      nav: holding.nav,
      overall_gain_loss: holding.overall_gain_loss,
      percentage: Number(holding.percentage || 0).toFixed(2),
      total_unit: unitsOf(holding).toFixed(2),
    }),
  }
}

/** What can be sold of a holding: the units that no order holds, and their worth. */
export function withFreeUnits(holding: MFHoldingRow) {
  const isDemat = holding.transaction_mode === clsConstants.C_S_MF_TRANSMODE_DEMAT_VALUE
  const blocked = isDemat ? holding.demat_blocked_units : holding.physical_blocked_units
  const units = unitsOf(holding) - (Number(blocked) || 0)
  return {
    ...holding,
    actual_order_units: units.toFixed(4),
    actual_order_amount: (units * Number(holding.nav)).toFixed(4),
  }
}
