export { clsTouchlineResponse } from './touchline'
export { clsBestFiveResponse, clsTERResponse, type DepthLevel } from './depth'
export { clsMarketStatusResponse, clsOnlineMessage } from './notices'
export * from './statistics'
