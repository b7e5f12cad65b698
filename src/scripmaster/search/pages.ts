import { markRaw } from 'vue'
import { Model } from '@/core/screen'

/** What one text finds, page by page. */
export abstract class Pages<Row> extends Model {
  rows: Row[] = []
  isLoaded = false
  loadMoreData = true
  private asked = 0
  private adding?: Promise<void>

  /** The rows to show of a page (the first is 0), and whether it may have a next one. */
  protected abstract read(page: number): Promise<{ rows: Row[]; hasNext: boolean }>

  get isEmpty() {
    return this.isLoaded && !this.rows.length
  }

  /** The first page, unless it is there. Where nothing was found it is tried again: the line may have been down. */
  async load() {
    if (this.isEmpty) Object.assign(this, { asked: 0, isLoaded: false })
    if (!this.isLoaded) await this.fetchDetails()
  }

  /** One page at a time, so that they stay in order. */
  fetchDetails() {
    return (this.adding ??= this.addRows().finally(() => (this.adding = undefined)))
  }

  /** Goes on until there is something to show, or nothing left to ask for. */
  private async addRows() {
    const before = this.rows.length
    do {
      const { rows, hasNext } = await this.read(this.asked++)
      this.rows = markRaw([...this.rows, ...rows])
      this.loadMoreData = hasNext
    } while (this.loadMoreData && this.rows.length === before)
    this.isLoaded = true
  }
}
