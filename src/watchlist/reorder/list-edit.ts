import { AlertService, toastservice } from '@/core/dialogs'
import { Model } from '@/core/screen'
import { loading, type Loaded } from '@/ui/components'
import { back } from '@/ui/stack'
import type { ListRow } from '../shared/list-rows'

const oneMustStay = 'Cannot remove all scrip from profile.'

/** A list in the hands of its owner. Marks and moves change only the rows on show, until `done` stores them. */
export abstract class ListEdit<Record> extends Model {
  rows: Loaded<ListRow<Record>[]> = loading()
  isSaving = false
  /** Its screen has been closed: a late reply must not move the client, wherever he is now. */
  isClosed = false
  abstract readonly name: string
  abstract readonly title: string
  /** "Scrips" or "Schemes". */
  abstract readonly unit: string
  /** All that the list holds, also what has no row. */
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

  /** Marks a row to leave the list, or takes the mark back. One row always stays. */
  removeScrip(row: ListRow<Record>) {
    row.added = !row.added
    if (this.kept.length) return
    row.added = true
    toastservice.showAtBottom(oneMustStay)
  }

  doReorder(rows: ListRow<Record>[]) {
    this.rows = { ...this.rows, data: rows } as Loaded<ListRow<Record>[]>
  }

  /** Rows that never came must not be stored as an empty list. */
  async done() {
    if (this.isSaving || !this.all.length) return
    // Another device may have taken out those that were to stay.
    if (!this.kept.length) return toastservice.showAtBottom(oneMustStay)
    if (this.marked.length)
      return AlertService.showAlertConfirmWithButtons(
        'Watchlist',
        this.question,
        ['Yes', 'No'],
        this.saveOnce,
      )
    if (this.isReorder) await this.saveOnce()
    else back()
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
  /** Stores what is on show. When that fails, all stays as it is for another try. */
  protected abstract save(): Promise<void>
}
