/*
 * Turns the message socket's events into their effects: flags on the user, dropped cache entries,
 * calls of the single receivers and publications for the rest of the app. The socket service
 * registers the handlers under their keys as event names. A message is first read for its type,
 * and the event it came by then decides how far it spreads.
 */
import { clsConstants as c } from '@/core/constants'
import { forgetReplies } from '@/core/http/reply-cache'
import { g } from '@/core/state'
import {
  alertMessage,
  orderMessage,
  serverMessage,
  type AlertMessage,
  type OrderMessage,
  type ServerMessage,
} from './message-types'
import type { SingleReceiver } from './receivers'

export interface Receivers {
  orders: SingleReceiver<OrderMessage>
  alerts: SingleReceiver<AlertMessage>
}

const orderTypes = new Set<string>([
  c.VEDI_MESSAGETYPE_ORDER,
  c.VEDI_MESSAGETYPE_TRADE,
  c.VEDI_MESSAGETYPE_POS_CONV,
  c.VEDI_MESSAGETYPE_GTD_ORDER,
])

/** What the server has sent, by its type. */
function read(sent: unknown) {
  // The type must be known before the message can be read as an order or an alert.
  const control = serverMessage(sent)
  return {
    order: orderTypes.has(control.MessageType) ? orderMessage(sent) : undefined,
    alert: control.MessageType === c.VEDI_MESSAGETYPE_ALERT ? alertMessage(sent) : undefined,
    control,
  }
}

const switches: Record<string, (message: ServerMessage) => void> = {
  // Any status other than 1 counts as disconnected.
  [c.VEDI_MESSAGETYPE_REDISSTAT]: ({ Status }) => (g.isRedisConnected = Status === 1),
  // The modes are texts, and "false" is truthy too, so they must be compared as text.
  [c.SQLITE_ON]: () => (g.sqliteMode = 'true'),
  [c.SQLITE_OFF]: () => (g.sqliteMode = 'false'),
  [c.INTERCEPTOR_ON]: () => (g.interceptorMode = 'true'),
  [c.INTERCEPTOR_OFF]: () => (g.interceptorMode = 'false'),
  [c.CACHEROUTE_RESET]: () => g.pubsub.publish('CACHROUTERESET'),
}

/** Screens show cached lists until the gateway replies, which would bring back a filled order as "Open". */
export const forgetAccountReplies = () => forgetReplies(g.VirtualDirectory + g.Transactional)

/** What the server's messages cause, by the event that brings them. */
export const messageHandling = ({ orders, alerts }: Receivers) => ({
  'MSG:DATA'(sent: unknown) {
    const { order, alert, control } = read(sent)
    if (order) {
      g.User.notificationFlag.ordermessages = 1
      // Must come before the receivers: a screen that reloads its list on the event would
      // otherwise get the old one from the cache.
      forgetAccountReplies()
      orders.next(order)
      g.pubsub.publish('ONLINE_TRANS_MESSAGE', order)
    } else if (alert) {
      g.User.notificationFlag.alerts = 1
      alerts.next(alert)
      g.pubsub.publish('ONLINE_ALERT_MESSAGE', alert)
    } else if (control.MsgCode === c.VEDI_MESSAGETYPE_REDISSTAT) {
      // Other codes have no effect when they come by this event.
      switches[control.MsgCode]?.(control)
    }
  },

  'MSG:MISC'(sent: unknown) {
    const { alert, control } = read(sent)
    if (alert) {
      // Unlike by `MSG:DATA`, an alert is not published here.
      g.User.notificationFlag.alerts = 1
      alerts.next(alert)
    }
    switches[control.MsgCode]?.(control)
  },

  'MSG:NOTRAN'(sent: unknown) {
    // The quietest way: the receiver gets the alert, but no flag is set and nothing is published.
    const { alert } = read(sent)
    if (alert) alerts.next(alert)
  },
})
