export * as HttpService from './http-service'
export { intercept } from './interceptor'
export { isHttpFailure, serverMessage, type HttpFailure } from './http-failure'
export { asking, cacheEntry, timediff } from './reply-cache'
