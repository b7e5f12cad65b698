export { Events, type Handler } from './events'
export type { Payload, Topic, Topics } from './topics'
