import { toastservice } from '@/core/dialogs'
import { SocketIoServiceService, type AlertMessage } from '@/feed'
import { getPriceAlerts } from './loads'
import { localTime } from './local-time'

/** What listens to the message socket for the session; a logout ends both. */
const subscriptions: { alertSubscription?: () => void; orderSubscription?: () => void } = {}

/** Tells the client of each alert that fires, and loads those that he has set. */
export function subscribeAlerts() {
  subscriptions.alertSubscription = SocketIoServiceService.getAlerts().subscribe(tellOfAlert)
  // Order events are told by the shell; this only takes the place of a former session's receiver.
  subscriptions.orderSubscription = SocketIoServiceService.getOrders().subscribe(() => {})
  void getPriceAlerts()
}

function tellOfAlert({ triggered, createDate, data }: AlertMessage) {
  if (Number(triggered) !== 1) return
  toastservice.showWithButton(`Alert Triggered: ${data.remarks}, created on ${localTime(createDate)}`)
}

export function endAlerts() {
  subscriptions.alertSubscription?.()
  subscriptions.orderSubscription?.()
}
