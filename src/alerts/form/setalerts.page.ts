/*
 * Drives the form that sets or changes one price alert. The scrip is taken from the handover when
 * the page is built, and an `alertobj` on it decides between adding and changing. The watched
 * figure rules the rest of the form: which references fit, and whether the amount is a price or a
 * volume. `setAlert` freezes the choices in a request, `send` passes it to the engine and settles
 * a failed call by reading the stored alerts, and only a confirmed alert leads to the success view
 * or back.
 */
import { changedElsewhere, isStoredAllTheSame, reloadAlerts } from '@/account/stored-alerts'
import { ParamService } from '@/core/browser'
import { toastservice } from '@/core/dialogs'
import { passes } from '@/core/dialogs/objection'
import { AnalyticsService, logError } from '@/core/log'
import { Screen } from '@/core/screen'
import { quotesOf } from '@/feed'
import {
  comparedFields,
  fieldName,
  isKorvelAlert,
  USE_VALUE,
  watchedFields,
  watchesQuantity,
  type AlertField,
} from '@/market/orders/price-alerts'
import { replyText } from '@/services'
import { AlertEngineService } from '@/services/alerts'
import type { AlertRequest, ScripAlert } from '@/services/records'
import { back, backTo, replace } from '@/ui/stack'
import { stackBelow } from '@/ui/stack/moves'
import { setAlertScreen } from '../alerts.routes'
import { valueOf } from '../public/alert-rows'
import { changedAlert, newAlert, type AlertChoices } from './alert-request'
import { AmountEntry } from './amount-entry'

type Comparator = AlertChoices['operator']

const comparators: { value: Comparator; text: string }[] = [
  { value: '>=', text: '>= (Greater than or equal to)' },
  { value: '<=', text: '<= (Less than or equal to)' },
  { value: '>', text: '> (Greater than)' },
  { value: '<', text: '< (Less than)' },
  { value: '=', text: '= (Equal to)' },
]

const successMilliseconds = 5000

const textOf = (options: readonly { value: string; text: string }[], value: string) =>
  options.find((option) => option.value === value)?.text ?? value

/** Sets a price alert on a scrip, or changes the one that came with it. */
export class SetalertsPage extends Screen {
  readonly scrip = setAlertScreen.take()
  private readonly alert = this.scrip?.alertobj as ScripAlert | undefined
  readonly quotes = quotesOf(this)
  readonly amount = new AmountEntry()
  /** Brokers without the alert engine offer the last price against few references. */
  readonly showKorvelAlert = isKorvelAlert()
  readonly comparatorvalueArray = comparators

  alertvalue = 'LASTTRADEDPRICE'
  comparatorvalue: Comparator = '>='
  pricevalue = this.defaultReference
  isGTC = true

  /** The open chooser. */
  choosing?: 'field' | 'comparator' | 'reference'
  isSending = false
  showAlertSuccess = false

  onCreate() {
    AnalyticsService.setVisitedScreen('SET ALERTS', 'SET_ALERTS')
    void reloadAlerts().catch((error: unknown) => logError('SetalertsPage', 'inizializeUI', error))
    // Opened without a scrip, the page keeps its default choices, and `setAlert` does nothing.
    if (!this.scrip) return
    this.quotes.want('touchline', [this.scrip.scripDet])
    // Must come before `show`: `begin` empties the amount before its first wait, and would wipe
    // the stored value if it ran later. The pivot levels arrive afterwards and leave the amount
    // alone.
    void this.amount.begin(this.scrip)
    if (this.alert) this.show(this.alert)
  }

  private show(alert: ScripAlert) {
    const { operand1, operand2, operator } = alert.condition[0]!
    // Stored names can be spelled differently from those of the choosers: "LastTradedPrice" has to
    // become "LASTTRADEDPRICE" to be found among the options.
    this.alertvalue = fieldName(operand1.field)
    if (operator) this.comparatorvalue = operator
    this.pricevalue = fieldName(operand2.field)
    this.isGTC = alert.expiration === 'GTC'
    this.suitAmount()
    if (this.usesValue) this.amount.selectedPrice = valueOf(alert) ?? ''
  }

  get footerLabel() {
    return this.alert ? 'Save Changes' : 'Set Alert'
  }

  get alerttext() {
    return textOf(watchedFields, this.alertvalue)
  }

  get comparatortext() {
    return textOf(comparators, this.comparatorvalue)
  }

  get pricetext() {
    return textOf(comparedFields, this.pricevalue)
  }

  get usesValue() {
    return this.pricevalue === USE_VALUE
  }

  get alertvalueArray() {
    return watchedFields.filter(this.isOffered)
  }

  /** The references that fit the watched figure. */
  get pricevalueArray() {
    // A price is never compared with a volume. References of the kind "BOTH", such as the typed
    // value, fit either.
    const kind = watchesQuantity(this.alertvalue) ? 'VOLUME' : 'PRICE'
    return comparedFields.filter(
      (field) => this.isOffered(field) && (field.kind === kind || field.kind === 'BOTH'),
    )
  }

  private isOffered({ isBasic }: AlertField) {
    return this.showKorvelAlert || isBasic
  }

  private get defaultReference() {
    return isKorvelAlert() ? 'PREVIOUSCLOSE' : 'LIFETIMEHIGH'
  }

  private suitAmount() {
    this.amount.label = watchesQuantity(this.alertvalue) ? 'Volume' : 'Amount'
  }

  choose(what?: SetalertsPage['choosing']) {
    this.choosing = what
  }

  /** A figure begins with the first of its references, and without an amount. */
  setAlertValue(field: string) {
    this.alertvalue = field
    this.amount.clear()
    this.suitAmount()
    // Reads the list only after `alertvalue` has changed, because the list depends on it.
    // "BIDQUANTITY" thus begins with "PREVIOUSVOLUME".
    this.pricevalue = this.pricevalueArray[0]!.value
  }

  setSignComparartorValue(comparator: Comparator) {
    this.comparatorvalue = comparator
  }

  /** An amount that was typed is kept, should the user come back to it. */
  setPriceComparartorValue(reference: string) {
    this.pricevalue = reference
  }

  /**
   * Goes back to the defaults of a new alert, even when a stored one is being changed. The stored
   * alert itself stays untouched until the form is sent.
   */
  clearAlert() {
    this.alertvalue = 'LASTTRADEDPRICE'
    this.comparatorvalue = '>='
    this.pricevalue = this.defaultReference
    this.isGTC = true
    this.amount.clear()
    this.suitAmount()
  }

  async setAlert() {
    // The flag is raised before the first wait, so the second of two quick taps ends here.
    if (!this.scrip || this.isSending) return
    // The amount matters only when the reference is the typed value; against a previous close it
    // may be empty.
    if (this.usesValue && !this.amount.isGiven()) return
    this.isSending = true
    try {
      await (this.alert ? this.save(this.alert) : this.add())
    } finally {
      this.isSending = false
    }
  }

  /**
   * Builds a new object at each reading, so a request made from it does not follow later changes
   * in the form.
   */
  private get choices(): AlertChoices {
    return {
      field: this.alertvalue,
      operator: this.comparatorvalue,
      reference: this.pricevalue,
      amount: this.amount.selectedPrice,
      expiration: this.isGTC ? 'GTC' : -1,
    }
  }

  private async add() {
    const request = newAlert(this.scrip!, this.choices)
    const isSet = await this.send('Unable to set alert ', AlertEngineService.setScripAlert, request)
    if (!isSet) return
    this.showAlertSuccess = true
    // The success view closes by itself after five seconds. The timer belongs to the page's
    // lifespan, so leaving earlier cancels it and no other screen is popped.
    this.lifespan.afterReading(successMilliseconds, back)
  }

  private async save(alert: ScripAlert) {
    // The form can still be changed while the stored alert is read again.
    const request = changedAlert(alert, this.choices)
    // An alert that was changed or deleted elsewhere is not overwritten; the user is told the
    // reason instead.
    if (!passes(await changedElsewhere(alert), toastservice.showAtBottom)) return
    const isSaved = await this.send('Failed to update alert', AlertEngineService.updateScripAlert, request)
    if (!isSaved) return
    toastservice.showAtBottom('Changes saved successfully.')
    // The user may have left while the request was under way, and going back then would close a
    // different screen.
    if (!this.lifespan.isAway) back()
  }

  /** Returns whether the engine has confirmed the alert. If not, says why, and the form keeps its values. */
  private async send(failure: string, call: typeof AlertEngineService.setScripAlert, request: AlertRequest) {
    try {
      const reply = await call(request)
      // A refusal is a definite answer, so the stored alerts need not be searched. The engine's
      // own text goes before the general one.
      if (reply.status !== 'success') {
        toastservice.showAtBottom(replyText(reply) || failure)
        return false
      }
    } catch (error) {
      logError('SetalertsPage', 'setAlert', error)
      // An exception leaves open whether the engine got the request. If the alert is found as it
      // was sent, the call counts as a success; otherwise a retry could set it twice.
      if (await isStoredAllTheSame(request)) return true
      toastservice.showAtBottom(failure)
      return false
    }
    // Not awaited: the alert is already confirmed, and a failed reload is only logged.
    void reloadAlerts().catch((error: unknown) => logError('SetalertsPage', 'reloadAlerts', error))
    return true
  }

  /** Returns to the hub if the user has come from there: no old search or second hub may lie on the way back. */
  showManageAlerts() {
    ParamService.notificationtype = 'ALERTS'
    ParamService.alertmode = 'PENDING'
    if (stackBelow().some(({ name }) => name === 'recommendation')) backTo('recommendation')
    else replace('recommendation')
  }
}
