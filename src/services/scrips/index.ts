export { lookUpScrips, requestFor } from './look-up'
export { feedKeyOf, keyOfRow, keyOfScrip, rowOfKey, type RowOfScrip } from './scrip-key'
export { scripStore } from './scrip-store'
export { underlyingOf } from './underlying'
