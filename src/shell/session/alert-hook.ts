import { toastservice } from '@/core/dialogs'
import { SocketIoServiceService, type AlertMessage } from '@/feed'
import { getPriceAlerts } from './loads'
import { localTime } from './local-time'

/** The session's subscriptions to the message socket. A logout ends both. */
const subscriptions: { alertSubscription?: () => void; orderSubscription?: () => void } = {}

/** Shows a toast for each alert that fires, and loads the user's alerts. */
export function subscribeAlerts() {
  subscriptions.alertSubscription = SocketIoServiceService.getAlerts().subscribe(showAlertToast)
  // The shell shows order events; this empty handler only replaces the previous session's.
  subscriptions.orderSubscription = SocketIoServiceService.getOrders().subscribe(() => {})
  void getPriceAlerts()
}

function showAlertToast({ triggered, createDate, data }: AlertMessage) {
  if (Number(triggered) !== 1) return
  toastservice.showWithButton(`Alert Triggered: ${data.remarks}, created on ${localTime(createDate)}`)
}

export function endAlerts() {
  subscriptions.alertSubscription?.()
  subscriptions.orderSubscription?.()
}
