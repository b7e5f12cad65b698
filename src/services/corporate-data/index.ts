export * as CDSServicesProvider from './cds-services-provider'
export { rowsOf } from './rows'
