/*
 * Changes the direction and the price of a stored alert from within the list of alerts. `open`
 * fills the sheet from a row, `setAlert` checks that the alert is still as it was, sends the
 * change and reloads the list that was passed in. The selected row doubles as the open state:
 * without one the sheet is closed and `setAlert` does nothing.
 */
import { changedElsewhere, isStoredAllTheSame } from '@/account/stored-alerts'
import { toastservice } from '@/core/dialogs'
import { logError } from '@/core/log'
import { Model } from '@/core/screen'
import { AlertEngineService } from '@/services/alerts'
import { changedAlert } from '../form/alert-request'
import { AmountEntry } from '../form/amount-entry'
import type { AlertList } from '../public/alert-list'
import { valueOf, type AlertRow } from '../public/alert-rows'
import { directionOf, type Direction } from './alert-kinds'

/** The sheet that changes direction and price of an alert on the last traded price. */
export class EditAlert extends Model {
  selectedAlert?: AlertRow
  operator: Direction = 'above'
  readonly amount = new AmountEntry()
  isSending = false

  constructor(private readonly alerts: AlertList) {
    super()
  }

  open(row: AlertRow) {
    this.selectedAlert = row
    this.operator = directionOf(row)
    const price = valueOf(row.alert) ?? ''
    if (row.scrip) return this.amount.begin(row.scrip, price)
    this.amount.beginWithoutLevels(price)
    // Without the scrip the decimals are read off the stored price: "83.2525" gives 4 and "120"
    // gives 0.
    this.amount.priceFormat = price.split('.')[1]?.length ?? 0
    toastservice.showAtBottom('Unable to get scrip details.')
  }

  direct(direction: Direction) {
    this.operator = direction
  }

  close() {
    this.selectedAlert = undefined
  }

  async setAlert() {
    const row = this.selectedAlert
    if (!row || this.isSending || !this.amount.isGiven()) return
    // The message and the request are made before the first wait, so later typing changes neither
    // what is sent nor what is reported.
    const done = `You will be alerted when the Avg. Price goes ${this.operator} ${this.amount.selectedPrice}`
    const request = this.requestFor(row)
    this.isSending = true
    try {
      const obstacle = await changedElsewhere(row.alert)
      // An obstacle keeps the update from being sent, and its text is what the user then reads.
      const isSet = !obstacle && (await AlertEngineService.updateScripAlert(request)).status === 'success'
      toastservice.showAtBottom(isSet ? done : obstacle || 'Alert has been not Set')
    } catch (error) {
      logError('ManageAlertsPage', 'setAlert', error)
      // A call that failed may still have reached the engine, so the stored alerts decide which
      // message is true.
      const isStored = await isStoredAllTheSame(request)
      toastservice.showAtBottom(isStored ? done : 'Failed to update price alert')
    } finally {
      this.isSending = false
    }
    // Closes after a failure too; the reloaded list then shows what is really stored.
    this.close()
    await this.alerts.load()
  }

  private requestFor(row: AlertRow) {
    const stored = row.alert.condition[0]!.operator
    // Takes `UniqueId` out of the request and keeps `serverAlertId`.
    const { UniqueId: _, ...request } = changedAlert(row.alert, {
      field: 'LastTradedPrice',
      // ">=" and ">" are one direction here: what the user has left alone stays as it was set.
      operator: stored && this.operator === directionOf(row) ? stored : this.operator === 'above' ? '>' : '<',
      reference: 'USE_VALUE',
      amount: this.amount.selectedPrice,
      expiration: row.alert.expiration,
      remarks: `${row.symbol} alert`,
      alertType: 'PRICE',
    })
    return request
  }
}
