import { MessageService as m } from '@/services'
import type { Calls } from './calls'
import * as other from './other-calls'
import { trading } from './trading-calls'

const messages: Calls<typeof m> = {
  getFCMNotification: () => m.getFCMNotification(10),
  brokerMessages: () => m.brokerMessages(1, 25),
  orderMessages: () => m.orderMessages(1, 25),
  exchangeMessages: () => m.exchangeMessages('NSE_EQ', 1, 1, 25),
}

/** Every call of every client. The authentication comes last, because it ends with a logout. */
export const services = {
  TransactionService: trading,
  AlertEngineService: other.priceAlerts,
  nonTransactionService: other.referenceData,
  CDSServicesProvider: other.corporateData,
  WatchlistService: other.watchlists,
  MessageService: messages,
  recovery: other.recovery,
  RestApiService: other.authentication,
}
