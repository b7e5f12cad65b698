export { LogServicesProvider } from './log-services'
export type { LogPayload } from './log-record'
