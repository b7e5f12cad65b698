import { toastservice } from '@/core/dialogs'
import { askToGoOn } from '@/core/dialogs/question'
import { Model } from '@/core/screen'
import { loading, type Loaded } from '@/ui/components'
import { back } from '@/ui/stack'
import type { ListRow } from '../shared/list-rows'

const oneMustStay = 'Cannot remove all scrip from profile.'

/** A list that is being edited. Marks and moves change only the shown rows, until `done` saves them. */
export abstract class ListEdit<Record> extends Model {
  rows: Loaded<ListRow<Record>[]> = loading()
  isSaving = false
  /** The screen has been closed, so a late response must not navigate. */
  isClosed = false
  abstract readonly name: string
  abstract readonly title: string
  /** "Scrips" or "Schemes". */
  abstract readonly unit: string
  /** The number of entries in the list, including those without a row. */
  abstract readonly count: number
  protected abstract readonly question: string

  constructor(readonly isReorder: boolean) {
    super()
  }

  get all() {
    return this.rows.data ?? []
  }
  get marked() {
    return this.all.filter(({ added }) => !added)
  }
  get kept() {
    return this.all.filter(({ added }) => added)
  }

  /** Marks a row for removal, or unmarks it. One row always stays. */
  removeScrip(row: ListRow<Record>) {
    row.added = !row.added
    if (this.kept.length) return
    row.added = true
    toastservice.showAtBottom(oneMustStay)
  }

  doReorder(rows: ListRow<Record>[]) {
    this.rows = { ...this.rows, data: rows } as Loaded<ListRow<Record>[]>
  }

  /** Does nothing without rows: a failed load must not be saved as an empty list. */
  async done() {
    if (this.isSaving || !this.all.length) return
    // Another device may have removed all the unmarked rows.
    if (!this.kept.length) return toastservice.showAtBottom(oneMustStay)
    if (!this.marked.length && !this.isReorder) return back()
    if (this.marked.length && !(await askToGoOn('Watchlist', this.question, ['Yes', 'No']))) return
    await this.saveOnce()
  }

  private async saveOnce() {
    if (this.isSaving) return
    this.isSaving = true
    try {
      await this.save()
    } finally {
      this.isSaving = false
    }
  }

  abstract load(): Promise<void>
  /** Saves the changes. After a failure the marks and the order stay for another try. */
  protected abstract save(): Promise<void>
}
