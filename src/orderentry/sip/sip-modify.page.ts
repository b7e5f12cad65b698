import { equitySipSettings } from '@/account/loaded-once'
import { isWholeSip, scripKeyOf, type WholeSip } from '@/account/order-rows'
import { AnalyticsService } from '@/core/log'
import { clsScripDetail } from '@/core/records'
import { Screen } from '@/core/screen'
import { quotesOf } from '@/feed'
import { clsTradingMethod } from '@/market'
import type { EQSIPOrderRow } from '@/services'
import { lookUpScrips, rowOfKey } from '@/services/scrips'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { back, settled } from '@/ui/stack'
import { sipModifyScreen } from '../orderentry.routes'
import { dayOfMonth } from '../public/day-of-month'
import { takesDate } from './plan'
import { showSipOrders, SipEntry } from './sip-entry'

/** The row has all that the request and the screen need of the share, but for the series, which it can lack. */
function scripOf(sip: WholeSip) {
  const { symbol, series, displayExchange } = sip
  return Object.assign(new clsScripDetail(), {
    symbol,
    Series: series,
    displayExchange,
    scripDet: scripKeyOf(sip),
  })
}

/** "On 5". Where the schedule of a monthly plan names no day, its next instalment does. */
function scheduleOf({ frequency_type, frequency_details, installment_date }: WholeSip<EQSIPOrderRow>) {
  const namesDay = frequency_type === 'MONTHLY' ? dayOfMonth(frequency_details) : /\d/.test(frequency_details)
  if (!takesDate(frequency_type) || namesDay) return frequency_details
  const day = clsTradingMethod.convertToDateTime(installment_date)?.getDate()
  return day ? `On ${day}` : frequency_details
}

/** Changes the size or the schedule of an equity SIP. Its share and its side stay. */
export class EqsipOrderModifyPage extends Screen {
  readonly objOE = sipModifyScreen.take()
  readonly scrip = this.objOE && scripOf(this.objOE)
  readonly quotes = quotesOf(this)
  readonly entry: SipEntry = new SipEntry(this, this.objOE)
  /** The form needs the broker's SIP settings. */
  form: Loaded<true> = loading()

  onCreate() {
    void AnalyticsService.setVisitedScreen('EQSIP ORDER MODIFY', 'EQSIP_ORDER_MODIFY')
    if (!this.scrip) return
    this.quotes.want('touchline', [this.scrip.scripDet])
    return this.load()
  }

  onWillEnter() {
    if (this.entry.stage === 'done') void settled().then(this.closePopUp)
  }

  onWillLeave() {
    this.entry.onWillLeave()
  }

  onBack() {
    this.closePopUp()
    return true
  }

  /** Fetches the settings if the login could not, and fills the form. */
  async load() {
    this.form = loading()
    if (!(await equitySipSettings())) {
      this.form = failed<true>('Unable to load the SIP settings.')()
      return
    }
    await this.nameSeries()
    this.fill(this.objOE!)
    this.form = ready(true)
  }

  /** Without its series the gateway might not find the share. */
  private async nameSeries() {
    const { scrip } = this
    if (!scrip || scrip.Series) return
    const [listed] = await lookUpScrips([rowOfKey(scrip.scripDet)]).catch(() => [])
    scrip.Series = listed?.Series ?? ''
  }

  private fill(sip: WholeSip<EQSIPOrderRow>) {
    const { plan } = this.entry
    plan.fill({ ...sip, frequency_details: scheduleOf(sip) })
    plan.SIPDate = clsTradingMethod.convertToDateTime(sip.frequency_start_date) ?? plan.SIPDate
  }

  /** Only a plan that has not begun can be changed. */
  takeOver(plan: EQSIPOrderRow) {
    if (plan.status === 'PENDING' && isWholeSip(plan)) return this.fill(plan)
    this.entry.stage = 'done'
    this.closePopUp()
  }

  openEQSSIPConfirm() {
    if (this.objOE && this.scrip) this.entry.openEQSSIPConfirm(this.scrip, this.objOE.transaction_type)
  }

  closePopUp() {
    // The result of a change that is on its way must still be shown.
    if (this.entry.stage === 'sending' || this.lifespan.isAway) return
    if (this.entry.stage === 'done') showSipOrders()
    else back()
  }
}
