/** The state of a request: loading, ready or failed. Earlier data is kept while it loads or after it fails. */
export type Loaded<T> =
  { state: 'loading'; data?: T } | { state: 'ready'; data: T } | { state: 'failed'; data?: T; reason: string }

/**
 *     this.orders = loading(this.orders)
 *     this.orders = await orderBook().then(ready, failed('Orders could not be loaded.', this.orders))
 */
export const loading = <T>(before?: Loaded<T>): Loaded<T> => ({ state: 'loading', data: before?.data })
export const ready = <T>(data: T): Loaded<T> => ({ state: 'ready', data })
export const failed =
  <T>(reason: string, before?: Loaded<T>) =>
  (): Loaded<T> => ({ state: 'failed', data: before?.data, reason })
