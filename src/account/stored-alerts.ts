import { g } from '@/core/state'
import type { Numeric } from '@/market/figures/numbers'
import { AlertEngineService } from '@/services/alerts'
import type { AlertRequest, ScripAlert } from '@/services/records'

/** Counts the changes of the list, so that a reply from before a deletion doesn't bring the alert back. */
let requested = 0
let applied = 0

/** The user's alerts. The menu's badge and the quote screen read the same list. */
export const storedAlerts = () => g.scripAlertsList

/** Loads the user's alerts anew: after each change, and when one has fired. Rejects on a failure or a refusal. */
export async function reloadAlerts() {
  const { User } = g
  const turn = ++requested
  const { status, data } = await AlertEngineService.getScripAlerts()
  if (status !== 'success') throw new Error(`The alerts were refused: ${String(status)}`)
  if (User !== g.User || turn < applied) return
  applied = turn
  g.scripAlertsList = data ?? []
}

/** Whether an alert whose reply was lost is stored all the same: the time in it tells it from others like it. */
export async function isStoredAllTheSame({ createDate }: Pick<AlertRequest, 'createDate'>) {
  const sent = Number(new Date(createDate))
  await reloadAlerts().catch(() => undefined)
  return storedAlerts().some((alert) => Date.parse(alert.createDate ?? '') === sent)
}

/**
 * Why a stored alert must not be written: it would put back what another device has changed. "" if it is still as the
 * client saw it, or cannot be read.
 */
export async function changedElsewhere(seen: ScripAlert) {
  const { User } = g
  const isRead = await reloadAlerts().then(
    () => true,
    () => false,
  )
  // The change would be written into the next client's alerts.
  if (User !== g.User) return 'The session has ended, so the alert was not saved.'
  if (!isRead) return ''
  const now = storedAlerts().find(({ serverAlertId }) => String(serverAlertId) === String(seen.serverAlertId))
  if (!now) return 'This alert no longer exists, so nothing was saved.'
  return now.createDate === seen.createDate
    ? ''
    : 'This alert has been changed on another device, so nothing was saved. Please open it again.'
}

/** Takes deleted alerts off every list at once. */
export function forgetAlerts(ids: readonly Numeric[]) {
  applied = ++requested
  const gone = new Set(ids.map(String))
  g.scripAlertsList = storedAlerts().filter(({ serverAlertId }) => !gone.has(String(serverAlertId)))
}
