import { checkGuestMode } from '@/core/guest-gate'
import { clsScripDetail, clsScripKey } from '@/core/records'
import { chartScreen } from '../derivatives.routes'

/** Opens a scrip's or an index's chart with a copy of its record, which the chart keeps up to date. */
export function openChart(scrip: clsScripDetail, { allowGuests = false } = {}) {
  if (!allowGuests && checkGuestMode()) return
  const charted = Object.assign(new clsScripDetail(), scrip)
  const { MktSegId, token, isIndex, sIndexDesc } = scrip.scripDet
  // A guest's quote of an index is asked for by its name.
  charted.scripDet = Object.assign(new clsScripKey(MktSegId, token), { isIndex, sIndexDesc })
  chartScreen.go(charted)
}
