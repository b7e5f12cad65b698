export * as AlertEngineService from './alert-engine-service'
