export * as nonTransactionService from './reference-data-service'
