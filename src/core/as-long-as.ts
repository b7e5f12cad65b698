import { watch } from 'vue'

/**
 * Waits for `work`, or resolves with undefined as soon as the client has gone on: `isAwaited`, which reads reactive
 * state, has become false. The work is not cancelled.
 */
export const asLongAs = <T>(isAwaited: () => boolean, work: Promise<T>): Promise<T | undefined> =>
  Promise.race([
    work,
    new Promise<undefined>((resolve) =>
      watch(isAwaited, () => resolve(undefined), { flush: 'sync', once: true }),
    ),
  ])
