import { Events } from '@/core/events'

export const g = { pubsub: new Events() }
