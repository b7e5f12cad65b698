import { Model } from '@/core/screen'
import { failed, loading, ready, type Loaded } from '@/ui/components'

/**
 * A part of the tab that is loaded by itself. What it has brought is kept; an empty or failed load is repeated the next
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
      before === undefined ? failed('This could not be loaded') : () => ready(before),
    )
    this.isLoading = false
  }
}
