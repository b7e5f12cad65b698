export * as TransactionService from './transaction-service'
