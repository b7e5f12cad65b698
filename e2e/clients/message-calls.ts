/*
 * Maps names of message service methods to ready calls with fixed arguments, typed against the
 * service itself.
 */
import { MessageService as m } from '@/services'
import type { Calls } from './calls'

export const messages: Calls<typeof m> = {
  getFCMNotification: () => m.getFCMNotification(10),
  brokerMessages: () => m.brokerMessages(1, 25),
  orderMessages: () => m.orderMessages(1, 25),
  exchangeMessages: () => m.exchangeMessages('NSE_EQ', 1, 1, 25),
}
