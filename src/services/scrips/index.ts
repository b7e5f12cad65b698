export { lookUpScrips } from './look-up'
export { keyOfRow, keyOfScrip, type RowOfScrip } from './scrip-key'
export { scripStore } from './scrip-store'
