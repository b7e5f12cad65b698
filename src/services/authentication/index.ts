export * as RestApiService from './rest-api-service'
export * as clsAPIParser from './api-parser'
export { unusableCharacters } from './secrets'
