/*
 * Shows the pending alerts and lets the user delete or edit them. One `AlertList` serves the page
 * and its edit sheet, so a reload after an edit shows up in both lists here. The getters derive
 * their rows from it at each reading and store nothing. Quotes are wanted only for the row that is
 * open in the sheet, and closing it drops them.
 */
import { toastservice } from '@/core/dialogs'
import { askToGoOn } from '@/core/dialogs/question'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { quotesOf } from '@/feed'
import type { Loaded } from '@/ui/components'
import { AlertFilter } from '../public/alert-filter'
import { AlertList } from '../public/alert-list'
import type { AlertRow } from '../public/alert-rows'
import { kindOf } from './alert-kinds'
import { EditAlert } from './edit-alert'

/** The user's pending alerts, each with a switch that deletes it. */
export class ManageAlertsPage extends Screen {
  readonly alerts = new AlertList()
  /**
   * Needs `alerts` to be initialised above it.
   */
  readonly edit = new EditAlert(this.alerts)
  readonly filter = new AlertFilter(kindOf)
  readonly quotes = quotesOf(this)

  showSearchScripAlert = false
  /** The alert that is being deleted. */
  private deleting = ''

  onCreate() {
    AnalyticsService.setVisitedScreen('MANAGE ALERTS', 'MANAGE_ALERTS')
    // Only the sheet shows a price.
    this.observe(
      () => this.edit.selectedAlert,
      (row) => this.quotes.want('touchline', row ? [row.key] : []),
    )
  }

  onWillEnter() {
    // Runs at each entry, so an alert set on another screen appears on the return.
    void this.alerts.load()
  }

  get scripAlertData(): Loaded<readonly AlertRow[]> {
    return this.narrowed(({ isTriggered }) => !isTriggered)
  }

  get filterScripAlertData() {
    return this.narrowed((row) => !row.isTriggered && this.filter.accepts(row))
  }

  private narrowed(isShown: (row: AlertRow) => boolean): Loaded<readonly AlertRow[]> {
    const { rows } = this.alerts
    // While there is no data the state passes through as it is. Otherwise only the data is
    // replaced by a filtered copy, and the shared rows stay complete.
    return rows.data ? { ...rows, data: rows.data.filter(isShown) } : rows
  }

  showSearch(isOpen: boolean) {
    this.showSearchScripAlert = isOpen
  }

  /** The switch stays on until the alert is gone, because it fires until then. */
  async enableDisableAlert(row: AlertRow) {
    if (await askToGoOn('Alert', 'Are you sure you want to delete alert?', ['yes', 'no']))
      await this.delete(row)
  }

  private async delete(row: AlertRow) {
    // A second confirmation for a row whose deletion is under way sends nothing.
    if (this.deleting === row.id) return
    this.deleting = row.id
    const isDeleted = await this.alerts.removeOne(row)
    this.deleting = ''
    toastservice.showAtBottom(isDeleted ? 'Alert has been deleted' : 'Alert has been not deleted')
  }
}
