export * as clsParser from './parser'
