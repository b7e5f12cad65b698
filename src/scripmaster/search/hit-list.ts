import { markRaw } from 'vue'
import type { Scope, ScripRow } from '@/core/database'
import { Model } from '@/core/screen'
import { findScrips, pageSize } from './find-scrips'
import { idOf } from './scrip-names'

/** What a text finds in one part of the market, page by page. */
export class HitList extends Model {
  /** Indices are no hits: nobody trades them. */
  rows: ScripRow[] = []
  isLoaded = false
  loadMoreData = true
  private from = 0

  constructor(
    private readonly text: string,
    readonly scope: Scope | '' = '',
  ) {
    super()
  }

  /** Goes on until there is something to show, or nothing left to ask for. */
  async fetchDetails() {
    const before = this.rows.length
    do await this.getValues()
    while (this.loadMoreData && this.rows.length === before)
    this.isLoaded = true
  }

  private async getValues() {
    const { text, scope, from } = this
    this.from += pageSize
    const page = await findScrips(text, { from, scope })
    const known = new Set(this.rows.map(idOf))
    this.rows = markRaw([...this.rows, ...page.filter((row) => !row.nIsIndex && !known.has(idOf(row)))])
    this.loadMoreData = page.length >= pageSize
  }
}
