import { toastservice } from '@/core/dialogs'
import { SocketIoServiceService, type AlertMessage } from '@/feed'
import { getPriceAlerts } from './loads'
import { createdOn } from './local-time'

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

/** The place that all notices of fired alerts share. */
export const firedAlerts = 'alerts'

/** Alerts that are set in the app carry no remarks. */
export const firedText = ({ createDate, data }: AlertMessage) =>
  `Alert Triggered: ${data.remarks || data.symbol}${createdOn(createDate)}`

export function endAlerts() {
  subscriptions.alertSubscription?.()
  subscriptions.orderSubscription?.()
}
