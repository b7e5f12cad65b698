import { Model } from '@/core/screen'

export type SortKey = 'sortalpha' | 'pricesort' | 'percentagesort'
export interface SortOrder {
  key: SortKey
  direction: 'asc' | 'desc'
}

/** What a row is sorted by. */
export interface SortFigures {
  name: string
  /** 0 while it has none. */
  price: number
  percentage: number
}

/** The sorting of indices or of an index's shares. Prices that change later move no rows. */
export class IndexSort extends Model {
  showFilterPopup = false
  /** As chosen in the sheet. */
  chosen?: SortOrder
  applied?: SortOrder

  constructor(private readonly onApply: () => unknown) {
    super()
  }

  get disableApply() {
    return !this.chosen
  }

  showIndexFilterPopup() {
    this.chosen = this.applied
    this.showFilterPopup = true
  }

  closeIndexFilterPopup() {
    this.showFilterPopup = false
  }

  setIndexFilter(key: SortKey, direction: SortOrder['direction']) {
    this.chosen = { key, direction }
  }

  isChosen(key: SortKey, direction: SortOrder['direction']) {
    return this.chosen?.key === key && this.chosen.direction === direction
  }

  applySortFilter() {
    this.applied = this.chosen
    this.showFilterPopup = false
    this.onApply()
  }

  /** The rows stay where they are. */
  clearFilter() {
    this.chosen = this.applied = undefined
  }

  /** The rows need prices before they can be sorted. */
  get isByPrice() {
    return this.applied !== undefined && this.applied.key !== 'sortalpha'
  }

  /** A sorted copy. Rows without a price come last, whichever way prices are sorted. */
  sorted<Row>(rows: readonly Row[], figuresOf: (row: Row) => SortFigures): Row[] {
    const { applied } = this
    if (!applied) return [...rows]
    const sign = applied.direction === 'asc' ? 1 : -1
    const field = applied.key === 'pricesort' ? 'price' : 'percentage'
    return rows
      .map((row) => ({ row, figures: figuresOf(row) }))
      .sort(({ figures: a }, { figures: b }) =>
        applied.key === 'sortalpha'
          ? sign * a.name.localeCompare(b.name)
          : Number(!a.price) - Number(!b.price) || sign * (a[field] - b[field]),
      )
      .map(({ row }) => row)
  }
}
