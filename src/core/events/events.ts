import type { Handler, Payload, Topic } from './topics'

type AnyHandler = (...payload: unknown[]) => unknown

/**
 * The app-wide bus. `publish` runs a topic's handlers one after the other, all with the same payload object, and
 * one that throws does not stop the others. A handler is taken back by passing the very same function.
 */
export class Events {
  private topics = new Map<string, AnyHandler[]>()

  subscribe<T extends Topic>(topic: T, ...handlers: Handler<T>[]) {
    this.topics.set(topic, [...(this.topics.get(topic) ?? []), ...(handlers as AnyHandler[])])
  }

  /** Without a handler the whole topic goes, whoever subscribed. False when there was nothing to remove. */
  unsubscribe<T extends Topic>(topic: T, handler?: Handler<T>) {
    if (!handler) return this.topics.delete(topic)
    const handlers = this.topics.get(topic) ?? []
    const index = handlers.indexOf(handler as AnyHandler)
    if (index < 0) return false
    if (handlers.length === 1) return this.topics.delete(topic)
    // A new list: a delivery that is under way goes on with the old one.
    this.topics.set(
      topic,
      handlers.filter((_, place) => place !== index),
    )
    return true
  }

  /** The handlers' results, or null when nobody listens. */
  publish<T extends Topic>(topic: T, ...payload: Payload<T>) {
    const handlers = this.topics.get(topic)
    if (!handlers) return null
    return handlers.map((handler) => {
      try {
        return handler(...payload)
      } catch (error) {
        console.error(`A handler of ${topic} failed:`, error)
        return null
      }
    })
  }
}
