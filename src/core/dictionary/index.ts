export { Dictionary } from './dictionary'
export { StringBuilder } from './string-builder'
