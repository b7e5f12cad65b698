import type { Payload, Topic } from '@/core/events'
import { g } from '@/core/state'

/**
 * Publishes a record once the callback that made it has returned, so that all messages of a frame are read before a
 * screen hears of the first.
 */
export function SendMessageToUI<T extends Topic>(topic: T, ...payload: Payload<T>) {
  setTimeout(() => g.pubsub.publish(topic, ...payload))
}
