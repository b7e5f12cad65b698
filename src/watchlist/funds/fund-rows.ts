import type { Numeric } from '@/market/figures/numbers'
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

/** Unknown when one of the parts is. */
const sum = (parts: readonly (Numeric | undefined)[]) =>
  parts.reduce<number | undefined>(
    (total, part) => (total === undefined || part === undefined ? undefined : total + Number(part)),
    0,
  )

/** A scheme may be held in several folios, and in demat beside them. */
function heldOf(rows: readonly MFHoldingRow[]) {
  const folios = rows.map(asHeld)
  const gain = sum(folios.map(({ overall_gain_loss }) => overall_gain_loss))
  const invested = sum(folios.map(({ investment_value }) => investment_value))
  const ofAll = gain !== undefined && invested ? (100 * gain) / invested : undefined
  const percentage = folios.length === 1 ? folios[0]!.percentage : ofAll
  return {
    overall_gain_loss: gain,
    percentage: percentage === undefined ? undefined : Number(percentage).toFixed(2),
    total_unit: sum(folios.map(unitsOf))?.toFixed(2),
    demat_blocked_units: sum(folios.map(blockedUnitsOf))?.toFixed(4),
    actual_order_units: sum(folios.map(({ actual_order_units }) => actual_order_units))?.toFixed(4),
    actual_order_amount: sum(folios.map(({ actual_order_amount }) => actual_order_amount))?.toFixed(4),
    sip_flag: folios.some(({ sip_flag }) => sip_flag !== '' && sip_flag !== 'N'),
  }
}

export function asRow(scheme: MFProfileScheme, holdings: readonly MFHoldingRow[]): FundRow {
  // Two schemes that come without their codes are not the same one.
  const held = holdings.filter(({ text_scheme_code: code }) => code && code === scheme.text_scheme_code)
  return {
    ...scheme,
    display_min_purchase_amt: scheme.min_purchase_amount_for_new_investors?.toFixed(2),
    portfolioDataAvailable: held.length > 0,
    ...(held.length > 0 && { ...heldOf(held), nav: held.at(-1)!.nav ?? scheme.nav }),
  }
}
