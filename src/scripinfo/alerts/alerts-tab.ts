import { AlertList, type AlertPart } from '@/alerts/public/alert-list'
import type { AlertRow } from '@/alerts/public/alert-rows'
import type { clsScripDetail } from '@/core/records'
import { Widget } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { quotesOf } from '@/feed'
import { openOrder } from '@/orderentry/public/open-order'

/** The user's price alerts on one scrip. */
export class AlertsTab extends Widget<{ scrip: clsScripDetail; shown: boolean }> {
  readonly isGuestMode = g.User.isGuestUser
  readonly alerts = new AlertList(() => this.props.scrip)
  segmentvalue: AlertPart = 'PENDING'
  /** The alerts that the user is asked about. */
  alertDetailArray: readonly AlertRow[] = []
  private readonly quotes = quotesOf(this, { fullLtp: true })

  onCreate() {
    this.observe(
      () => this.props.shown,
      (shown) => shown && this.getScripAlerts(),
    )
    this.observe(() => this.props.shown && this.shownRows.length > 0, this.follow)
  }

  /** Also on the way back from the form. */
  onWillEnter() {
    if (this.props.shown) return this.getScripAlerts()
  }

  getScripAlerts() {
    return this.alerts.load()
  }

  /** All rows are about the same scrip. */
  private follow(isWanted: boolean) {
    this.quotes.want('touchline', isWanted ? [this.props.scrip.scripDet] : [])
  }

  get list() {
    return this.segmentvalue === 'PENDING' ? this.alerts.pending : this.alerts.triggered
  }
  private get shownRows() {
    return this.list.data ?? []
  }
  /** The alert engine keeps what has fired. */
  get mayRemove() {
    return this.segmentvalue === 'PENDING' || !settings.usesAlertEngine
  }
  get tick() {
    return this.quotes.tick(this.props.scrip.scripDet)
  }

  removeAllAlert(rows: readonly AlertRow[] = []) {
    this.alertDetailArray = rows
  }

  openOrderEntryScripAlert({ scrip }: AlertRow) {
    const orderPrice = this.tick.hasQuote ? Number(this.tick.LTP) : 0
    openOrder('B', scrip ?? this.props.scrip, {
      fields: orderPrice > 0 ? { orderPrice } : {},
    })
  }
}
