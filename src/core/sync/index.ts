export * as AppInitService from './app-init-service'
export * as AppsyncDbService from './appsync-db-service'
export { forgetLastUser, resetClientCaches, whenClientLeaves } from './last-user'
