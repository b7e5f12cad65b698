import { Model } from '@/core/screen'
import { failed, loading, ready, type Loaded } from '@/ui/components'

/**
 * A part of a tab that is loaded by itself. What it has brought is kept; an empty or failed load is repeated the next
 * time.
 */
export class Section<T> extends Model {
  value: Loaded<T | undefined> = loading()
  private isLoading = false

  /** `read` resolves with undefined when there is no data. */
  constructor(private readonly read: () => Promise<T | undefined>) {
    super()
  }

  async load() {
    if (this.value.data === undefined) await this.refresh()
  }

  /** Loads again. The earlier data stays on show meanwhile, and when nothing comes. */
  async refresh() {
    if (this.isLoading) return
    this.isLoading = true
    const before = this.value.data
    this.value = loading(this.value)
    this.value = await this.read().then(
      (data) => ready(data ?? before),
      before === undefined ? failed('This could not be loaded.') : () => ready(before),
    )
    this.isLoading = false
  }
}

/** Waits for several requests. What fails or has no data is undefined; if that is all, a failure is passed on. */
export async function partsOf<Parts extends unknown[]>(requests: {
  [At in keyof Parts]: Promise<Parts[At]>
}) {
  const replies = await Promise.allSettled(requests)
  const parts = replies.map((reply) => (reply.status === 'fulfilled' ? reply.value : undefined))
  const failure = replies.find((reply) => reply.status === 'rejected')
  if (failure && parts.every((part) => part === undefined)) throw failure.reason
  return parts as { [At in keyof Parts]: Parts[At] | undefined }
}
