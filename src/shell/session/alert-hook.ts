import { toastservice } from '@/core/dialogs'
import { faults } from '@/core/screen/guard'
import { g } from '@/core/state'
import { SocketIoServiceService } from '@/feed'
import { getPriceAlerts } from './loads'

interface AlertEvent {
  triggered?: number | string
  createDate?: string
  data?: { remarks?: string }
}

type Subscription = { unsubscribe(): void }

/** What listens to the message socket for the session; a logout ends both. */
export const subscriptions: { alertSubscription?: Subscription; orderSubscription?: Subscription } = {}

/** Tells the client of each alert that fires, and loads those that he has set. */
export function subscribeAlerts() {
  subscriptions.alertSubscription = SocketIoServiceService.getAlerts().subscribe(tellOfAlert)
  // Order events are told by the shell; this only takes the place of a former session's receiver.
  subscriptions.orderSubscription = SocketIoServiceService.getOrders().subscribe(() => {})
  void getPriceAlerts()
}

function tellOfAlert({ triggered, createDate, data }: AlertEvent) {
  if (Number(triggered) !== 1) return
  toastservice.showWithButton(`Alert Triggered: ${data?.remarks ?? ''}, created on ${localTime(createDate)}`)
}

/** "27/Jun/2025 09:15:00" on the phone's clock; "" for what is no time. */
export function localTime(text: string | Date | undefined) {
  const date = new Date(text ?? '')
  return Number.isNaN(date.getTime()) ? '' : g.dateFormatter.format(date, 'dd/MMM/yyyy HH:mm:ss')
}

export function endAlerts() {
  for (const subscription of Object.values(subscriptions)) {
    try {
      subscription.unsubscribe()
    } catch (error) {
      faults.report({ cls: 'AuthenticationService', method: 'endAlerts', error })
    }
  }
}
