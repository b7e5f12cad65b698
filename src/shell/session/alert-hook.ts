import { watch } from 'vue'
import { toastservice } from '@/core/dialogs'
import { g } from '@/core/state'
import { SocketIoServiceService, type AlertMessage } from '@/feed'
import { firedAlerts, firedText } from '../events/fired-alerts'
import { getPriceAlerts } from './loads'

/** When the market falls, hundreds of alerts can go off at once. The list is read once after each burst of them. */
const BURST_MS = 1000
let reading: ReturnType<typeof setTimeout> | undefined

/** The session's subscriptions to the message socket. A logout ends them. */
const subscriptions: {
  alertSubscription?: () => void
  orderSubscription?: () => void
  connection?: () => void
} = {}

/** Shows a toast for each alert that fires. The user's list is loaded now, and again when an alert has changed. */
export function subscribeAlerts() {
  subscriptions.alertSubscription = SocketIoServiceService.getAlerts().subscribe((message) => {
    showAlertToast(message)
    reading ??= setTimeout(() => {
      reading = undefined
      void getPriceAlerts()
    }, BURST_MS)
  })
  // The shell shows order events; this empty handler only replaces the previous session's.
  subscriptions.orderSubscription = SocketIoServiceService.getOrders().subscribe(() => {})
  subscriptions.connection?.()
  subscriptions.connection = reloadOnReturn()
  void getPriceAlerts()
}

/** No message comes of an alert that fires while the socket is down, as it is while the app is in the background. */
function reloadOnReturn() {
  let hasBeenUp = g.isSocketIOConnected
  return watch(
    () => g.isSocketIOConnected,
    (isUp) => {
      if (isUp && hasBeenUp) void getPriceAlerts()
      hasBeenUp ||= isUp
    },
    { flush: 'sync' },
  )
}

function showAlertToast(alert: AlertMessage) {
  if (alert.triggered === 1) toastservice.showInPile(firedText(alert), firedAlerts)
}

export function endAlerts() {
  clearTimeout(reading)
  reading = undefined
  subscriptions.alertSubscription?.()
  subscriptions.orderSubscription?.()
  subscriptions.connection?.()
}
