import { watch } from 'vue'

/**
 * Waits for `work`, or resolves with undefined as soon as the client has gone on: `isAwaited`, which reads reactive
 * state, has become false. What it reads beside that counts when the work is done. The work is not cancelled.
 */
export async function asLongAs<T>(isAwaited: () => boolean, work: Promise<T>): Promise<T | undefined> {
  let stop!: () => void
  const goneOn = new Promise<undefined>((resolve) => {
    stop = watch(isAwaited, () => resolve(undefined), { flush: 'sync' })
  })
  const result = await Promise.race([work, goneOn]).finally(stop)
  return isAwaited() ? result : undefined
}
