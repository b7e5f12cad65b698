import { Model } from '@/core/screen'
import { isOrderRow, isTooSmall, type HoldingRow } from './holding-rows'

/** The rows of a tab, with their selection, quantities and search. */
export class HoldingList extends Model {
  rows: HoldingRow[] = []
  displaySearch = false
  searchText = ''
  /** The rows whose field was left with a quantity that is too small. */
  private unfinished = new Set<HoldingRow>()

  show(rows: HoldingRow[]) {
    this.rows = rows
    this.unfinished.clear()
    this.closeSearch()
  }

  get shown() {
    const wanted = this.searchText.trim().toUpperCase()
    return this.rows.filter((row) => row.sSecurityDesc.toUpperCase().includes(wanted))
  }

  /** What will be sent, including the rows that a search hides. */
  get selected() {
    return this.rows.filter((row) => row.isSelected)
  }

  get selectedScripDisp() {
    return `${this.selected.length} Scrip(s)`
  }

  get canSubmit() {
    return this.selected.length > 0 && !this.selected.some((row) => this.unfinished.has(row))
  }

  private get selectable() {
    return this.rows.filter((row) => !row.isLocked)
  }

  get selectAllDisable() {
    return !this.selectable.length
  }

  get isAllSelected() {
    return this.selected.length > 0 && this.selectable.every((row) => row.isSelected)
  }

  get isIndeterminate() {
    return !this.isAllSelected && this.selectable.some((row) => row.isSelected)
  }

  selectSingleRecord(row: HoldingRow) {
    if (!row.isLocked) row.isSelected = !row.isSelected
  }

  selectAllRecords() {
    const select = !this.isAllSelected
    for (const row of this.selectable) row.isSelected = select
    for (const row of this.rows.filter(isOrderRow)) row.isSelected = true
  }

  setQuantity(row: HoldingRow, text: string) {
    if (!/^\d*$/.test(text)) return
    row.nEDISQty = text
    row.showInvalidQty = false
    this.unfinished.delete(row)
  }

  /** Checks a quantity when its field loses the focus. */
  onEDISQtyChange(row: HoldingRow) {
    row.showInvalidQty = isTooSmall(row)
    if (row.showInvalidQty) this.unfinished.add(row)
  }

  openSearch() {
    this.displaySearch = true
  }

  closeSearch() {
    this.displaySearch = false
    this.searchText = ''
  }
}
