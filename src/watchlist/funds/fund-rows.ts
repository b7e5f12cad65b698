import { clsConstants } from '@/core/constants'
import type { MFHoldingRow, MFProfileScheme } from '@/services'

/** A scheme of the shown list with what the client holds of it. */
export interface FundRow extends MFProfileScheme {
  display_min_purchase_amt: string
  portfolioDataAvailable: boolean
  overall_gain_loss?: number | string
  percentage?: string
  total_unit?: string
  demat_blocked_units?: string
  actual_order_units?: string
  actual_order_amount?: string
  sip_flag?: boolean
}

const unitsOf = (holding: MFHoldingRow) => Number(holding.actual_units) || Number(holding.total_unit) || 0

/** The units that orders hold, in the form in which the scheme is kept. */
function blockedOf(holding: MFHoldingRow) {
  const isDemat = holding.transaction_mode === clsConstants.C_S_MF_TRANSMODE_DEMAT_VALUE
  return Number(isDemat ? holding.demat_blocked_units : holding.physical_blocked_units) || 0
}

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
      demat_blocked_units: blockedOf(holding).toFixed(4),
      sip_flag: Boolean(holding.sip_flag) && String(holding.sip_flag) !== 'N',
      ...freeOf(holding),
    }),
  }
}

/** What can be sold of a holding: the units that no order holds, and their worth. */
export function freeOf(holding: MFHoldingRow) {
  const units = unitsOf(holding) - blockedOf(holding)
  return {
    actual_order_units: units.toFixed(4),
    actual_order_amount: (units * Number(holding.nav)).toFixed(4),
  }
}
