import { HttpService } from '@/core/http'
import { CDSServicesProvider } from '@/services/corporate-data'
import { SocketIoServiceService as MessageSocket } from './messages/message-socket'
import { clsCommunicatorProvider as Provider } from './provider'
import './topics'

/** The market data: screens get theirs through `quotesOf`, the session set-up opens and closes the channels here. */
export const clsCommunicatorProvider = new Provider(HttpService, CDSServicesProvider)

/** The user's order, trade and alert events. */
export const SocketIoServiceService = new MessageSocket()

export { quotesOf } from './quotes/quotes-of'
export { Ticking } from './quotes/ticking'
export type { QuoteHolder } from './quotes/quote-holder'
export type { Tick } from './quotes/tick'
export type * from './records'
export type * from './messages/message-types'
