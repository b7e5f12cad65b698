import { clsConstants } from '@/core/constants'
import type { MFHoldingRow, SchemePerformance } from '../records'

export const unitsOf = (holding: MFHoldingRow) => holding.actual_units ?? holding.total_unit

/** The units that other orders hold. Undefined when it is not known how the units are held. */
export function blockedUnitsOf({ transaction_mode: mode, ...holding }: MFHoldingRow) {
  if (!mode) return undefined
  const isDemat = mode === clsConstants.C_S_MF_TRANSMODE_DEMAT_VALUE
  return isDemat ? holding.demat_blocked_units : holding.physical_blocked_units
}

/**
 * A holding with what can be sold of it: the units that no order holds, and their worth; undefined where it is not known.
 * An `actual_units` of 0 counts as not given.
 */
export function asHeld(given: MFHoldingRow) {
  const holding = { ...given, actual_units: given.actual_units || undefined }
  const [all, blocked] = [unitsOf(holding), blockedUnitsOf(holding)]
  const units = all === undefined || blocked === undefined ? undefined : (all - blocked).toFixed(4)
  const worth =
    units === undefined || holding.nav === undefined ? undefined : Number(units) * Number(holding.nav)
  return { ...holding, actual_order_units: units, actual_order_amount: worth?.toFixed(4) }
}

/** Whether a scheme takes a way of holding. Its own mode is one or several letters, or a code for both. */
export const takesMode = (ofScheme: string | undefined, mode: string) =>
  mode !== '' &&
  (ofScheme?.trim() === clsConstants.C_S_MF_TRANSMODE_BOTH_VALUE || Boolean(ofScheme?.includes(mode)))

const periods = [
  ['three_year', '3Y'],
  ['one_year', '1Y'],
  ['six_month', '6M'],
  ['three_month', '3M'],
  ['one_month', '1M'],
  ['one_week', '1W'],
] as const

/** A scheme's return over the longest period that says something, `without` the one that a screen doesn't show. */
export function headlineReturn(performance: SchemePerformance | undefined, without?: '3M') {
  return periods
    .map(([field, label]) => ({ percent: Number(performance?.[field]), label }))
    .find(({ percent, label }) => percent && label !== without)
}
