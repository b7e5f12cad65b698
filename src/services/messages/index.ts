export * as MessageService from './message-service'
export type { MessagePage } from './message-service'
