// The clients of the broker's servers. Each can also be imported by itself, from `@/services/transaction` and so on,
// where little should be loaded.

export { TransactionService } from './transaction'
export { nonTransactionService } from './reference-data'
export { AlertEngineService } from './alerts'
export { MessageService } from './messages'
export { CDSServicesProvider, rowsOf } from './corporate-data'
export { RestApiService } from './authentication'
export type { LoginRequest } from './authentication/login-requests'
export { WatchlistService } from './watchlists'
export { scripStore } from './scrips'
export { glbEvtService } from './events'
export { convertXmlToJson, type RecoChild } from './events/recommendation-xml'
export * from './figures'
export { isRefused, RefusedRead, replyText, rowsFrom, type ApiResponse, type Reset } from './gateway'
export { heldBack, joinOutcomes, outcomeOf, type Names, type Outcome, type OutcomeEntry } from './gateway'
export type * from './records'
