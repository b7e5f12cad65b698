export * as clsRequestStore from './request-store'
export * as clsResponseStore from './response-store'
export { SendMessageToUI } from './ui-messenger'
