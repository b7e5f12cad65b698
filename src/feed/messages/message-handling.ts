import { clsConstants as c } from '@/core/constants'
import { forgetReplies } from '@/core/http/reply-cache'
import { g } from '@/core/state'
import type { AlertMessage, OrderMessage, ServerMessage } from './message-types'
import type { SingleReceiver } from './receivers'

type AnyMessage = OrderMessage | AlertMessage | ServerMessage

export interface Receivers {
  orders: SingleReceiver<OrderMessage>
  alerts: SingleReceiver<AlertMessage>
}

const orderTypes = new Set<string | undefined>([
  c.VEDI_MESSAGETYPE_ORDER,
  c.VEDI_MESSAGETYPE_TRADE,
  c.VEDI_MESSAGETYPE_POS_CONV,
  c.VEDI_MESSAGETYPE_GTD_ORDER,
])
const isOrder = (message: AnyMessage): message is OrderMessage => orderTypes.has(message.MessageType)
const isAlert = (message: AnyMessage): message is AlertMessage =>
  message.MessageType === c.VEDI_MESSAGETYPE_ALERT

const switches: Record<string, (message: ServerMessage) => void> = {
  [c.VEDI_MESSAGETYPE_REDISSTAT]: ({ Status }) => (g.isRedisConnected = Status === 1),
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
  'MSG:DATA'(message: AnyMessage) {
    if (isOrder(message)) {
      g.User.notificationFlag.ordermessages = 1
      forgetAccountReplies()
      orders.next(message)
      g.pubsub.publish('ONLINE_TRANS_MESSAGE', message)
      g.User.totalBuyingPower = undefined // an order has changed it
    } else if (isAlert(message)) {
      g.User.notificationFlag.alerts = 1
      alerts.next(message)
      g.pubsub.publish('ONLINE_ALERT_MESSAGE', message)
    } else if (message.MsgCode === c.VEDI_MESSAGETYPE_REDISSTAT) {
      switches[c.VEDI_MESSAGETYPE_REDISSTAT]?.(message)
    }
  },

  'MSG:MISC'(message: AnyMessage) {
    if (isAlert(message)) {
      g.User.notificationFlag.alerts = 1
      alerts.next(message)
    }
    if ('MsgCode' in message && message.MsgCode) switches[message.MsgCode]?.(message)
  },

  'MSG:NOTRAN'(message: AnyMessage) {
    if (isAlert(message)) alerts.next(message)
  },
})
