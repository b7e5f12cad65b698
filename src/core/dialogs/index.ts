import './dialogs.css'

export * as AlertService from './alert-service'
export * as toastservice from './toast-service'
export * as LoaderServicesProvider from './loader'
export { RichText } from './rich-text'
