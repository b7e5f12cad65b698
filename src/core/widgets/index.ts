export * from './display-transforms'
export { default as ScripNameComponent } from './scrip-name.component.vue'
export { scripName, type NamedScrip, type ScripMode, type ScripName } from './scrip-name'

// Templates want directives under names that begin with "v": v-alpha-num, v-c-max-length, v-numeric-dir.
export { AlphaNumeric, AlphaNumeric as vAlphaNum } from './alpha-numeric.directive'
export { MaxLengthDirective, MaxLengthDirective as vCMaxLength } from './max-length.directive'
export { NumericDirective, NumericDirective as vNumericDir } from './numeric.directive'
export type { NumberRule, TextRule } from './input-rules'
