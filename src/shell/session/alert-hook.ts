import { toastservice } from '@/core/dialogs'
import { SocketIoServiceService, type AlertMessage } from '@/feed'
import { firedAlerts, firedText } from '../events/fired-alerts'
import { getPriceAlerts } from './loads'

/** The session's subscriptions to the message socket. A logout ends both. */
const subscriptions: { alertSubscription?: () => void; orderSubscription?: () => void } = {}

/** Shows a toast for each alert that fires. The user's list is loaded now, and again when an alert has changed. */
export function subscribeAlerts() {
  subscriptions.alertSubscription = SocketIoServiceService.getAlerts().subscribe((message) => {
    showAlertToast(message)
    void getPriceAlerts()
  })
  // The shell shows order events; this empty handler only replaces the previous session's.
  subscriptions.orderSubscription = SocketIoServiceService.getOrders().subscribe(() => {})
  void getPriceAlerts()
}

function showAlertToast(alert: AlertMessage) {
  if (alert.triggered === 1) toastservice.showInPile(firedText(alert), firedAlerts)
}

export function endAlerts() {
  subscriptions.alertSubscription?.()
  subscriptions.orderSubscription?.()
}
