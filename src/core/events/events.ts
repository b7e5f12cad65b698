import type { Payload, Topic } from './topics'

export type Handler<T extends string = string> = (...payload: Payload<T>) => unknown

/**
 * The app-wide bus. A topic's handlers run one after the other inside `publish`, all with the same payload
 * object; one that throws does not stop the others. A handler is taken back by passing the very same function.
 */
export class Events {
  private topics = new Map<string, ((...payload: never[]) => unknown)[]>()

  subscribe<T extends Topic>(topic: T, ...handlers: Handler<T>[]) {
    this.topics.set(topic, [...(this.topics.get(topic) ?? []), ...handlers])
  }

  /** Without a handler the whole topic goes, whoever subscribed. False when there was nothing to remove. */
  unsubscribe<T extends Topic>(topic: T, handler?: Handler<T>) {
    if (!handler) return this.topics.delete(topic)
    const handlers = this.topics.get(topic) ?? []
    const index = handlers.indexOf(handler)
    if (index < 0) return false
    const left = handlers.toSpliced(index, 1)
    if (left.length) this.topics.set(topic, left)
    else this.topics.delete(topic)
    return true
  }

  /** The handlers' results, or null when nobody listens. */
  publish<T extends Topic>(topic: T, ...payload: Payload<T>) {
    const handlers = this.topics.get(topic) as Handler<T>[] | undefined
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
