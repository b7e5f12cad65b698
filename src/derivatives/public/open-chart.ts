import { checkGuestMode } from '@/core/guest-gate'
import { clsScripDetail, clsScripKey } from '@/core/records'
import { chartScreen } from '../derivatives.routes'

/** Opens a scrip's or an index's chart with a copy of its record, which the chart keeps up to date. */
export function openChart(scrip: clsScripDetail, { allowGuests = false } = {}) {
  if (!allowGuests && checkGuestMode()) return
  const charted = Object.assign(new clsScripDetail(), scrip)
  charted.scripDet = new clsScripKey(scrip.scripDet.MktSegId, scrip.scripDet.token)
  chartScreen.go(charted)
}
