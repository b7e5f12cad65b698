import { toastservice } from '@/core/dialogs'
import { checkGuestMode } from '@/core/guest-gate'
import { clsScripDetail } from '@/core/records'
import { setAlertScreen } from '../alerts.routes'
import type { AlertRow } from './alert-rows'

/** The form gets a copy, because it must not write into the caller's record. */
const copyOf = (scrip: clsScripDetail) => Object.assign(new clsScripDetail(), scrip)

/** Opens the form for a new price alert. It gets a copy of the scrip without `alertobj`, which it would edit. */
export function openNewAlert(scrip: clsScripDetail) {
  if (checkGuestMode()) return
  const copy = copyOf(scrip)
  delete copy.alertobj
  setAlertScreen.go(copy)
}

/** Opens the form to change an alert. */
export function editAlert({ scrip, alert }: AlertRow) {
  if (!scrip) return toastservice.showAtBottom('Unable to get scrip details.')
  setAlertScreen.go(Object.assign(copyOf(scrip), { alertobj: alert }))
}
