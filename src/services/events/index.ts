export * as glbEvtService from './events-service'
