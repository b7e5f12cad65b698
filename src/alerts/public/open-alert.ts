import { checkGuestMode } from '@/core/guest-gate'
import { clsScripDetail } from '@/core/records'
import { setAlertScreen } from '../alerts.routes'

/** Opens the form for a new price alert. It gets a copy of the scrip without `alertobj`, which it would edit. */
export function openNewAlert(scrip: clsScripDetail) {
  if (checkGuestMode()) return
  const copy = Object.assign(new clsScripDetail(), scrip)
  delete copy.alertobj
  setAlertScreen.go(copy)
}
