import type { Payload, Topic } from '@/core/events'
import { g } from '@/core/state'

let waiting: (() => void)[] = []

function publishAll() {
  const ready = waiting
  waiting = []
  ready.forEach((publish) => publish())
}

/**
 * Publishes a record once the callback that made it has returned, so that all messages of a frame are read before a
 * screen hears of the first. One timer serves all: one for each quote would take a tenth of a slow phone's time.
 */
export function SendMessageToUI<T extends Topic>(topic: T, ...payload: Payload<T>) {
  if (!waiting.length) setTimeout(publishAll)
  waiting.push(() => g.pubsub.publish(topic, ...payload))
}
