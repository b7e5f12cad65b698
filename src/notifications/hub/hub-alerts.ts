import { AlertFilter } from '@/alerts/public/alert-filter'
import { AlertList, type AlertPart } from '@/alerts/public/alert-list'
import type { AlertRow } from '@/alerts/public/alert-rows'
import { Model } from '@/core/screen'
import { isKorvelAlert } from '@/market/orders/price-alerts'
import type { Loaded } from '@/ui/components'
import { distinct } from '@/ui/components/filters/distinct'

/** The hub's price alerts: those that wait and those that have fired, and the removal of several at once. */
export class HubAlerts extends Model {
  readonly list = new AlertList()
  readonly filter = new AlertFilter(({ watched }) => watched)
  readonly showKorvelAlert = isKorvelAlert()
  /** Alerts are being ticked for removal. */
  deleteAll = false
  deleteAlertSuccess = false
  /** The confirmation asks about these. */
  alertDetailArray: readonly AlertRow[] = []
  private checked: readonly string[] = []

  constructor(
    public segmentvalue: AlertPart,
    private readonly searched: () => string,
  ) {
    super()
  }

  private get ofPart(): Loaded<readonly AlertRow[]> {
    return this.segmentvalue === 'PENDING' ? this.list.pending : this.list.triggered
  }

  /** The figures that the part on show watches: "Last Traded Price". */
  get uniqueAlert() {
    return distinct((this.ofPart.data ?? []).map(({ watched }) => watched))
  }

  /** The rows of the part on show that the filter and the search leave. */
  get shown(): Loaded<readonly AlertRow[]> {
    const wanted = this.searched().trim().toUpperCase()
    const data = this.ofPart.data?.filter(
      (row) => this.filter.accepts(row) && row.symbol.toUpperCase().includes(wanted),
    )
    return { ...this.ofPart, data } as Loaded<readonly AlertRow[]>
  }

  get rows() {
    return this.shown.data ?? []
  }

  /** The alert engine keeps what has fired. */
  get mayRemove() {
    return this.segmentvalue === 'PENDING' || !this.showKorvelAlert
  }

  segmentAlertChanged(part: AlertPart) {
    this.segmentvalue = part
    this.deleteAlertSuccess = false
    this.filter.clearScripAlertFilter()
  }

  // Removal

  get selectedRows() {
    return this.rows.filter(this.isChecked)
  }
  get selectAll() {
    return this.rows.length > 0 && this.selectedRows.length === this.rows.length
  }
  get isIndeterminate() {
    return this.selectedRows.length > 0 && !this.selectAll
  }

  deleteAllAlert() {
    this.deleteAll = true
    this.deleteAlertSuccess = false
  }

  isChecked({ id }: AlertRow) {
    return this.checked.includes(id)
  }

  checkUncheckAlert({ id }: AlertRow, isOn: boolean) {
    const others = this.checked.filter((one) => one !== id)
    this.checked = isOn ? [...others, id] : others
  }

  selectAllAlerts(isOn: boolean) {
    this.checked = isOn ? this.rows.map(({ id }) => id) : []
  }

  /** Asks first. */
  removeAllAlert(rows: readonly AlertRow[]) {
    this.alertDetailArray = rows
  }

  removalDone() {
    this.deleteAll = false
    this.deleteAlertSuccess = true
    this.checked = []
  }

  showList() {
    this.deleteAlertSuccess = false
  }

  /** Returns whether there was anything to leave. */
  leaveRemoval() {
    const isOpen = this.deleteAll || this.deleteAlertSuccess
    this.deleteAll = this.deleteAlertSuccess = false
    this.checked = []
    return isOpen
  }
}
