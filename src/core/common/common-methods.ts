// The small things that every screen needs, by topic.

export * from './names'
export * from './dates'
export * from './amounts'
export * from './values'

export * from './scrip-objects'
export * from './exchanges'
export * from './permissions'
export * from './price-band'
export * from './option-pricing'

export * from './encoders'
export * from './triple-des'
export * from './links'
export * from './downtime'
export * from './holidays'
export * from './push-topics'
export { timediff } from '@/core/http/timediff'
