export { clsExchManager } from './exch-manager'
export * as clsMarketStatus from './market-status'
export type { clsExchange } from './exchange'
export type { clsAuctionSessionStatus } from './market-sessions'
