export * as LocalStorageService from './local-storage'
