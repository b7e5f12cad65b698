export { Events } from './events'
export type { Handler, Payload, Topic, Topics } from './topics'
