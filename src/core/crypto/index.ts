export * as clsCryptoHelper from './crypto-helper'
export { fromBase64, toBase64, toHex, toUtf8 } from './bytes'
