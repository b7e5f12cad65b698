export * as CommonMethods from './common-methods'
